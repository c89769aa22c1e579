#include "game/features/roster/HeroEditLayer.h"

#include "game/features/roster/HeroDictionaryLayer.h"
#include "game/heroes/HeroChanges.h"
#include "game/heroes/HeroDetail.h"
#include "game/model/User.h"
#include "game/purchases/ShopManager.h"

#include <fmt/format.h>

COMPONENT(HeroEditLayer)
LOBBY_SCREEN(HeroEditLayer,
             {.whenBelow = WhenBelow::Refill, .background = BGTag::StageMap, .backButton = false, .music = "#bgm_2"})

void HeroEditLayer::init(const LayerInfo& info) {
    auto& heroes = *wareHouseController;
    heroes.filterGroup = FilterHelper::FilterGroup::HeroEdit;
    heroes.heroTapped.set([](const UserHeroPtr& hero) { ShowHeroDetail(hero); });
    TeamEditLayer::init(info);
    for (std::size_t i = 0; i < hubTabs.size(); ++i)
        hubTabs[i]->changed.set([this, i] {
            if (i > 0 && hubTabs[i]->value() && HeroChanges::GetInstance().pending()) start(saveTeams());
        });
    auto tab = static_cast<std::size_t>(std::max(0, valuesOf<HeroEditLayerInfo>(info).tabIdx));
    hubTabs[std::min(tab, hubTabs.size() - 1)]->set(true);
    showHeroBook(*heroDictionaryController);
}

Routine HeroEditLayer::saveTeams() {
    if (!co_await HeroChanges::GetInstance().settle()) hubTabs.front()->set(true); // he may try once more
}

void HeroEditLayer::refresh() {
    TeamEditLayer::refresh();
    auto roster = UserHeroList::current();
    heroAmountLabel->setText(fmt::format("{}/{}", roster->size(), User::current()->hero_limit));
    wareHouseController->update({roster->begin(), roster->end()});
}

void HeroEditLayer::onAddClick() {
    auto buy = [](HeroEditLayer& self) -> Routine {
        if (co_await ShopManager::GetInstance().buy(ShopUserItem::HeroLimit)) self.refresh();
    };
    start(buy(*this));
}
