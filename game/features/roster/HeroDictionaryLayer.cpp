/*
 * Fills a list with the hero book: those heroes whose time to be shown has come, each at his best.
 * showHeroBook sets the handlers, marks and defaults first and hands over the heroes last; it
 * takes the list as a parameter, so the hero edit screen uses it for its own book tab.
 */
#include "game/features/roster/HeroDictionaryLayer.h"

#include "game/core/DateTimeHelper.h"
#include "game/heroes/HeroDetail.h"
#include "game/model/HeroCollection.h"
#include "game/model/LocalSettingData.h"

#include <set>

COMPONENT(HeroDictionaryLayer)
LOBBY_SCREEN(HeroDictionaryLayer, {.backKey = BackKey::Home, .background = BGTag::StageMap, .backButton = false})

void showHeroBook(HeroTableViewController& list) {
    list.heroTapped.set([](const UserHeroPtr& hero) { ShowHeroDetail(hero, false); });
    list.OnComplete.set([&list] {
        auto mode = list.setting().sortMode;
        if (mode == SortMode::Rarity || mode == SortMode::MergeMaterial || mode == SortMode::HeroCount)
            list.animateFilterInfo({mode, SortMode::ID});
    });
    std::vector<UserHeroPtr> heroes;
    auto now = DateTimeHelper::getCurrentTimeStamp();
    int most = LocalSettingData::current()->maxSwallowCount();
    for (auto& data : LocalSettingData::current()->heroDataList)
        if (!data->show_ts.empty() && data->show_timestamp <= now)
            heroes.push_back(UserHero::atHisBest(data->hero_id, data->grade == 5 ? most : 0));
    auto collected = HeroCollectionHelper::GetCollectionList();
    list.marksOf = [known = std::set(collected.begin(), collected.end())](const UserHero& hero, HeroMarks& marks) {
        // Being in the collection or being owned now is enough to be bright. The collection is
        // copied here, so it stays as it was until the book is shown again.
        marks.dimmed = !known.contains(hero.heroId) && hero.count() == 0;
    };
    list.defaults = {ElementMask::ALL_ELEMENTS, SortMode::ID};
    list.show(std::move(heroes));
}

void HeroDictionaryLayer::Show() {
    LobbyScreen::Show();
    showHeroBook(*tableViewController);
}
