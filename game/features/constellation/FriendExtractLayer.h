#pragma once
#include "engine/ui/Toggle.h"
#include "game/features/constellation/FriendExtractRequestController.h"
#include "game/hub/LobbyScreen.h"

// Friends' stars: those that the player was asked to help with, and all others
class FriendExtractLayer : public LobbyScreen {
public:
    struct FriendExtractLayerInfo : LayerInfo {
        int tabIdx = 0;
        FIELDS(FriendExtractLayerInfo, NoFields, tabIdx)
    };
    void init(const LayerInfo& info) override;

    std::vector<Ref<Toggle>> tabs;
    Ref<FriendExtractRequestController> r1, r2;
    Ref<Object> nextStep;
    FIELDS(FriendExtractLayer, LobbyScreen, tabs, r1, r2, nextStep)

protected:
    Routine showing() override;
    void OnHideDone() override;

private:
    std::size_t _tab = 0;
};
