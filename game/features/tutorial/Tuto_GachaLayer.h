#pragma once
#include "game/ui/Layer.h"

// The first summon: the wishing die opens, and the player meets the heroes who are his already.
class Tuto_GachaLayer : public Layer {
public:
    void init(const LayerInfo&) override {}
    void OnShowDone() override;
    void onBackKey() override {}
    bool over() const { return _over; }

    Ref<Object> die, heroes, light;
    FIELDS(Tuto_GachaLayer, Layer, die, heroes, light)

private:
    Routine summon();
    bool _over = false;
};
