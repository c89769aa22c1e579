#pragma once
#include "engine/scene/World.h"
#include "game/ui/FXLManager.h"

// Shows a small effect wherever a finger comes down.
class TapDisplayController {
public:
    static TapDisplayController& GetInstance() { return World::current().service<TapDisplayController>(); }
    TapDisplayController();

    bool acceptInput = true;
    void forceRemoveAllTapGFX(); // before a picture of the screen is taken

private:
    void show();
    std::vector<Ref<FXLManager>> _shown;
};
