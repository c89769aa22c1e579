#include "game/features/growth/HeroMergeLayer.h"
#include "game/features/growth/HeroUpgradeLayer.h"
#include "game/features/growth/LevelUps.h"
#include "game/features/roster/HeroInventoryLayer.h"
#include "game/heroes/HeroSelectorPopupController.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/Tuto_Data.h"
#include "game/model/User.h"
#include "tests/PlayerTest.h"

namespace {
// The player has Pip, Marlo, Fern and the professor in his first team, and Zuzu (hero 16) besides.
struct Growth : PlayerTest {
    static UserHeroPtr heroOf(int hero_id) {
        auto roster = UserHeroList::current();
        auto hero = std::ranges::find(*roster, hero_id, [](auto& hero) { return hero->heroId; });
        return hero == roster->end() ? nullptr : *hero;
    }
    void give(const std::function<void(Account&)>& gifts) {
        change(gifts);
        Dict reply = ask({{"i", {{"us", List()}, {"ui", List()}, {"uh", List()}}}}).at("i").as_object();
        ResponseParserHelper::updateUserInfo(reply);
        ResponseParserHelper::updateUserItem(reply);
        ResponseParserHelper::updateUserHeroes(reply, false);
    }
    void showHero(int hero_id) {
        open("HeroInventoryLayer");
        LayerController::GetInstance().GetLayer<HeroInventoryLayer>()->showHeroOptions(heroOf(hero_id));
        world.run(1);
    }
    void tapHero(int userHeroId) { // in whatever list is on top
        auto* heroes =
            PopupZManager::getLatestPopup()
                ? PopupZManager::getLatestPopup()->object().componentBelow<HeroTableViewController>()
                : LayerController::GetInstance().getCurrentLayer()->object().componentBelow<HeroTableViewController>();
        heroes->iconOf(userHeroId)->object().component<TouchArea>()->click();
        world.run(0.3);
    }
    void answer(const char* button) {
        world.runUntil([&] { return world.shows(button); }, 10);
        world.run(0.5);
        world.tap(button);
        world.run(1);
    }
};
} // namespace

TEST_F(Growth, LevelsShowAtOnceAndGoToTheServerTogether) {
    showHero(16);
    shot("level1");
    int before = User::current()->coin;
    world.tap("upgradeButton");
    EXPECT_EQ(LevelUps::GetInstance().shown(heroOf(16))->level, 2);
    EXPECT_EQ(heroOf(16)->level, 1); // nobody has confirmed it
    world.run(0.3);
    shot("level2");
    world.tap("upgradeButton");
    EXPECT_EQ(LevelUps::GetInstance().shown(heroOf(16))->level, 3);
    int shown = LevelUps::GetInstance().coins();
    EXPECT_LT(shown, before);
    world.run(4);
    EXPECT_EQ(heroOf(16)->level, 3);
    EXPECT_EQ(User::current()->coin, shown);
    EXPECT_FALSE(HeroChanges::GetInstance().pending());
    agree();
}

TEST_F(Growth, NobodyPaysForAPartOfALevel) {
    give([](Account& account) { account.coin = 25; });
    showHero(16);
    world.tap("upgradeButton");
    world.run(4);
    EXPECT_EQ(User::current()->coin, 25);
    EXPECT_EQ(heroOf(16)->level, 1);
    agree();
}

TEST_F(Growth, LevelsSurviveEveryMishap) {
    everyMishap([this] {
        showHero(16);
        world.tap("upgradeButton");
        world.run(0.5);
        world.tap("upgradeButton");
        world.press(Key::Back);
        world.run(6);
    });
}

TEST_F(Growth, WhoIsTickedIsSold) {
    open("HeroInventoryLayer");
    world.tap("heroSellTabCollider");
    world.run(1);
    int zuzu = heroOf(16)->userHeroId, coins = User::current()->coin;
    tapHero(heroOf(1)->userHeroId); // fights in a team
    EXPECT_EQ(world.text("selectedValueLabel"), "0/10");
    tapHero(zuzu);
    EXPECT_EQ(world.text("selectedValueLabel"), "1/10");
    shot("sell");
    world.tap("okButton");
    answer("rightButton");
    world.run(2);
    EXPECT_FALSE(heroOf(16));
    EXPECT_GT(User::current()->coin, coins);
    EXPECT_EQ(world.text("selectedValueLabel"), "0/10");
    agree();
    world.tap("cancelButton");
    world.run(1);
    EXPECT_FALSE(world.shows("HeroSellPanel"));
}

TEST_F(Growth, AHeroEvolvesWhenHeHasAllThatItTakes) {
    int zuzu = heroOf(16)->userHeroId;
    Dict wish{{"tabIdx", 0}, {"preSelectedUserHeroId", zuzu}};
    open("HeroInventoryLayer");
    LobbySceneController::GetInstance().open("HeroUpgradeLayer", wish);
    world.run(2);
    shot("paths"); // Zuzu has two
    world.press(Key::Back);
    world.run(1);
    EXPECT_FALSE(world.at("evolveButton").component<TouchArea>()->touchable());
    EXPECT_NE(world.text("buttons/reasonLabel"), "");
    shot("evolveNot");
    give([&](Account& account) {
        account.heroes.at(zuzu).level = 5;
        account.items[1004] = 3;
    });
    LobbySceneController::GetInstance().open("HeroInventoryLayer");
    world.run(2);
    LobbySceneController::GetInstance().open("HeroUpgradeLayer", wish);
    world.run(2);
    world.press(Key::Back);
    world.run(1);
    shot("evolve");
    world.tap("evolveButton");
    world.run(3);
    shot("combine");
    world.run(6);
    shot("newHero");
    EXPECT_FALSE(heroOf(16));
    EXPECT_EQ(UserHeroList::current()->find(zuzu)->heroId, 17);
    agree();
}

TEST_F(Growth, AHeroAwakensAndLearns) {
    int zuzu = heroOf(16)->userHeroId;
    give([&](Account& account) { account.items = {{3004, 5}, {4004, 9}}; });
    HeroUpgradeLayer::HeroUpgradeLayerInfo wish;
    wish.tabIdx = 1;
    wish.preSelectedUserHeroId = zuzu;
    open("HeroUpgradeLayer", wish);
    shot("skill");
    int level = heroOf(16)->activeSkillLevel;
    world.tap("confirmButton");
    world.run(5);
    EXPECT_EQ(heroOf(16)->activeSkillLevel, level + 1);
    agree();
    world.tap("tabs[2]");
    world.run(1);
    world.tap("swallowButton");
    world.run(6);
    shot("awaken");
    EXPECT_EQ(heroOf(16)->swallowCount, 1);
    EXPECT_FALSE(world.at("swallowButton").component<TouchArea>()->touchable()) << "the second step takes a hero";
    agree();
}

TEST_F(Growth, AMergedHeroIsTheOneThatWasPromised) {
    give([&](Account& account) {
        account.tutor_step |= Tuto_Step::Finished_HERO_MERGE;
        account.items = {{3002, 2}, {3004, 2}};
        auto& marlo = account.heroes[900];
        marlo.hero_id = 6;
        marlo.level = 5;
        marlo.slots = 2;
        marlo.talents[1] = {3, 4};
        for (auto& [id, hero] : account.heroes)
            if (hero.hero_id == 16) hero.level = 5;
    });
    HeroMergeLayer::HeroMergeLayerInfo wish;
    wish.preSelectedHeroId = 4;
    open("HeroMergeLayer", wish);
    shot("mergeFirst");
    auto nodes = world.at("mergeNodeContainer").componentsBelow<UI_HeroMergeNode>();
    ASSERT_EQ(nodes.size(), 2u);
    nodes[0]->object().component<TouchArea>()->click(); // the player has two Marlos, one in a team
    world.run(1);
    tapHero(900);
    world.run(1);
    shot("merge");
    int promised = world.at("centerHeroMergeNode").component<UI_HeroMergeNode>()->userHero()->level;
    EXPECT_GT(promised, 1);
    world.tap("mergeButton");
    answer("rightButton");
    world.run(3);
    shot("fusion");
    auto luna = heroOf(4);
    ASSERT_TRUE(luna);
    EXPECT_EQ(luna->level, promised);
    EXPECT_EQ(luna->talentDict.begin()->second.talent_id, 3);
    agree();
}
