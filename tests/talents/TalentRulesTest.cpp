/*
 * Checks the rules behind talents without opening a screen: what a raise, a removal or a handing
 * on costs, how a chance is rounded, and which step an inheritance plan asks for next. The fixture
 * fills a tiny settings table and publishes it through InfoController, where the code under test
 * finds it. The plan tests feed taps to an InheritancePlan and read back its step, slots and
 * quote, ending with random taps.
 */
#include "game/core/InfoController.h"
#include "game/features/talents/InheritancePlan.h"
#include "game/model/AwakeChance.h"
#include "game/model/LocalSettingData.h"

#include <gtest/gtest.h>

#include <random>
#include <set>

namespace {
using Step = InheritancePlan::Step;

struct TalentRules : testing::Test {
    World world;
    LocalSettingData settings;

    TalentRules() {
        // A row offers two prices for one level: option1Dict in items, filed under the hero's
        // element "2", and option2Dict in credit, without an element.
        auto row = [](int rate, int level, int stones, int credit) {
            auto made = std::make_shared<HeroTalentLevelData>();
            made->hero_talent_rate = rate, made->level = level;
            made->option1Dict = {{"2", {{"item", {{"1002", stones}}}}}};
            made->option2Dict = {{"credit", credit}};
            return made;
        };
        settings.heroTalentLevelDataList = {{row(1, 2, 1, 40), row(1, 3, 2, 60), row(1, 5, 4, 100)}};
        settings.heroTalentInheritRequirementDict = {
            {"1", {{"1", {{"2", {{"coin", 50}, {"item", {{"1002", 2}}}}}}}, {"3", {{"2", {{"item", {{"1002", 6}}}}}}}}},
            {"2", {{"1", {{"credit", 30}}}, {"3", {{"credit", 90}}}}}};
        settings.heroTalentRemoveRequirementDict = {{"1", {{"credit", 20}}}};
        settings.heroTalentAwakePoolDict = {{"4", {{"2", 0.0125}}}};
        use();
    }
    // Publishes a copy, so a test that edits the settings later must call this again before the
    // code under test can see the change.
    void use() { InfoController::GetInstance().setInstanceInfo(std::make_shared<const LocalSettingData>(settings)); }

    static UserHeroTalentData talent(int group, int rate = 1, int level = 1) {
        auto row = std::make_shared<HeroTalentData>();
        row->group = group, row->rate = rate;
        UserHeroTalentData made;
        made.talent_lv = level;
        made.heroTalentData = row;
        return made;
    }
    // "1.3" has talents of the groups 1 and 3, and a free place between them
    static UserHeroPtr hero(int id, std::string_view groups) {
        auto data = std::make_shared<HeroData>();
        data->element = 2, data->rarity = 4;
        auto made = std::make_shared<UserHero>();
        made->userHeroId = id;
        made->heroData = data;
        // The place is counted before the character is looked at, so places start at 1 and a dot
        // adds one too. The digit serves as both group and rate.
        for (char group : groups)
            if (++made->talentSlot; group != '.') made->talentDict[made->talentSlot] = talent(group - '0', group - '0');
        return made;
    }
};
} // namespace

TEST_F(TalentRules, AClimbCostsAllItsSteps) {
    HeroData water;
    water.element = 2;
    // The climb from level 1 adds the rows for 2, 3 and 5: 1 + 2 + 4 = 7 stones, or 40 + 60 + 100
    // = 200 credit.
    auto quote = TalentQuote::toRaise(water, talent(1), 6); // the fourth and the sixth level have no row
    EXPECT_EQ(quote.items, Price::of({{"item", {{"1002", 7}}}}));
    EXPECT_EQ(quote.credit, 200);
    EXPECT_TRUE(TalentQuote::toRaise(water, talent(1, 1, 99), 99).items.empty());

    struct {
        int stones, coins;
        bool takesItems, takesCredit;
        std::optional<TalentPayment> payment;
    } cases[] = {{7, 5, true, true, TalentPayment::Items},     {6, 5, true, true, TalentPayment::Credit},
                 {7, 4, true, true, TalentPayment::Credit},    {6, 5, true, false, std::nullopt},
                 {99, 99, false, true, TalentPayment::Credit}, {99, 99, false, false, std::nullopt}};
    // Paying in items now needs 7 stones and 5 coins together; one short of either falls back to
    // credit, if that is taken. The wallets name no credit, and it is still the answer.
    quote.items.coin = 5;
    for (auto& c : cases) {
        quote.takesItems = c.takesItems, quote.takesCredit = c.takesCredit;
        EXPECT_EQ(quote.payment({.coin = c.coins, .items = {{1002, c.stones}}}), c.payment)
            << c.stones << " stones, " << c.coins << " coins";
    }
    // The rate picks the price, not the group, and a rate without a row has no price.
    EXPECT_EQ(creditToRemove(talent(5, 1)), 20);
    EXPECT_EQ(creditToRemove(talent(5, 2)), std::nullopt);
}

TEST_F(TalentRules, AChanceIsShownAsItIsDrawn) {
    // Percent is rounded to tenths, with ties going to the even tenth: 1.25 becomes 1.2 but 3.75
    // becomes 3.8. Missing points are whole and rounded up, so 98.8 gives 99, and they stop at 0
    // when the sum passes 100, as 50 + 15 + 40 does.
    struct {
        float start;
        double failure, bought;
        float percent;
        int missing;
    } cases[] = {{0.0125f, 0, 0, 1.2f, 99},     {0.0375f, 0, 0, 3.8f, 97}, {0.0005f, 0, 0, 0, 100},
                 {0.3f, 0.02, 0.05, 37, 63},    {0.5f, 0.1, 0.4, 100, 0},  {0.5f, 0.05 * 3, 0.4, 105, 0},
                 {0.15f, 0.05 + 0.1, 0, 30, 70}};
    for (auto& c : cases) {
        AwakeChance chance(c.start, c.failure, c.bought);
        EXPECT_NEAR(chance.percent(), c.percent, 1e-4);
        EXPECT_EQ(chance.missingPoints(), c.missing) << c.percent;
    }
    EXPECT_FLOAT_EQ(AwakeChance::startOf(*hero(1, ".")->heroData, 2), 0.0125f);
    EXPECT_EQ(AwakeChance::startOf(*hero(1, ".")->heroData, 3), 0);
}

TEST_F(TalentRules, ThereIsAlwaysOneNextStep) {
    InheritancePlan plan;
    EXPECT_EQ(plan.step(), Step::Receiver);
    plan.setReceiver(hero(1, "12"));
    EXPECT_EQ(plan.step(), Step::OtherReceiver);
    plan.setReceiver(hero(1, "1.."));
    EXPECT_EQ(plan.step(), Step::Giver);
    plan.setGiver(hero(2, "1"));
    EXPECT_EQ(plan.step(), Step::OtherGiver);
    plan.setGiver(hero(2, "313"));
    EXPECT_EQ(plan.step(), Step::Place);
    // Taps and slots number the places from 1, but these lists start at 0: index 1 is place 2, the
    // first free one.
    EXPECT_TRUE(plan.receiverPlaces()[1].pointed && !plan.receiverPlaces()[2].pointed);
    EXPECT_TRUE(plan.tapTalent(1)); // only shows it
    EXPECT_TRUE(plan.slots().empty());
    plan.tapPlace(1); // holds a talent
    EXPECT_EQ(plan.step(), Step::Place);
    plan.tapPlace(2);
    EXPECT_EQ(plan.step(), Step::Talent);
    EXPECT_TRUE(plan.giverPlaces()[0].pointed && plan.giverPlaces()[1].dimmed);
    plan.tapPlace(4); // is sealed
    EXPECT_FALSE(plan.tapTalent(2));
    EXPECT_TRUE(plan.tapTalent(3));
    EXPECT_EQ(plan.step(), Step::Confirm);
    // The key is the giver's place and the value the receiver's.
    EXPECT_EQ(plan.slots(), (std::map{std::pair(3, 2)}));
    EXPECT_TRUE(plan.receiverPlaces()[1].placed);
    EXPECT_EQ(plan.quote().items, Price::of({{"item", {{"1002", 6}}}}));
    EXPECT_EQ(plan.quote().credit, 90);

    plan.tapPlace(3); // the other talent is of the same kind
    EXPECT_EQ(plan.step(), Step::Confirm);
    plan.tapPlace(2); // takes it back
    EXPECT_EQ(plan.step(), Step::Place);
    EXPECT_EQ(plan.quote().credit, 0);
    plan.setGiver(hero(1, "3"));
    EXPECT_EQ(plan.step(), Step::Giver) << "nobody gives to himself";

    // Without the table for items only credit is left, even for an empty wallet and a plan that
    // holds nothing.
    settings.heroTalentInheritRequirementDict.erase("1");
    use();
    EXPECT_EQ(plan.quote().payment({}), TalentPayment::Credit);
}

TEST_F(TalentRules, APlanFollowsItsHeroes) {
    auto receiver = hero(1, "1.."), giver = hero(2, "3");
    HeroRoster::replace({receiver, giver});
    InheritancePlan plan;
    plan.setReceiver(receiver);
    plan.setGiver(giver);
    plan.tapPlace(2);
    plan.tapTalent(1);
    EXPECT_FALSE(plan.refresh(*UserHeroList::current()));
    EXPECT_EQ(plan.step(), Step::Confirm);
    // The giver keeps the id 2 but comes as a new object without talents, so the slot filled from
    // him has to go.
    HeroRoster::replace({receiver, hero(2, "")}); // it was removed elsewhere
    EXPECT_TRUE(plan.refresh(*UserHeroList::current()));
    EXPECT_TRUE(plan.slots().empty());
    HeroRoster::replace({receiver});
    plan.refresh(*UserHeroList::current());
    EXPECT_EQ(plan.step(), Step::Giver);
}

TEST_F(TalentRules, NoOrderOfTapsGivesTwoOfAKindOrOverwritesATalent) {
    std::mt19937 random(1);
    auto below = [&](int count) { return std::uniform_int_distribution(0, count - 1)(random); };
    constexpr const char* sets[] = {"", ".", "1..", "31.2", ".....", "11223", "2.3.", "123", "1"};
    int placed = 0;
    for (int round = 0; round < 300; ++round) {
        InheritancePlan plan;
        plan.setReceiver(hero(1, "1.."));
        plan.setGiver(hero(2, "31.2"));
        for (int tap = 0; tap < 40; ++tap) {
            // Kinds 0 to 2 swap a hero or clear the plan, one tap in 20 on average; other odd
            // kinds tap a place, even ones a talent. below(7) also yields 0 and 6, which are
            // places in none of the sets.
            switch (int kind = below(60); kind) {
            case 0: plan.setReceiver(below(9) ? hero(1 + below(3), sets[below(std::size(sets))]) : nullptr); break;
            case 1: plan.setGiver(below(9) ? hero(1 + below(3), sets[below(std::size(sets))]) : nullptr); break;
            case 2: plan.clear(); break;
            default: kind % 2 ? plan.tapPlace(below(7)) : static_cast<void>(plan.tapTalent(below(7)));
            }
            std::multiset<int> groups;
            std::set<int> targets;
            if (plan.receiver())
                for (auto& [place, own] : plan.receiver()->talentDict) groups.insert(own.group());
            // Starts with the groups the receiver owns, duplicates merged, so the insert below
            // fails for a group he has and for one handed on twice.
            std::set before(groups.begin(), groups.end());
            for (auto [source, target] : plan.slots()) {
                ASSERT_TRUE(targets.insert(target).second);
                ASSERT_TRUE(target >= 1 && target <= plan.receiver()->talentSlot && !talentOf(plan.receiver(), target));
                ASSERT_TRUE(before.insert(talentOf(plan.giver(), source)->group()).second);
            }
            // Counted after each tap, so a talent that stays placed adds up again and again. The
            // bound at the end proves that the checks did not just run over empty plans.
            placed += static_cast<int>(plan.slots().size());
            if (plan.step() == Step::Confirm) ASSERT_FALSE(plan.slots().empty());
        }
    }
    EXPECT_GT(placed, 1000);
}
