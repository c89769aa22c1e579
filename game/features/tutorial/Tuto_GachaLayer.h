#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Sprite.h"
#include "game/ui/Layer.h"

// The first summon: the player taps a die, and the heroes come out who were promised to him. They are his already.
class Tuto_GachaLayer : public Layer {
public:
    void init(const LayerInfo&) override {}
    void OnShowDone() override;
    void onBackKey() override {}
    bool over() const { return _over; }

    Ref<Button> die;
    Ref<Object> heroes, pointer, light;
    FIELDS(Tuto_GachaLayer, Layer, die, heroes, pointer, light)
    OPERATIONS(Tuto_GachaLayer, Layer, onDieClick)
    void onDieClick();

private:
    Routine summon();
    bool _over = false;
};
