#pragma once
#include "game/hub/LobbyScreen.h"

// The player's home: his team, what he can do next, and what waits for him
class LobbyLayer : public LobbyScreen {
public:
    struct LobbyLayerInfo : LayerInfo {};
    void init(const LayerInfo&) override {}
    void Show() override;
    void OnShowDone() override;

    static void forgetShown(); // a new launch shows its promotions and offers again

    void onLobbyShipClick(); // the next mission
    void onBoardClick();
    void onNewbieClick();
    void onSpecialEventClick();

    Ref<Object> boardBtn, shopBanner, newbieRewardContainer, specialEventLabelContainer, buffD1, buffD3;
    FIELDS(LobbyLayer, LobbyScreen, boardBtn, shopBanner, newbieRewardContainer, specialEventLabelContainer, buffD1,
           buffD3)
    OPERATIONS(LobbyLayer, LobbyScreen, onLobbyShipClick, onBoardClick, onNewbieClick, onSpecialEventClick)

protected:
    void onCreated() override;

private:
    Routine welcome();
    Routine showPromotions();
    static int worldBossTheme(); // that is open now; -1: none
};
