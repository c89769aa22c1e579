/*
 * Checks how heroes get their values from the small tables of ModelTest: the level and countdown
 * of active skills, heroes made from a definition alone, and the texts inside definitions, talents
 * and skill rules. The expected numbers follow from the rows the fixture writes, so a change there
 * has to be carried over here.
 */
#include "game/model/UserFriend.h"
#include "game/model/UserHeroHelper.h"
#include "tests/model/ModelFixture.h"

struct Heroes : ModelTest {};

TEST_F(Heroes, ActiveSkillsLevelUp) {
    // A copy, so that changing max_level_exp further down leaves the shared settings alone.
    auto skill = *LocalSettingData::current()->skillDataList.find(7); // up to level 3, countdown 4 to 6
    struct Case {
        int level, exp, newLevel, rest, countdown;
    };
    // Level 1 costs 30 and level 2 costs 40, so 71 experience ends at level 3 with 1 left. The two
    // levels shorten the countdown by 1 and 3, which would take 6 below the minimum, so it stops
    // at 4. A hero that starts at level 3 passes no level and keeps 6, and level 9 is brought down
    // to 3.
    for (auto& c : {Case{1, 0, 1, 0, 6}, Case{1, 29, 1, 29, 6}, Case{1, 30, 2, 0, 5}, Case{1, 71, 3, 1, 4},
                    Case{3, 50, 3, 50, 6}, Case{9, 0, 3, 0, 6}}) {
        auto result = UserHero::calculateActiveSkillProperties(skill, c.level, c.exp);
        EXPECT_EQ(result.level, c.newLevel) << c.exp;
        EXPECT_EQ(result.exp, c.rest) << c.exp;
        EXPECT_EQ(result.countdown, c.countdown) << c.exp;
    }
    // The rows are found by max_level and max_level_exp together. None has 1, so even 500
    // experience buys no level.
    skill.max_level_exp = 1; // levels without rows
    EXPECT_EQ(UserHero::calculateActiveSkillProperties(skill, 1, 500).level, 1);
}

TEST_F(Heroes, ShownHeroesFollowFromTheirDefinition) {
    auto hero = UserHero::CreateDummyHero(1, 3, 4);
    EXPECT_TRUE(hero->isDummyUserHero);
    // Base 1000 plus 10 and 20 from the rows of levels 1 and 2. The attack likewise is 100 + 1 +
    // 2.
    EXPECT_EQ(hero->hp, 1030); // with what levels 1 and 2 gave
    EXPECT_EQ(hero->attack, 103);
    EXPECT_EQ(hero->nextLevelExp, 90);
    // Of the 40, level 1 takes 30 and 10 remain.
    EXPECT_EQ(hero->activeSkillLevel, 2); // 4 × 10 experience
    EXPECT_EQ(hero->activeSkillExp, 10);

    auto same = UserHero::CreateDummyHero(1, *hero, 1, 0);
    EXPECT_EQ(same->activeSkillExp, 10);
    // The sum is 80. Skill 8 takes 60 for its first level, which leaves 20 at level 2.
    auto evolved = UserHero::CreateDummyHero(2, *hero, 1, 4); // another skill: 30 + 10 learned + 80 − 40 swallowed
    EXPECT_EQ(evolved->activeSkillLevel, 2);
    EXPECT_EQ(evolved->activeSkillExp, 20);
    EXPECT_EQ(UserHero::CreateDummyHero(3, *hero, 1, 0)->activeSkillLevel, 0); // it has none
    // An unknown definition still gives a hero, and only its heroData is null, so that has to be
    // checked before use.
    EXPECT_EQ(UserHero::CreateDummyHero(99, 1, 0)->heroData, nullptr);

    UserFriend helper;
    helper.friendStatus = FriendStatus::Friend;
    helper.setFriendDummyHero(-1, 30);
    EXPECT_EQ(helper.userHero, nullptr);
    helper.setFriendDummyHero(1, 3);
    EXPECT_TRUE(helper.userHero->isFriendUserHero && helper.userHero->isActiveSkillAvailible());
}

TEST_F(Heroes, DefinitionsParseTheirTexts) {
    auto hero = row<HeroData>(R"({"element": 3, "attribute_curve_type": 9, "paper_doll": 5, "rarity": 3,
        "merge_label": "[\"a\"]", "swallow_require_group": "[1, \"2\"]", "show_ts": "1970-01-02 00:00:00",
        "sound_asset_bundle_info": "{\"active_skill_vo\": [\"x\", \"y\"], \"full_strike_vo\": []}"})");
    EXPECT_EQ(hero.real_element, Element::Wood);
    EXPECT_EQ(hero.attriibuteCurveValue, 0);
    EXPECT_EQ(hero.paperDollType(), HeroData::PaperDollType::Image);
    EXPECT_EQ(hero.heroRarityDisplay(), HeroData::HeroRarityDisplay::Silver);
    // Numbers and numbers written as text are both taken.
    EXPECT_EQ(hero.swallowRequireGroupList, (std::vector{1, 2}));
    EXPECT_EQ(hero.show_timestamp, 86400);
    EXPECT_EQ(hero.soundAssetBundleInfo_activeSkill_VO_List_sep_by_space, "x y");
    EXPECT_EQ(HeroData::getFrameName(0), "CharacterFram005");
    EXPECT_EQ(HeroData::getBgName(9), "CharacterFram008_back");
    // Without show_ts the time is −1, which keeps it apart from the valid time 0.
    EXPECT_EQ(row<HeroData>("{}").show_timestamp, -1);
}

TEST_F(Heroes, TalentsAndSkillsAreRead) {
    // The text breaks its lines inside quoted JSON strings, which is valid only because json turns
    // line breaks into spaces first.
    UserHero hero(json(R"({"hero_id": 1, "level": 1, "attack": 1, "hp": 1, "critical": 1,
        "critical_chance": 0.999, "active_skill_level": 1, "active_skill_countdown": 1, "user_hero_id": 9, "exp": 0,
        "active_skill_exp": 0, "lock": 1, "team": "[2, 3]", "slot": 2,
        "talent": "{\"1\": {\"talent_id\": 5, \"talent_type\": \"Break_Ignore\", \"args\": {\"chance\": 0.15}},
                    \"2\": {\"talent_id\": 6, \"talent_type\": \"Nonsense\", \"args\": {}},
                    \"4\": {\"talent_id\": 6, \"talent_type\": \"7\", \"args\": {\"value\": 2}, \"level\": 3}}",
        "leader_skill": {"extra": "[{\"id\": 4, \"triggerEvent\": \"onRoundEnd\", \"target\": \"ENEMYteam\",
            \"conditionList\": [{\"Atk\": {}, \"Hp\": {\"a\": 1}}, {\"hp\": {}}],
            \"targetFilterList\": {\"Multi_Random\": 3, \"element\": {\"x\": 1}},
            \"effect\": {\"Healing\": {}, \"AtkChange\": {\"b\": 2}, \"other\": 1},
            \"effectMultiplier\": {\"multiplier\": \"1.5\"}}]"},
        "active_skill": {"name": "n", "description": "d", "extra": "no list"}})"));
    // 99.9 is cut, not rounded to 100.
    EXPECT_EQ(hero.CriticalChancePercentage(), "99%");
    EXPECT_EQ(hero.teamList, (std::vector{2, 3}));
    ASSERT_EQ(hero.talentDict.size(), 2u); // the unknown kind is left out
    // A chance is shown as a percentage, 0.15 as 15, while a plain value stays as it is.
    EXPECT_EQ(hero.talentDict[1].displayValue(), "15");
    EXPECT_EQ(hero.talentDict[4].displayValue(), "2");
    ASSERT_EQ(hero.leaderSkillDataList.size(), 1u);
    auto& rule = hero.leaderSkillDataList[0];
    // The owner is the user_hero_id of the hero around the rule, as the rule itself doesn't name
    // one.
    EXPECT_EQ(rule.ownner_id, 9);
    EXPECT_EQ(rule.id, "4");
    EXPECT_EQ(rule.triggerChance, 0);
    EXPECT_EQ(rule.triggerEvent, TriggerEvent::onRoundEnd);
    // The target was written ENEMYteam, so case doesn't matter here.
    EXPECT_EQ(rule.target, Target::EnemyTeam);
    ASSERT_EQ(rule.conditionList.size(), 1u);
    EXPECT_EQ(rule.conditionList[0].type, Condition::ConditionType::Hp); // the lowest code
    ASSERT_EQ(rule.targetFilterList.size(), 2u);
    EXPECT_EQ(rule.targetFilterList[0].type, TargetFilter::FilterType::Multi_Random);
    // Unlike an unknown talent, a filter whose name isn't recognised stays in the list as None.
    EXPECT_EQ(rule.targetFilterList[1].type, TargetFilter::FilterType::None);
    EXPECT_EQ(rule.effect.type, Effect::EffectType::AtkChange); // the last one
    EXPECT_EQ(rule.effectMultiplier->multiplier, 1.5f);
    EXPECT_EQ(hero.activeSkillName, "n");
    // Text that is no list leaves the skill without rules but doesn't cost the hero its name or
    // its other fields.
    EXPECT_TRUE(hero.activeSkillDataList.empty());

    // In turn: an entry that is no object, one without an effect, one with an unknown target, and
    // a multiplier that is no object.
    for (auto bad : {R"([3])", R"([{"target": "HeroTeam"}])", R"([{"target": "Nobody", "effect": {}}])",
                     R"([{"target": "HeroTeam", "effect": {}, "effectMultiplier": 2}])"})
        EXPECT_THROW(parseActiveSkill(bad), std::invalid_argument) << bad;
}
