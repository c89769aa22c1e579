/*
 * Puts the lobby's bars at the disposal of the screens through the LobbyBars interface. Most calls
 * go straight on to the top bar or bottom bar controller, so little is decided here. The one piece
 * of state of its own is the choice between two fade panels. Arrival, the day's watch and leaving
 * are routines, and arrival starts with the scene.
 */
#pragma once
#include "game/features/lobby/BotBarController.h"
#include "game/features/lobby/TopBarController.h"
#include "game/hub/LobbyBars.h"

// The scene "LobbyScene": the bars around all screens, the new day, and the screen that comes first
class LobbyScene : public Component, public LobbyBars {
public:
    FIELDS(LobbyScene, NoFields)
    void showLogOutPopup() { start(askToLeave()); } // back to the title

    RewardTargets rewardTargets() const override;
    void updateTopBar() override { _top->updateTopBar(); }
    // Follows the last fadeToBlack() call, so that has to come before the panel is fetched: true
    // gives _darkness, false gives _fade, which is also the choice at the start.
    Panel* fadePanel() override { return _toBlack ? _darkness : _fade; }
    void fadeToBlack(bool black) override { _toBlack = black; }
    void show(bool top, bool bottom) override;
    void screenChanged(std::string_view screen) override { _bottom->showCurrent(screen); }
    void setTopBarBackBtnEnabled(bool enabled, std::function<void()> back = {}) override {
        _top->setBackBtnEnabled(enabled, std::move(back));
    }
    bool pressBack() override;
    void moveTopToHeroOptionPopup(bool reset) override { _top->moveToHeroOptionPopup(reset); }
    void showTopButtons(bool shown) override { _top->btnContainer->setActive(shown); }
    void closeMenus() override { _bottom->closeAllBtnPanel(); }
    void setUserCoin(int coins) override { _top->setUserCoin(coins); }
    void setUserLevel(int level, bool withGFX) override { _top->setUserLevel(level, withGFX); }
    void setUserExpBarValue(float share) override { _top->setUserExpBarValue(share); }

protected:
    void onStart() override { start(arrive(), "arrival"); }

private:
    Routine arrive();
    bool passesOnly(); // on the tutorial's way to its next content
    Routine watchDay();
    Routine askToLeave();

    Ref<TopBarController> _top;
    Ref<BotBarController> _bottom;
    Ref<Panel> _fade, _darkness;
    bool _toBlack = false;
};
