/*
 * Runs the locks, folding menus, music and highlighted button of the lobby's bar. On creation each
 * lock is set from the hub's feature state, and a newly opened feature leaves an unlock routine
 * with the hub for when the player is home. Menus, screen links and a listener for all clicks are
 * wired there too. Later calls fold the menus, move the highlight or tell where rewards should
 * fly.
 */
#include "game/features/lobby/BotBarController.h"

#include "engine/anim/Tween.h"
#include "engine/input/Input.h"
#include "game/hub/LobbySceneController.h"
#include "game/hub/LobbyScreen.h"
#include "game/hub/NoticeDot.h"
#include "game/hub/ScreenLink.h"
#include "game/model/LocalSettingData.h"
#include "game/ui/SoundZManager.h"
#include "game/ui/widgets/WidgetEventZManager.h"

COMPONENT(BotBarController)

namespace {
void playLobbyMusic() {
    // Asked first so that music already playing isn't started again from the top.
    if (!SoundZManager::GetInstance().checkIfBGMIsPlaying("#bgm_2")) SoundZManager::PlayBGM("#bgm_2");
}

// Red dots within a menu come when it has unfolded.
std::vector<Widget*> dotsIn(UI_DropUpButton& menu) {
    // Gathered anew at each call, so dots that were added to a menu later are faded too.
    std::vector<Widget*> dots;
    for (auto* dot : menu.panel->object().componentsBelow<NoticeDot>())
        dots.push_back(dot->object().component<Widget>());
    return dots;
}
void fadeDots(UI_DropUpButton& menu, float alpha, float duration) {
    for (auto* dot : dotsIn(menu)) fadeTo(*dot, alpha, duration);
}
} // namespace

void BotBarController::onCreated() {
    referralMark->setActive(LocalSettingData::current()->toggleReferral);
    auto& hub = LobbySceneController::GetInstance();
    showLock("constellation", *constellationLock, *constellationLockLabel, *constellationBtn);
    showLock("hero_merge", *heroMergerLock, *heroMergerLockLabel, *heroMergeBtn);
    showLock("locked_theme", *lockedIslandsLock, *lockedIslandsLockLabel, *lockedIslandsBtn);
    hub.isFeatureUnlocked("hero_talent"); // its dialog is due as soon as it is open

    for (auto* menu : menus()) {
        // Invisible until the menu's show callback fades them in over 0.2 seconds.
        for (auto* dot : dotsIn(*menu)) dot->setAlpha(0);
        menu->toggleShowCompleteCallBack.add(this, [](auto& opened) { fadeDots(opened, 1, 0.2f); });
        menu->toggleHideCompleteCallBack.add(this, [](auto& closing) { fadeDots(closing, 0, 0.02f); });
        if (auto* button = menu->object().component<Button>())
            button->clicks.add(this, [menu, &hub, sky = button == constellationBtn, this] {
                // While the constellation lock is visible its button doesn't unfold: a closed
                // feature gets the popup, an open one whose lock still hangs there gets its
                // unlocking now.
                if (!sky || !constellationLock->activeSelf()) return menu->toggle();
                if (!hub.isFeatureUnlocked("constellation")) return hub.showFeatureLockedPopup("constellation");
                start(unlock("constellation", constellationLock, constellationBtn)); // he hasn't been home yet
            });
    }
    for (auto* link : object().componentsBelow<ScreenLink>()) {
        auto* leadsTo = ScreenType::find(link->screen);
        auto* button = link->object().component<TouchArea>();
        // Only links to a known screen without music of its own start the lobby's music; other
        // screens are left to bring theirs.
        if (button && leadsTo && leadsTo->rules.music.empty()) button->clicks.add(this, playLobbyMusic);
    }
    // Whatever else is tapped, also in a menu, folds the menus up.
    WidgetEventZManager::GetInstance().onClick.add(this, [this](Object& hit) {
        // The menu that was hit is passed over, because its own click handler toggles it and
        // folding it here would work against that.
        for (auto* menu : menus())
            if (menu->isShowing() && &menu->object() != &hit) menu->hide();
    });
}

void BotBarController::showLock(std::string_view feature, Object& lock, Label& label, Button& button) {
    auto& hub = LobbySceneController::GetInstance();
    bool open = hub.isFeatureUnlocked(feature), celebrate = hub.willPlayUnlockFeatureGFX(feature);
    label.setText(hub.getMapNameToUnlockFeature(feature));
    // An open feature keeps its lock until the celebration has run, so that there is something to
    // take off.
    lock.setActive(!open || celebrate);
    if (celebrate) hub.whenHome(unlock(std::string(feature), &lock, &button));
}

// Feature is taken by value because the routine may start long after the caller's text is gone.
Routine BotBarController::unlock(std::string feature, Ref<Object> lock, Ref<Button> button) {
    auto& hub = LobbySceneController::GetInstance();
    // Asked again at the start: the same unlocking can come from the hub's queue and from a tap,
    // and the bar's objects may have gone in the meantime.
    if (!lock || !button || !hub.willPlayUnlockFeatureGFX(feature)) co_return;
    // Held until the routine ends, so it covers both the unfolding and the animation.
    InputLock step;
    for (auto* menu : menus()) { // what lies in a menu is shown there
        // Passes over menus that don't hold the button, and the one whose own button it is, which
        // is visible without unfolding.
        if (&menu->object() == &button->object() || !button->object().isBelow(menu->object())) continue;
        if (!menu->isShowing()) menu->show();
        co_await until([menu] { return !menu->isUnfolding(); });
    }
    // The lock disappears from within the animation's callback, where it is checked once more as
    // it may be gone by then.
    co_await hub.playUnlockFeatureGFX(std::move(feature), &button->object(), [lock] {
        if (lock) lock->setActive(false);
    });
}

void BotBarController::closeAllBtnPanel() {
    for (auto* menu : menus())
        if (menu->isShowing()) menu->hide();
}

void BotBarController::showCurrent(std::string_view screen) {
    bool found = false;
    auto light = [&](Object& button, bool inMenus) {
        // A button without a link gives a list with one null, hence the check of link below.
        auto links = inMenus ? button.componentsBelow<ScreenLink>() : std::vector{button.component<ScreenLink>()};
        bool leadsThere = std::ranges::any_of(links, [&](auto* link) { return link && link->screen == screen; });
        if (found || !leadsThere) return;
        found = true;
        button.find("current")->setActive(true);
    };
    // Buttons that lead to the screen directly are tried before those that hold it in a menu, so a
    // direct one wins. Only the first round puts plates out; doing so in the second would darken
    // the button just lit.
    for (bool inMenus : {false, true})
        for (auto& child : bodyContainer->children()) {
            Object& button = *child;
            auto* plate = button.find("current");
            if (!plate) continue;
            if (!inMenus) plate->setActive(false);
            light(button, inMenus);
        }
}

void BotBarController::addTargets(RewardTargets& targets) const {
    targets.heroes = heroBtn->worldPosition();
    targets.friends = friendBtn->worldPosition();
    targets.backpack = backpackBtn->worldPosition();
}
