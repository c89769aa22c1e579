#pragma once
#include "engine/ui/Toggle.h"
#include "game/features/summon/HeroSummonBaseController.h"
#include "game/hub/LobbyScreen.h"

// Where heroes are summoned: a banner that always stands, and two kinds that stay for a while
class HeroSummonLayer : public LobbyScreen {
public:
    struct HeroSummonLayerInfo : LayerInfo {
        int bannerTabIdx = -1; // what the lobby's banner tells; nothing follows from it
        int tabIdx = 0;
        FIELDS(HeroSummonLayerInfo, NoFields, bannerTabIdx, tabIdx)
    };
    void init(const LayerInfo& info) override;
    void Show() override;
    void OnHideDone() override;

    void updateTabs();  // the player's tab, as things are now
    void forgetEnded(); // what no tab may sell any more

    std::vector<Ref<Toggle>> tabs; // normal, guests, festival, chips
    Ref<Object> chipLock;
    Ref<HeroSummonController> heroSummonController;
    Ref<HeroSummonSpecialController> heroSummonSpecialController, heroSummonSpecial2Controller;
    FIELDS(HeroSummonLayer, LobbyScreen, tabs, heroSummonController, heroSummonSpecialController,
           heroSummonSpecial2Controller, chipLock)
    OPERATIONS(HeroSummonLayer, LobbyScreen, GoHeroMergeLayer, onLockedTabClick)
    void GoHeroMergeLayer(); // where heroes take in others
    void onLockedTabClick();

protected:
    void onCreated() override;

private:
    int _tabIdx = 0;
};
