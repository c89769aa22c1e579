/*
 * Holds the four talent pages together behind a row of tabs. init() gives all of them the same
 * hero and opens a tab; from then on each page works alone, and its done signal makes the others
 * begin without a hero. Leaving leads back to the hero inventory, at the hero the screen was
 * opened with.
 */
#include "game/features/talents/HeroTalentLayer.h"

#include "game/core/UserDefaultZManager.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/LocalSettingData.h"
#include "game/model/UserHeroList.h"
#include "game/ui/TipsPopupController.h"

COMPONENT(HeroTalentLayer)
LOBBY_SCREEN(HeroTalentLayer, {.feature = "hero_talent",
                               .whenBelow = WhenBelow::Refill,
                               .background = BGTag::StageMap,
                               .backButton = false})

std::vector<TalentPage*> HeroTalentLayer::pages() const {
    return {heroTalentController.get(), heroInheritController.get(), heroWakeController.get(),
            heroRemoveTalentController.get()};
}

void HeroTalentLayer::onCreated() {
    LobbyScreen::onCreated();
    for (auto* page : pages()) {
        page->setChangeable(enableChangeHero);
        page->done.add([this, page] {
            // The page that is done keeps its hero to show the result. With a fixed hero the
            // others keep theirs too, since the player couldn't choose him again.
            for (auto* other : pages())
                if (other != page && enableChangeHero) other->begin(nullptr);
        });
    }
}

void HeroTalentLayer::init(const LayerInfo& info) {
    _preSelected = valuesOf<HeroTalentLayerInfo>(info).preSelectedUserHeroId;
    for (auto* page : pages()) page->begin(UserHeroList::current()->find(_preSelected));
    bool raises = LocalSettingData::current()->toggleTalentUpgrade;
    // When raising is switched off, the first tab is hidden and the second opens instead. This
    // needs at least one tab.
    tabs.front()->object().setActive(raises);
    goToTab(raises ? 0 : 1);
}

void HeroTalentLayer::Show() {
    LobbyScreen::Show();
    auto& store = UserDefaultZManager::GetInstance();
    if (store.Load<int>("tips_15", FileType::UserDefault) != 0) return;
    // Saved before the tips open, so they come up unasked only once.
    store.Save(1, "tips_15", FileType::UserDefault);
    OnTipsButtonClick();
}

void HeroTalentLayer::goToTab(int index) {
    if (index >= 0 && index < std::ssize(tabs)) tabs[index]->set(true);
}

void HeroTalentLayer::OnTipsButtonClick() {
    TipsPopupController::Show({15}, "Hero Talent Tips");
}

void HeroTalentLayer::back() {
    // Looked up again, because the hero may have left the list in the meantime; then 0 is passed.
    auto hero = UserHeroList::current()->find(_preSelected);
    LobbySceneController::GetInstance().open("HeroInventoryLayer", {{"userHeroId", hero ? hero->userHeroId : 0}});
}
