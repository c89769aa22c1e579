/*
 * Checks a hero list spawned alone in the scene: which heroes it shows and in what order, what a
 * filter group remembers, how icons are reused while scrolling, and how groups fold. Heroes are
 * dummies told apart by userHeroId. Tests call show first, then Filter, and compare shownHeroes
 * with what is expected; those that look at icons or positions also let the world run.
 */
#include "engine/ui/Grid.h"
#include "game/heroes/FoldingGroup.h"
#include "game/heroes/HeroTableViewController.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/UIRoot.h"
#include "tests/PlayerTest.h"

#include <chrono>

// A list of heroes on its own
struct HeroListTest : PlayerTest {
    HeroTableViewController& list =
        PoolHelper::Spawn<HeroTableViewController>(PoolType::UI, "HeroList", &UIRoot::GetInstance().scene());

    // Dummies get their userHeroId here, since it is what ids() reports and what tells two copies
    // of one hero apart.
    static UserHeroPtr hero(int hero_id, int level, int userHeroId) {
        auto made = UserHero::CreateDummyHero(hero_id, level, 0);
        made->userHeroId = userHeroId;
        return made;
    }
    // An empty place in the list is a null hero and is reported as 0, a number no test gives to a
    // hero.
    std::vector<int> ids() const {
        std::vector<int> ids;
        for (auto& hero : list.shownHeroes()) ids.push_back(hero ? hero->userHeroId : 0);
        return ids;
    }
};

TEST_F(HeroListTest, FiltersAndSorts) {
    // 1 Pip is of fire, 6 Marlo of water, 16 Zuzu of thunder; their numbers are 1, 3 and 7.
    list.show({hero(16, 2, 1), hero(6, 5, 2), hero(1, 5, 3), hero(1, 5, 4), hero(1, 1, 5)});
    struct Case {
        int elements;
        SortMode mode;
        std::vector<int> ids;
    };
    // Sorting by level puts 4, 3 and 2 first, all of level 5 and the higher userHeroId ahead, then
    // 1 of level 2 and 5 of level 1. A mask of 15 lets all five heroes through. For MergeMaterial
    // the three copies of Pip come last, behind the single Marlo and Zuzu.
    for (auto& c : {Case{15, SortMode::Level, {4, 3, 2, 1, 5}}, Case{15, SortMode::Order, {5, 4, 3, 2, 1}},
                    Case{15, SortMode::ID, {5, 4, 3, 2, 1}}, Case{15, SortMode::Element, {5, 4, 3, 2, 1}},
                    Case{ElementMask::Fire, SortMode::Level, {4, 3, 5}},
                    Case{ElementMask::Water | ElementMask::Thunder, SortMode::Level, {2, 1}},
                    Case{15, SortMode::MergeMaterial, {2, 1, 5, 4, 3}}}) {
        list.Filter({c.elements, c.mode});
        EXPECT_EQ(ids(), c.ids) << enumName(c.mode) << " " << c.elements;
    }
    // Hero 1 has only level 2, yet being in use lifts it above the three of level 5, so 4, 3, 2,
    // 1, 5 turns into 1, 4, 3, 2, 5 behind the empty place.
    list.marksOf = [](const UserHero& hero, HeroMarks& marks) { marks.inUse = hero.userHeroId == 1; };
    list.firstIsEmpty = true;
    list.Filter({15, SortMode::Level});
    EXPECT_EQ(ids(), (std::vector{0, 1, 4, 3, 2, 5})); // nobody, then those in use
}

TEST_F(HeroListTest, ThePicturesShowWhatTheyAreSortedBy) {
    std::vector<UserHeroPtr> heroes;
    for (int hero_id : {1, 2, 6, 7, 11, 16, 21, 4})
        for (int awakened : {0, 3, 7}) heroes.push_back(UserHero::CreateDummyHero(hero_id, 1 + awakened % 4, awakened));
    list.show(heroes);
    for (auto mode : {SortMode::HP, SortMode::Attack, SortMode::CriticalPower}) {
        list.Filter({15, mode});
        std::vector<int> numbers;
        // The text on the picture has to be a number, or stoi throws and the test fails.
        for (auto& hero : list.shownHeroes()) numbers.push_back(std::stoi(HeroOrder::info(*hero, mode)));
        // With std::greater the numbers must never rise; equal neighbours are allowed.
        EXPECT_TRUE(std::ranges::is_sorted(numbers, std::greater())) << enumName(mode);
    }
}

TEST_F(HeroListTest, AGroupRemembersTheChoiceOfItsScreens) {
    using enum FilterHelper::FilterGroup;
    // The second argument only stands in while the group has no choice. It is not stored, as the
    // next call without it still gets Order.
    EXPECT_EQ(FilterHelper::GetFilterSettingByGroupId(HeroEdit, {15, SortMode::Level}).sortMode, SortMode::Level);
    EXPECT_EQ(FilterHelper::GetFilterSettingByGroupId(HeroEdit).sortMode, SortMode::Order); // nobody has chosen
    list.filterGroup = HeroEdit;
    list.Filter({ElementMask::Water, SortMode::HP});
    EXPECT_EQ(FilterHelper::GetFilterSettingByGroupId(HeroEdit), (FilterSetting{ElementMask::Water, SortMode::HP}));
    // Without a group the list's choice is written nowhere, so HeroEdit keeps HP although the list
    // now sorts by ID.
    list.filterGroup = None;
    list.Filter({15, SortMode::ID});
    EXPECT_EQ(FilterHelper::GetFilterSettingByGroupId(HeroEdit).sortMode, SortMode::HP);
    FilterHelper::ResetFilter(HeroEdit);
    EXPECT_EQ(FilterHelper::GetFilterSettingByGroupId(HeroEdit).sortMode, SortMode::Order);
}

// Only what the window shows has icons, and each shows its own hero wherever the list is scrolled to.
TEST_F(HeroListTest, HundredsOfHeroesShareAFewIcons) {
    std::vector<UserHeroPtr> heroes;
    for (int i = 1; i <= 500; ++i) heroes.push_back(hero(i % 2 ? 1 : 6, 1 + i % 5, i));
    // In this order the highest userHeroId comes first: 500 starts at the top, in view, and 1 lies
    // at the very bottom without an icon.
    list.defaults.sortMode = SortMode::Order;
    list.show(heroes);
    world.run(0.1);
    EXPECT_LT(list.heroGrid->object().children().size(), 80u);
    ASSERT_TRUE(list.iconOf(500));
    EXPECT_FALSE(list.iconOf(1));
    UserHeroPtr tapped;
    list.heroTapped.add([&](const UserHeroPtr& hero) { tapped = hero; });
    for (int i = 0; i < 3; ++i) world.drag("scrollView", {0, 900});
    world.run(2);
    EXPECT_FALSE(list.iconOf(500));
    // Jumps to the end whatever distance the drags covered, so that hero 1 must have an icon.
    list.scrollView->setProgress({0, 1});
    world.run(0.1);
    ASSERT_TRUE(list.iconOf(1));
    // The tap has to report the hero the icon shows now, not one it may have shown before the
    // scrolling.
    list.iconOf(1)->object().component<TouchArea>()->click();
    ASSERT_TRUE(tapped);
    EXPECT_EQ(tapped->userHeroId, 1);
    EXPECT_LT(list.heroGrid->object().children().size(), 80u);
}

TEST_F(HeroListTest, AGroupFoldsUnderItsTitle) {
    auto& table = UIRoot::GetInstance().scene().addChild("groups").add<Table>();
    std::vector<FoldingGroup*> groups;
    for (int i = 0; i < 2; ++i) {
        groups.push_back(&PoolHelper::Spawn<FoldingGroup>(PoolType::UI, "FoldingGroup", &table.object()));
        groups.back()->AddIconNode(*PoolHelper::QuickSpawn(PoolType::UI, "UI_HeroIconNode"));
        groups.back()->Reposition();
    }
    world.run(0.1);
    // Measured with both groups open and laid out, to compare with after folding and unfolding
    // again.
    float open = groups[1]->object().position().y;
    groups[0]->RepositionVariableHeight();
    world.run(1);
    // Positions go down from zero, so under a folded first group the second one starts at minus
    // the folded height.
    EXPECT_NEAR(groups[1]->object().position().y, -FoldingGroup::foldedHeight, 1);
    groups[0]->RepositionVariableHeight();
    world.run(1);
    EXPECT_NEAR(groups[1]->object().position().y, open, 1);
    groups[0]->ToggleTitleBar(false);
    EXPECT_FALSE(groups[0]->mPanel->clips());
}
