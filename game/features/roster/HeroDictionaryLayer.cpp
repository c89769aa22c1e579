#include "game/features/roster/HeroDictionaryLayer.h"

#include "game/core/DateTimeHelper.h"
#include "game/heroes/HeroDetail.h"
#include "game/model/HeroCollection.h"
#include "game/model/LocalSettingData.h"

#include <set>

COMPONENT(HeroDictionaryLayer)
LOBBY_SCREEN(HeroDictionaryLayer, {.backKey = BackKey::Home, .background = BGTag::StageMap, .backButton = false})

namespace {
UserHeroPtr atHisBest(const HeroDataPtr& data) {
    auto settings = LocalSettingData::current();
    auto hero = std::make_shared<UserHero>();
    hero->isDummyUserHero = true;
    hero->heroData = data;
    hero->heroId = data->hero_id;
    hero->level = data->max_level;
    if (auto level = settings->heroLevelDataList.find(data->exp_type, data->max_level))
        hero->exp = hero->nextLevelExp = level->exp;
    hero->hp = data->max_hp;
    hero->attack = data->max_attack;
    hero->critical = data->max_critical;
    hero->criticalChance = data->max_critical_chance;
    hero->swallowCount = data->grade == 5 ? settings->maxSwallowCount() : 0;
    auto skill = settings->skillDataList.find(data->active_skill_id);
    hero->activeSkillLevel = skill ? skill->max_level : 1;
    hero->activeSkillExp = skill ? skill->max_level_exp : 0;
    hero->activeSkillCountdown = skill ? skill->min_countdown : 999;
    return hero;
}
} // namespace

void showHeroBook(HeroTableViewController& list) {
    list.showsDetail = false; // a tap shows him already
    list.heroTapped.set([](const UserHeroPtr& hero) { ShowHeroDetail(hero, false); });
    list.OnComplete.set([&list] {
        auto mode = list.setting().sortMode;
        if (mode == SortMode::Rarity || mode == SortMode::MergeMaterial || mode == SortMode::HeroCount)
            list.animateFilterInfo({mode, SortMode::ID});
    });
    std::vector<UserHeroPtr> heroes;
    auto now = DateTimeHelper::getCurrentTimeStamp();
    for (auto& data : LocalSettingData::current()->heroDataList)
        if (!data->show_ts.empty() && data->show_timestamp <= now) heroes.push_back(atHisBest(data));
    auto collected = HeroCollectionHelper::GetCollectionList();
    list.marksOf = [known = std::set(collected.begin(), collected.end())](const UserHero& hero, HeroMarks& marks) {
        marks.dimmed = !known.contains(hero.heroId) && hero.count() == 0;
    };
    list.defaults = {ElementMask::ALL_ELEMENTS, SortMode::ID};
    list.show(std::move(heroes));
}

void HeroDictionaryLayer::Show() {
    LobbyScreen::Show();
    showHeroBook(*tableViewController);
}
