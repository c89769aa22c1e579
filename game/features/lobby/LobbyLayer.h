#pragma once
#include "engine/ui/Button.h"
#include "game/hub/LobbyScreen.h"

// The player's home: his team, what he can do next, and what waits for him
class LobbyLayer : public LobbyScreen {
public:
    void Show() override;
    void OnShowDone() override;
    void onBackKey() override { start(askToQuit()); }

    static void forgetShown(); // a new launch shows its promotions and offers again

    void onLobbyShipClick(); // the next mission
    void onBoardClick();
    void onNewbieClick();
    void onSpecialEventClick();

    Ref<Object> boardBtn, shopBanner, newbieRewardContainer, specialEventLabelContainer, buffD1, buffD3;
    Ref<Object> gemTexture, challengePortal; // in place of a special land, and behind it
    Ref<Button> eventButton;
    FIELDS(LobbyLayer, LobbyScreen, eventButton, boardBtn, shopBanner, newbieRewardContainer,
           specialEventLabelContainer, buffD1, buffD3, gemTexture, challengePortal)
    OPERATIONS(LobbyLayer, LobbyScreen, onLobbyShipClick, onBoardClick, onNewbieClick, onSpecialEventClick)

protected:
    void onCreated() override;

private:
    void showGem(bool on); // or the portal of a special land
    Routine askToQuit();
    Routine checkEvents();
    Routine welcome();
    Routine showPromotions();
    Routine showSpecialOffer();
    Routine followTime();
    bool leaves() const { return layerState != LayerState::STATIC; }
    static int worldBossTheme(); // that is open now; -1: none
    bool _welcomed = false;
};
