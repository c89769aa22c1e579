/*
 * Shows the summon pages behind a row of toggles, of which updateTabs() leaves one on. The wanted
 * tab comes in with the opening info, follows the player's taps, and is applied whenever the
 * screen shows. Hiding switches all toggles off, yet the index outlives that.
 */
#include "game/features/summon/HeroSummonLayer.h"

#include "game/hub/LobbySceneController.h"

COMPONENT(HeroSummonLayer)
LOBBY_SCREEN(HeroSummonLayer, {.backKey = BackKey::Home,
                               .whenBelow = WhenBelow::Refill,
                               .background = BGTag::SummonHero,
                               .backButton = false,
                               .music = "#bgm_2"})

void HeroSummonLayer::onCreated() {
    LobbyScreen::onCreated();
    for (std::size_t i = 0; i < tabs.size(); ++i)
        tabs[i]->changed.add([this, i] {
            // Only a toggle going on writes the index. Those that OnHideDone() and updateTabs()
            // switch off leave it alone, or the player's choice would be lost.
            if (tabs[i]->value()) _tabIdx = static_cast<int>(i); // he finds it again
        });
}

void HeroSummonLayer::init(const LayerInfo& info) {
    _tabIdx = valuesOf<HeroSummonLayerInfo>(info).tabIdx;
    chipLock->setActive(!LobbySceneController::GetInstance().isFeatureUnlocked("hero_summon_chip"));
}

void HeroSummonLayer::Show() {
    LobbyScreen::Show();
    updateTabs();
}

void HeroSummonLayer::OnHideDone() {
    for (auto& tab : tabs) tab->set(false);
    LobbyScreen::OnHideDone();
}

void HeroSummonLayer::updateTabs() {
    for (auto& tab : tabs) tab->set(false); // also the one that is on: its page looks anew
    // The index may come from outside through init(), so it is brought into range before it is
    // used: with four tabs, 7 becomes 3 and -2 becomes 0.
    _tabIdx = std::clamp(_tabIdx, 0, static_cast<int>(tabs.size()) - 1);
    tabs[static_cast<std::size_t>(_tabIdx)]->set(true);
}

void HeroSummonLayer::GoHeroMergeLayer() {
    auto& hub = LobbySceneController::GetInstance();
    if (!hub.isFeatureUnlocked("hero_swallow")) return hub.showFeatureLockedPopup("hero_swallow");
    hub.open("HeroUpgradeLayer", {{"tabIdx", 2}});
}

void HeroSummonLayer::onLockedTabClick() {
    LobbySceneController::GetInstance().showFeatureLockedPopup("hero_summon_chip");
}

void HeroSummonLayer::forgetEnded() {
    heroSummonController->forgetIfEnded();
    heroSummonSpecialController->forgetIfEnded();
    heroSummonSpecial2Controller->forgetIfEnded();
}
