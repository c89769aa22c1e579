/*
 * Checks how placeholders in skill and talent texts are filled from a hero's or talent's values.
 * Texts come from the world's TextStore, so the keys used here are set there first.
 */
#include "engine/scene/World.h"
#include "engine/text/TextStore.h"
#include "game/model/TagsConversionHelper.h"

#include <gtest/gtest.h>

using namespace TagsConversionHelper;

TEST(TagsConversion, FillsInWhatHeroesAndTalentsAre) {
    World world;
    for (auto [key, text] : {std::pair("[[hero_name]]", "Ann"),
                             {"[[hero_talent_3_description]]", "-{{x}}% damage"},
                             {"[[common_talent_rate_2]]", "Fine"},
                             {"[[common_talent_detail]]", "{0}: {1}"},
                             {"[[mission_task]]", "Beat X and X"}})
        world.service<TextStore>().set("en", key, text);

    UserHero hero;
    hero.attack = 101;
    hero.hp = 50;
    auto definition = std::make_shared<HeroData>();
    definition->name = "[[hero_name]]";
    hero.heroData = definition;
    // Results are cut to whole numbers: 101 * 1.5 = 151.5 shows as 151. In the second text [hp_2]
    // gives 100, and the unknown stat and the unreadable factor give 0 each, hence 10000. A tag
    // that isn't closed or lacks a part stays as written.
    for (auto [text, shown] : {std::pair("[name] deals [atk_1.5] damage", "Ann deals 151 damage"),
                               {"[hp_2][luck_3][atk_much]", "10000"},
                               {"no tag, [open_", "no tag, [open_"},
                               {"[_1] [atk_] []", "[_1] [atk_] []"}})
        EXPECT_EQ(ConvertSkillTags(hero, text), shown);

    auto rank = std::make_shared<HeroTalentData>();
    // The rate chooses the word "Fine", the talent's id the description.
    rank->rate = 2;
    UserHeroTalentData talent{.talent_id = 3, .heroTalentData = rank};
    EXPECT_EQ(ConvertTalentTags(talent), "Fine: -" + talent.displayValue() + "% damage");
    EXPECT_EQ(ConvertTalentTagsWithColor(talent),
              "Fine: [00FF00FF]-[-][00FF00FF]" + talent.displayValue() + "[-]% damage");
    // Every X is replaced, and the replacement is itself looked up as a key. Y isn't in the text
    // and changes nothing.
    EXPECT_EQ(replaceG11NText("[[mission_task]]", {{"X", "[[hero_name]]"}, {"Y", "nobody"}}), "Beat Ann and Ann");
}
