/*
 * Hosts three hero pages behind tabs and keeps their choice of hero in step. init stores what the
 * caller asked for, and the first Show after it resets the filter, opens the tab and preselects
 * the hero. Later Shows leave the pages alone until init runs again.
 */
#include "game/features/growth/HeroUpgradeLayer.h"

#include "game/heroes/HeroOrder.h"
#include "game/hub/LobbySceneController.h"

#include <algorithm>

COMPONENT(HeroUpgradeLayer)
LOBBY_SCREEN(HeroUpgradeLayer,
             {.whenBelow = WhenBelow::Refill, .background = BGTag::StageMap, .backButton = false, .music = "#bgm_2"})

namespace {
constexpr std::string_view swallowFeature = "hero_swallow";
}

void HeroUpgradeLayer::onCreated() {
    LobbyScreen::onCreated();
    Ref<GrowthPage> pages[] = {heroEvolutionController, heroSkillUpgradeController, heroSwallowControllerV2};
    for (auto& page : pages)
        page->heroPicked.add([this, page](int userHeroId) {
            page->choose(userHeroId);
            // A pick on either of the other pages carries over to the skill page, but a pick made
            // there changes no other page.
            if (page != heroSkillUpgradeController) heroSkillUpgradeController->choose(userHeroId);
        });
}

void HeroUpgradeLayer::init(const LayerInfo& info) {
    _info = valuesOf<HeroUpgradeLayerInfo>(info);
    swallowLock->setActive(!LobbySceneController::GetInstance().isFeatureUnlocked(swallowFeature));
    _chosen = false;
}

void HeroUpgradeLayer::Show() {
    if (!std::exchange(_chosen, true)) choosePage(); // who comes back finds what he left
    LobbyScreen::Show();
}

void HeroUpgradeLayer::choosePage() {
    FilterHelper::ResetFilter(FilterHelper::FilterGroup::HeroUpgrade);
    Ref<GrowthPage> pages[] = {heroEvolutionController, heroSkillUpgradeController, heroSwallowControllerV2};
    // The index comes from the caller, so it is held to the tabs there are: with three of them, 7
    // opens the last and -1 the first.
    auto tab = static_cast<std::size_t>(std::clamp(_info.tabIdx, 0, static_cast<int>(tabs.size()) - 1));
    tabs[tab]->set(true);
    if (_info.preSelectedUserHeroId)
        for (auto& page : pages) page->choose(_info.preSelectedUserHeroId);
}

void HeroUpgradeLayer::onLockedTabClick() {
    LobbySceneController::GetInstance().showFeatureLockedPopup(swallowFeature);
}

void HeroUpgradeLayer::back() {
    LobbySceneController::GetInstance().open("HeroInventoryLayer", {{"userHeroId", _info.preSelectedUserHeroId}});
}
