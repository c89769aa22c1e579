#pragma once
#include "engine/ui/Panel.h"
#include "game/ui/TweenHelper.h"

#include <functional>

// What the lobby scene puts around its screens. As it stands there is nothing: a screen also works alone, as in a test.
class LobbyBars {
public:
    virtual ~LobbyBars() = default;
    virtual RewardTargets rewardTargets() const { return {}; } // where what was won is counted
    virtual void updateTopBar() {}                             // counts anew what the player has

    virtual Panel* fadePanel() { return nullptr; } // screens come and go through it
    virtual void fadeToBlack(bool /*black*/) {}    // bars and all, before and after scenes without them
    virtual void show(bool /*top*/, bool /*bottom*/) {}
    virtual void screenChanged(std::string_view /*screen*/) {}
    // The top bar's back button, and what it does. The back key does the same.
    virtual void setTopBarBackBtnEnabled(bool /*enabled*/, std::function<void()> /*back*/ = {}) {}
    virtual bool pressBack() { return false; }               // the button; false if there is none
    virtual void moveTopToHeroOptionPopup(bool /*reset*/) {} // to the hero popup's space, or back with `reset`
    virtual void showTopButtons(bool /*shown*/) {}           // mail, tasks and settings
    virtual void closeMenus() {}

    // While an animation counts, it sets the numbers itself.
    virtual void setUserCoin(int /*coins*/) {}
    virtual void setUserLevel(int /*level*/, bool /*withGFX*/) {}
    virtual void setUserExpBarValue(float /*share*/) {}
};
