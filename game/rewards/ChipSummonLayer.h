#pragma once
#include "game/hub/LobbyScreen.h"
#include "game/model/UserHero.h"
#include "game/rewards/SummonStage.h"

// A hero's chips melt into a die, and he comes out of it; see SummonFromChips.
class ChipSummonLayer : public LobbyScreen {
public:
    struct ChipSummonLayerInfo : LayerInfo {
        UserHeroPtr summonedHero;
    };
    void init(const LayerInfo& info) override;
    void OnShowDone() override;
    void back() override {} // it runs to its end

    Ref<SummonStage> stage;
    FIELDS(ChipSummonLayer, LobbyScreen, stage)

private:
    Routine PlaySummonAnimation();
    std::vector<HeroDataPtr> _heroes;
};
