#pragma once
#include "engine/ui/Toggle.h"
#include "game/features/growth/GrowthPage.h"
#include "game/hub/LobbyScreen.h"

// A hero evolves, trains his skill or awakens: a page for each.
class HeroUpgradeLayer : public LobbyScreen {
public:
    struct HeroUpgradeLayerInfo : LayerInfo {
        int tabIdx = 0, preSelectedUserHeroId = 0;
        FIELDS(HeroUpgradeLayerInfo, NoFields, tabIdx, preSelectedUserHeroId)
    };
    void init(const LayerInfo& info) override;
    void Show() override;
    void back() override; // to the hero's popup in the house of heroes
    void onLockedTabClick();

    std::vector<Ref<Toggle>> tabs;
    Ref<GrowthPage> heroEvolutionController, heroSkillUpgradeController, heroSwallowControllerV2;
    Ref<Object> swallowLock;
    FIELDS(HeroUpgradeLayer, LobbyScreen, tabs, heroEvolutionController, heroSkillUpgradeController,
           heroSwallowControllerV2, swallowLock)
    OPERATIONS(HeroUpgradeLayer, LobbyScreen, onLockedTabClick)

protected:
    void onCreated() override;

private:
    void choosePage();
    HeroUpgradeLayerInfo _info;
    bool _chosen = false;
};
