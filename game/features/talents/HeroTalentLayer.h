#pragma once
#include "engine/ui/Toggle.h"
#include "game/features/talents/TalentPage.h"
#include "game/hub/LobbyScreen.h"

// The talents of the player's heroes: a page for each thing that can be done with them.
class HeroTalentLayer : public LobbyScreen {
public:
    struct HeroTalentLayerInfo : LayerInfo {
        int preSelectedUserHeroId = 0; // stands on every page
        FIELDS(HeroTalentLayerInfo, NoFields, preSelectedUserHeroId)
    };
    void init(const LayerInfo& info) override;
    void Show() override;
    void back() override; // to the heroes
    void goToTab(int index);
    void OnTipsButtonClick();

    std::vector<Ref<Toggle>> tabs; // the first one raises talents
    Ref<TalentPage> heroTalentController, heroInheritController, heroWakeController, heroRemoveTalentController;
    bool enableChangeHero = true;
    FIELDS(HeroTalentLayer, LobbyScreen, tabs, heroTalentController, heroInheritController, heroWakeController,
           heroRemoveTalentController, enableChangeHero)
    OPERATIONS(HeroTalentLayer, LobbyScreen, OnTipsButtonClick)

protected:
    void onCreated() override;

private:
    std::vector<TalentPage*> pages() const;
    int _preSelected = 0;
};
