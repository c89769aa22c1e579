#pragma once
#include "game/rewards/SummonStage.h"
#include "game/ui/Layer.h"

// The first summon: the wishing die opens, and the player meets the heroes who are his already.
class Tuto_GachaLayer : public Layer {
public:
    void init(const LayerInfo&) override;
    void OnShowDone() override;
    void onBackKey() override {}
    bool over() const { return _over; }

    Ref<SummonStage> stage;
    Ref<Object> heroes;
    FIELDS(Tuto_GachaLayer, Layer, stage, heroes)

private:
    Routine summon();
    void introduce(const HeroData& hero, float place);
    std::vector<HeroDataPtr> _heroes;
    bool _over = false;
};
