/*
 * Opens the chip tab of the summon layer by tapping, and checks which heroes it lists, what
 * calling one takes and what a locked tab says. The tests set chips, coins or tables first, then
 * open the page and compare its list, its popups and the player's heroes with them. The last test
 * spawns a promotion panel by itself, without the page.
 */
#include "game/features/summon/HeroSummonChipController.h"
#include "game/features/summon/HeroSummonLayer.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/UIRoot.h"
#include "tests/PlayerTest.h"

namespace {
// A chip's number is 200000 plus that of its hero: 200016 belongs to hero 16. The expected lists
// below hold hero numbers.
constexpr int pip = 200001, luna = 200004, zuzu = 200016, hoot = 200021; // chips
struct ChipPage : PlayerTest {
    // Sets the quantities rather than adding to them; items that aren't named keep theirs.
    void own(const std::map<int, int>& chips) {
        give([&](Account& account) {
            for (auto [id, quantity] : chips) account.items[id] = quantity;
        });
    }
    HeroSummonChipController& openPage() {
        open("HeroSummonLayer");
        world.tap("tabs[3]");
        world.run(1);
        return *world.at("heroSummonChipController").component<HeroSummonChipController>();
    }
    static std::vector<int> shown(const HeroSummonChipController& page) {
        std::vector<int> heroes;
        for (auto& hero : page.tableViewController->shownHeroes()) heroes.push_back(hero->heroId);
        return heroes;
    }
};
} // namespace

TEST_F(ChipPage, ListsWhoseChipsThereAre) {
    // Hoot has an entry with quantity 0, which must not bring him onto the list.
    own({{pip, 3}, {luna, 30}, {zuzu, 12}, {hoot, 0}});
    auto& page = openPage();
    shot("chipPage");
    using Heroes = std::vector<int>;
    // By count, 30, 12 and 3 chips give the order 4, 16, 1. The case that leaves only hero 16 has
    // to stay the last, since the page opened after the loop is expected to show it still.
    struct {
        FilterSetting filter;
        Heroes heroes;
    } cases[] = {{{}, {4, 1, 16}}, // as they are offered
                 {{ElementMask::ALL_ELEMENTS, SortMode::Rarity}, {4, 1, 16}},
                 {{ElementMask::ALL_ELEMENTS, SortMode::HeroCount}, {4, 16, 1}},
                 {{ElementMask::ALL_ELEMENTS, SortMode::ID}, {1, 4, 16}},
                 {{ElementMask::Thunder, SortMode::ID}, {16}}};
    for (auto& [filter, heroes] : cases) {
        page.tableViewController->Filter(filter);
        EXPECT_EQ(shown(page), heroes) << enumName(filter.sortMode);
    }
    EXPECT_EQ(shown(openPage()), Heroes{16}) << "the choice is remembered";
    page.tableViewController->openFilter();
    world.run(1);
    shot("chipFilter");
}

TEST_F(ChipPage, EnoughChipsAndCoinsCallTheHero) {
    installAssets(world, *Bundle::open(PACKED_CONTENT "/bundles/figures.bundle"));
    own({{pip, 3}, {zuzu, 10}});
    auto& page = openPage();
    // The page begins with the first hero of its list, Pip, whose 3 chips are too few.
    EXPECT_FALSE(page.summonButton->button().touchable()) << "Pip lacks chips";
    world.hold("preview/animateBox", 1);
    world.run(1);
    EXPECT_TRUE(world.shows("HeroDetailPopup"));
    world.press(Key::Back);
    world.run(1);
    // The last of the list is Zuzu, whose 10 chips are just enough.
    page.tableViewController->heroTapped(page.tableViewController->shownHeroes().back());
    // Sets the coins on the account, then taps the button and agrees to the question.
    auto summon = [&](int coins) {
        give([&](Account& account) { account.coin = coins; });
        world.tap("summonButton");
        world.run(1);
        world.tap("GeneralPopup/rightButton");
        world.run(1);
    };
    std::size_t before = UserHeroList::current()->size();
    // One coin less than the price: a popup has to come, and no hero.
    summon(999);
    EXPECT_TRUE(PopupZManager::getLatestPopup()) << "coins are missing";
    answerPopups();
    EXPECT_EQ(UserHeroList::current()->size(), before);
    summon(1000);
    EXPECT_EQ(UserHeroList::current()->size(), before + 1);
    for (int i = 0; i < 6; ++i) {
        world.run(0.8);
        shot("chips" + std::to_string(i));
    }
    ASSERT_TRUE(world.runUntil([&] { return world.shows("HeroFirstTimeAppearPopup"); }, 20));
    world.run(0.6);
    world.press(Key::Back);
    ASSERT_TRUE(world.runUntil([&] { return world.shows("heroSummonChipController"); }, 20)) << "he may call more";
    agree();
    // All 10 chips were the price, so Zuzu leaves the list and Pip remains.
    EXPECT_EQ(shown(page), std::vector{1}) << "his chips are used up";
}

TEST_F(ChipPage, ALockedTabSaysWhatOpensIt) {
    // The tables in use are shared and const, so a changed copy takes their place.
    LocalSettingData settings = *LocalSettingData::current();
    settings.gameFeatureUnlockedDict["hero_summon_chip"] = 2; // a stage
    InfoController::GetInstance().setInstanceInfo(std::make_shared<const LocalSettingData>(settings));
    open("HeroSummonLayer");
    shot("chipsLocked");
    world.tap("chipLock");
    world.run(1);
    EXPECT_TRUE(world.shows("GeneralPopup"));
    EXPECT_FALSE(world.shows("heroSummonChipController"));
}

// Nobody opens the panel yet; it shows a hero as he can become.
TEST_F(ChipPage, AHeroIsPromotedAtHisBest) {
    auto& panel = PoolHelper::Spawn<UI_SummonPromotionNode>(PoolType::UI, "UI_SummonPromotionNode",
                                                            &UIRoot::GetInstance().scene());
    auto hoot = LocalSettingData::current()->heroDataList.find(21);
    panel.init(*hoot);
    world.run(0.5);
    shot("promotion");
    // The panel is given only the hero's data, not a hero of the player, so the labels show the
    // table's highest values.
    EXPECT_EQ(panel.hpLabel->text(), std::to_string(hoot->max_hp));
    EXPECT_EQ(panel.atkLabel->text(), std::to_string(hoot->max_attack));
    EXPECT_EQ(panel.levelLabel->text(), "Top level");
}
