/*
 * Turns an owned or borrowed hero into a fighter: stats come from the user's hero, looks and kind
 * from its definition, rules and talents from their loaders. The heroes made here have no team
 * yet. InGame_Team::setupInGameTeam or join must link them before their hit points are read or
 * changed, as those calls go straight to the team.
 */
#include "game/battle/data/InGame_Hero.h"

#include "engine/base/Log.h"
#include "engine/text/TextStore.h"
#include "game/battle/data/SkillArguments.h"
#include "game/model/TagsConversionHelper.h"
#include "game/model/UserHeroTeam.h"

std::vector<std::shared_ptr<InGame_Hero>> InGame_Hero::createFrom(const UserHeroTeam& team) {
    std::vector<std::shared_ptr<InGame_Hero>> heroes;
    for (auto& [jobRoll, userHero] : team.teamHeroDict)
        heroes.push_back(createFrom(*userHero, static_cast<Hero_Pos>(jobRoll)));
    return heroes;
}

std::shared_ptr<InGame_Hero> InGame_Hero::createFrom(const UserHero& userHero, Hero_Pos jobRoll) {
    static const HeroData unknown; // a helper may be newer than this client
    if (!userHero.heroData) logWarning("hero {} has no definition", userHero.heroId);
    // Without a definition the default values of HeroData fill these fields, and the hero can
    // still be made.
    auto& definition = userHero.heroData ? *userHero.heroData : unknown;
    auto made = std::make_shared<InGame_Hero>();
    auto& hero = *made;
    hero.userHeroId = userHero.userHeroId;
    hero.heroId = userHero.heroId;
    hero.pos = jobRoll;

    hero.hp = userHero.hp;
    hero.attack = userHero.attack;
    hero.critical = userHero.critical;
    hero.exHp = userHero.exHp();
    hero.exAttack = userHero.exAttack();
    hero.criticalChance = userHero.criticalChance;
    hero.level = userHero.level;
    hero.swallowCount = userHero.swallowCount;
    hero.damageRate = userHero.damageRate;
    hero.defenseRate = userHero.defenseRate;

    hero.element = definition.real_element;
    hero.asset_key = definition.asset_key;
    hero.characterType = definition.type;
    hero.race = definition.race;
    hero.rarity = definition.rarity;
    hero.paperDollType = definition.paperDollType();
    hero.soundAssetBundleInfo_activeSkill = definition.soundAssetBundleInfo_activeSkill;
    hero.soundAssetBundleInfo_activeSkill_VO_List_sep_by_space =
        definition.soundAssetBundleInfo_activeSkill_VO_List_sep_by_space;
    hero.soundAssetBundleInfo_fullStrike_VO_List_sep_by_space =
        definition.soundAssetBundleInfo_fullStrike_VO_List_sep_by_space;

    // Loaded before the countdowns below, which look up their reductions in this list.
    hero.talentDataList = InGameTalentData::load(userHero.talentDict);
    // Leader rules come back sorted by event, active rules in the order they were written.
    hero.leaderSkillDataList = loadSkillRules(userHero.leaderSkillDataList);
    hero.activeSkillDataList = loadSkillRules(userHero.activeSkillDataList);
    hero.isActiveSkillAvailible = userHero.isActiveSkillAvailible();
    hero.activeSkillName = localised(userHero.activeSkillName);
    hero.activeSkillDesc = TagsConversionHelper::ConvertSkillTags(userHero, localised(userHero.activeSkillDesc));
    hero.activeSkill_Max_CD =
        userHero.activeSkillCountdown - InGameTalentData::AciveSkillCD_Reduce(hero.talentDataList, false);
    // Starts from the maximum already reduced: a countdown of 10 with 2 off the maximum and 3 off
    // the current gives 8 and 5. A result below 1 means the skill is ready at once.
    hero.activeSkill_Current_CD =
        hero.activeSkill_Max_CD - InGameTalentData::AciveSkillCD_Reduce(hero.talentDataList, true);
    return made;
}

// The member pointer picks which flag of a seal counts, so one loop serves both skills. Seals
// don't add up: 2 and 4 rounds give 4. Starting at 0 makes an empty list, or seals with no rounds
// left, count as none.
int InGame_Hero::longestSeal(bool SkillSeal::* kind) const {
    int longest = 0;
    for (auto& seal : skillSealList)
        if (seal.*kind) longest = std::max(longest, seal.remainTurn);
    return longest;
}
