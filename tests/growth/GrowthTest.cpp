/*
 * Tests how heroes grow, leave or become others: levels, evolution, skills, awakening, merging and
 * selling. The fixture's helpers open a page and tap through it as a player would, and the tests
 * compare what the page shows, what the client holds and what the server gives. Levels are a
 * special case: LevelUps shows them at once, while the roster follows only when the server has
 * confirmed. Account changes made by a test go through give() or change(), and many tests end with
 * agree(). Several flows are also handed to everyMishap() as a function, so they have to be
 * repeatable from their first step.
 */
#include "game/battle/view/BattleScene.h"
#include "game/features/growth/EvolutionPaths.h"
#include "game/features/growth/HeroEvolutionController.h"
#include "game/features/growth/HeroMergeLayer.h"
#include "game/features/growth/HeroSellControllerV2_2.h"
#include "game/features/growth/HeroSwallowControllerV2.h"
#include "game/features/growth/HeroUpgradeLayer.h"
#include "game/features/growth/LevelUps.h"
#include "game/features/roster/HeroInventoryLayer.h"
#include "game/heroes/HeroSelectorPopupController.h"
#include "game/hub/LobbySceneController.h"
#include "game/launch/Launch.h"
#include "game/model/Tuto_Data.h"
#include "game/model/User.h"
#include "game/purchases/SpecialOfferZManager.h"
#include "server/RichPlayer.h"
#include "tests/PlayerTest.h"

namespace {
// The player has Pip, Marlo, Fern and the professor in his first team, and Zuzu (hero 16) besides.
struct Growth : PlayerTest {
    // Finds the first hero of this kind in the present roster, or null, which the tests use to see
    // that he has left. It searches anew each time, so the answer reflects the latest confirmed
    // state. If there are two of a kind, use the userHeroId instead.
    static UserHeroPtr heroOf(int hero_id) {
        auto roster = UserHeroList::current();
        auto hero = std::ranges::find(*roster, hero_id, [](auto& hero) { return hero->heroId; });
        return hero == roster->end() ? nullptr : *hero;
    }
    void showHero(int hero_id) {
        open("HeroInventoryLayer");
        LayerController::GetInstance().GetLayer<HeroInventoryLayer>()->showHeroOptions(heroOf(hero_id));
        world.run(1);
    }
    void tapHero(int userHeroId) { // in whatever list is on top
        // A popup covers the layer, so its list is taken if there is one; only without a popup is
        // the current layer searched. The hero has to be in that list.
        auto* heroes =
            PopupZManager::getLatestPopup()
                ? PopupZManager::getLatestPopup()->object().componentBelow<HeroTableViewController>()
                : LayerController::GetInstance().getCurrentLayer()->object().componentBelow<HeroTableViewController>();
        heroes->iconOf(userHeroId)->object().component<TouchArea>()->click();
        world.run(0.3);
    }
    void answer(const char* button) {
        // The question may appear only after an animation or a reply, so this waits up to ten
        // seconds for the button, and half a second more before it taps.
        world.runUntil([&] { return world.shows(button); }, 10);
        world.run(0.5);
        world.tap(button);
        world.run(1);
    }
    // Tab 0 is used here for evolving, 1 for the skill and 2 for awakening. The hero must be in
    // the roster, as his id is read without a test.
    void openGrowth(int tab, int hero_id) {
        HeroUpgradeLayer::HeroUpgradeLayerInfo wish;
        wish.tabIdx = tab;
        wish.preSelectedUserHeroId = heroOf(hero_id)->userHeroId;
        open("HeroUpgradeLayer", wish);
    }
    void sellZuzu() {
        open("HeroInventoryLayer");
        world.tap("heroSellTabCollider");
        world.run(1);
        tapHero(heroOf(16)->userHeroId);
        shot("sell");
        world.tap("okButton");
        world.run(1);
        // The question has to name who leaves before the player agrees; after the answer it would
        // be too late.
        EXPECT_NE(world.text("GeneralPopup/textDesc").find("Leaving for good: Zuzu"), std::string::npos);
        shot("sellQuestion");
        answer("rightButton");
        world.run(2);
    }
    // Needs an account that prepareMerge() has set up. It leaves the level that the page showed in
    // promised, for the caller to compare with the new hero.
    void merge() { // Luna, of Zuzu and the Marlo who is in no team
        HeroMergeLayer::HeroMergeLayerInfo wish;
        wish.preSelectedHeroId = 4;
        open("HeroMergeLayer", wish);
        shot("mergeFirst");
        auto nodes = world.at("mergeNodeContainer").componentsBelow<UI_HeroMergeNode>();
        ASSERT_EQ(nodes.size(), 2u);
        // There are two Marlos, so the first place is filled by hand with number 900, the one
        // outside the team.
        nodes[0]->object().component<TouchArea>()->click();
        world.run(1);
        tapHero(900);
        world.run(1);
        shot("merge");
        // Read before the button is tapped, since it is the forecast and not the result that is
        // wanted.
        promised = world.at("centerHeroMergeNode").component<UI_HeroMergeNode>()->userHero()->level;
        world.tap("mergeButton");
        answer("rightButton");
        world.run(3);
        shot("fusion");
    }
    // Gives both materials level 5 and the same talent, 3, at levels 4 and 9, so a test can see
    // which of the two survives. Marlo 900 is created here. The items are replaced as a whole, so
    // whatever else a test needs must be added afterwards.
    static void prepareMerge(Account& account) {
        account.tutor_step |= Tuto_Step::Finished_HERO_MERGE;
        account.items = {{3002, 2}, {3004, 2}};
        auto& marlo = account.heroes[900];
        marlo.hero_id = 6;
        marlo.level = 5;
        marlo.slots = 2;
        marlo.talents[1] = {3, 4};
        // Zuzu is found by kind, since the id under which he is kept isn't fixed here.
        for (auto& [id, hero] : account.heroes)
            if (hero.hero_id == 16) hero.level = 5, hero.slots = 1, hero.talents[1] = {3, 9};
    }
    int promised = 0; // the merged hero's level
};
} // namespace

TEST_F(Growth, LevelsShowAtOnceAndGoToTheServerTogether) {
    showHero(16);
    shot("level1");
    int before = User::current()->coin;
    world.tap("upgradeButton");
    // Two views of one hero: the page shows level 2 straight away, while the roster keeps level 1
    // until the server's reply.
    EXPECT_EQ(LevelUps::GetInstance().shown(heroOf(16))->level, 2);
    EXPECT_EQ(heroOf(16)->level, 1); // nobody has confirmed it
    world.run(0.3);
    shot("level2");
    world.tap("upgradeButton");
    EXPECT_EQ(LevelUps::GetInstance().shown(heroOf(16))->level, 3);
    // The coins left after both purchases, as LevelUps counts them. Once everything is sent, the
    // account must hold exactly this sum.
    int shown = LevelUps::GetInstance().coins();
    EXPECT_LT(shown, before);
    // Long enough for both levels to be sent and confirmed. From here on the roster itself has
    // level 3, and nothing may be pending.
    world.run(4);
    EXPECT_EQ(heroOf(16)->level, 3);
    EXPECT_EQ(User::current()->coin, shown);
    EXPECT_FALSE(HeroChanges::GetInstance().pending());
    agree();
}

TEST_F(Growth, WhatWasPaidForStaysShownWhateverChangesMeanwhile) {
    showHero(16);
    std::string skill = world.text("activeSkillDescriptionLabel");
    world.tap("upgradeButton");
    std::string coins = world.text("ownedCoinLabel");
    EXPECT_NE(world.text("activeSkillDescriptionLabel"), skill) << "he strikes harder at once";
    skill = world.text("activeSkillDescriptionLabel");
    // This copy still holds the coins from before the purchase, as a reply about something else
    // would. Putting it in place must not bring the old sum back onto the page.
    User refilled = *User::current();
    ++refilled.energy;
    InfoController::GetInstance().setInstanceInfo(std::move(refilled));
    // The same for the hero: his entry changes in a trifle while his new level is still
    // unconfirmed, and the page has to go on showing the new strength.
    HeroRoster::change(std::array{heroOf(16)->userHeroId}, [](UserHero& hero) { hero.isNew = false; });
    world.run(0.1);
    EXPECT_EQ(world.text("ownedCoinLabel"), coins);
    EXPECT_EQ(world.text("activeSkillDescriptionLabel"), skill);
    // The counterpart: a real change of the coins does have to show, so the label can't simply
    // stand still.
    give([](Account& account) { account.coin += 1000; }); // a gift
    world.run(0.1);
    EXPECT_NE(world.text("ownedCoinLabel"), coins);
}

TEST_F(Growth, AHeldButtonIsOneLevel) {
    showHero(16);
    // Three seconds of holding would be enough for many taps; it must still buy just one level.
    world.hold("upgradeButton", 3);
    EXPECT_EQ(LevelUps::GetInstance().shown(heroOf(16))->level, 2);
}

TEST_F(Growth, NobodyPaysForAPartOfALevel) {
    // 25 coins are too few for the next level. The amount isn't zero, so the test would notice if
    // they were taken for a part of it.
    give([](Account& account) { account.coin = 25; });
    showHero(16);
    auto lacked = [] { return SpecialOfferZManager::GetInstance().stats("heroUpgradeFailCount"); };
    // Opening the page has counted once already, which is why the next checks compare with 1 and
    // not with 0.
    EXPECT_EQ(lacked(), 1);
    // A change that has nothing to do with coins makes the page draw itself again; that must not
    // count as another failed attempt.
    give([](Account& account) { ++account.energy; });
    world.run(0.1);
    EXPECT_EQ(lacked(), 1) << "he has asked for nothing";
    world.tap("upgradeButton");
    world.run(4);
    world.tap("GeneralPopup/okPanel/okButton"); // he is told what he lacks
    world.run(1);
    EXPECT_EQ(lacked(), 2);
    EXPECT_EQ(User::current()->coin, 25);
    EXPECT_EQ(heroOf(16)->level, 1);
    agree();
    // Having nothing at all must lead to a popup as well, not only having too little.
    give([](Account& account) { account.coin = 0; });
    world.tap("upgradeButton");
    world.run(1);
    EXPECT_TRUE(world.shows("GeneralPopup"));
}

TEST_F(Growth, LevelsSurviveEveryMishap) {
    everyMishap([this] {
        showHero(16);
        world.tap("upgradeButton");
        world.run(0.5);
        // The second level is bought right before the page is left, with no time between. It must
        // be neither lost nor paid twice when the flow is disturbed.
        world.tap("upgradeButton");
        world.press(Key::Back);
        world.run(6);
    });
}

TEST_F(Growth, WhoHasJustBeenTrainedFightsWithWhatHeHasLearned) {
    auto pip = heroOf(1);
    // Bought without letting the world run, so the level is still unconfirmed when the mission is
    // started. The fight must nevertheless use level 2.
    ASSERT_TRUE(LevelUps::GetInstance().buy(pip));
    auto opening = world.start(BattleScene::GetInstance().startMission({.map_id = 1}));
    ASSERT_TRUE(world.runUntil([&] { return !opening.running(); }, 20));
    auto run = BattleScene::GetInstance().run;
    ASSERT_TRUE(run);
    auto fighter = std::ranges::find(run->inGameHeroList, pip->userHeroId, [](auto& hero) { return hero->userHeroId; });
    ASSERT_NE(fighter, run->inGameHeroList.end());
    EXPECT_EQ((*fighter)->level, 2);
}

TEST_F(Growth, WhoIsTickedIsSold) {
    open("HeroInventoryLayer");
    world.tap("heroSellTabCollider");
    world.run(1);
    int coins = User::current()->coin;
    tapHero(heroOf(1)->userHeroId); // fights in a team
    // A tap on somebody who fights in a team selects nobody, so the counter stays at zero.
    EXPECT_EQ(world.text("selectedValueLabel"), "0/10");
    world.tap("cancelButton");
    world.run(1);
    EXPECT_FALSE(world.shows("heroSellController"));
    sellZuzu();
    EXPECT_FALSE(heroOf(16));
    EXPECT_GT(User::current()->coin, coins);
    // The sold hero must also leave the selection, or the next sale would start with somebody who
    // is gone.
    EXPECT_EQ(world.text("selectedValueLabel"), "0/10");
    agree();
}

TEST_F(Growth, NobodyIsSoldWhoIsntTickedAnyMore) {
    open("HeroInventoryLayer");
    auto& hub = LobbySceneController::GetInstance();
    // The first round ticks Zuzu and goes to another page and back, which has to end the selling
    // and forget the tick. The second ticks him again and breaks off, so that he is still ticked
    // for the part below.
    for (bool elsewhere : {true, false}) {
        world.tap("heroSellTabCollider");
        world.run(1);
        tapHero(heroOf(16)->userHeroId);
        EXPECT_EQ(world.text("selectedValueLabel"), "1/10");
        if (!elsewhere) break;
        hub.push("TeamEditLayer");
        world.run(2);
        hub.open("HeroInventoryLayer");
        world.run(2);
        EXPECT_FALSE(world.shows("heroSellController"));
        EXPECT_FALSE(world.at("heroSellTabCollider").component<Toggle>()->value());
    }
    // The id is kept because heroOf(16) gives null once he is gone. He is taken from the account
    // and from the roster, so that both sides agree.
    int zuzu = heroOf(16)->userHeroId; // he leaves while he is ticked
    change([&](Account& account) { account.heroes.erase(zuzu); });
    HeroRoster::remove(std::array{zuzu});
    // Called directly, as if the player confirmed at the very moment when the hero left. With
    // nobody valid selected, no question may appear.
    world.at("heroSellController").component<HeroSellControllerV2_2>()->onSellConfirm();
    world.run(1);
    EXPECT_FALSE(PopupZManager::getLatestPopup());
}

// Under each star sign: some heroes are stronger under theirs.
TEST_F(Growth, WhatIsPromisedIsWhatTheServerGives) {
    give(makeRich);
    auto tables = LocalSettingData::current();
    for (int sign = 1; sign <= 12; ++sign) {
        SCOPED_TRACE(fmt::format("sign {}", sign));
        // The coins are filled up for each sign, so that the purchases of earlier rounds can't
        // make later ones fail.
        give([&](Account& account) { account.zodiac = sign, account.coin = 900'000'000; });
        open("HeroUpgradeLayer");
        auto& page = *world.at("heroEvolutionController").component<HeroEvolutionController>();
        struct Promise {
            int hero_id, level;
            double hp, attack;
        };
        std::map<int, Promise> levels, evolutions; // by userHeroId
        std::map<int, Account::Hero> before;
        // Taken before anything is bought. The end of each round puts these heroes back, so each
        // sign starts from the same roster.
        change([&](Account& account) { before = account.heroes; });
        for (auto& hero : *UserHeroList::current()) {
            if (LevelUps::GetInstance().buy(hero)) {
                // The promise for a level is what LevelUps shows before the server knows of it.
                auto shown = LevelUps::GetInstance().shown(hero);
                levels[hero->userHeroId] = {hero->heroId, shown->level, shown->realHp(), shown->realAtk()};
            }
            // Heroes who can't evolve have no forecast on this page and are left out.
            if (evolutionsOf(hero->heroId).empty()) continue;
            page.choose(hero->userHeroId);
            if (auto to = page.toHeroContainer->userHero())
                evolutions[hero->userHeroId] = {to->heroId, 1, to->realHp(), to->realAtk()};
        }
        gameRestarts()(); // the levels are forgotten: here the server gives them to all at once
        for (auto* promises : {&levels, &evolutions}) {
            // Keeps the test from passing with nothing compared: each kind needs at least six
            // promises.
            EXPECT_GT(promises->size(), 5u);
            give([&](Account& account) {
                // Writes only the kind and the level to the account. Health and attack are left to
                // be worked out from these, and must then match the forecast exactly, without any
                // tolerance.
                for (auto& [id, promise] : *promises) {
                    account.heroes[id].hero_id = promise.hero_id;
                    account.heroes[id].level = promise.level;
                }
            });
            for (auto& [id, promise] : *promises) {
                auto hero = UserHeroList::current()->find(id);
                EXPECT_EQ(hero->realHp(), promise.hp) << "hero " << promise.hero_id;
                EXPECT_EQ(hero->realAtk(), promise.attack) << "hero " << promise.hero_id;
            }
        }
        give([&](Account& account) { account.heroes = before; });
    }
}

TEST_F(Growth, AHeroEvolvesWhenHeHasAllThatItTakes) {
    int zuzu = heroOf(16)->userHeroId;
    Dict wish{{"tabIdx", 0}, {"preSelectedUserHeroId", zuzu}};
    open("HeroInventoryLayer");
    LobbySceneController::GetInstance().open("HeroUpgradeLayer", wish);
    world.run(2);
    shot("paths"); // Zuzu has two
    // Closes the question about the two paths without an answer; the page stays and explains why
    // he can't evolve yet.
    world.press(Key::Back);
    world.run(1);
    EXPECT_FALSE(world.at("evolveButton").component<TouchArea>()->touchable());
    EXPECT_NE(world.text("buttons/reasonLabel"), "");
    shot("evolveNot");
    give([&](Account& account) {
        // The level is now enough but the purse is empty, so the reason changes to what is
        // missing, with items named before coins.
        account.heroes.at(zuzu).level = 5;
        account.coin = 0;
    });
    world.run(1);
    EXPECT_EQ(world.text("buttons/reasonLabel"), "Missing: Thunder stone, Coins");
    shot("evolveMissing");
    // Given while the page is open: the button has to wake up by itself.
    give([&](Account& account) {
        account.coin = 10000;
        account.items[1004] = 3;
    });
    world.run(1);
    EXPECT_TRUE(world.at("evolveButton").component<TouchArea>()->touchable()) << "he may get it without leaving";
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
    // Evolving changes the kind and not the identity: the same userHeroId now belongs to hero 17,
    // so teams and other references by id can stay.
    EXPECT_EQ(UserHeroList::current()->find(zuzu)->heroId, 17);
    agree();
}

TEST_F(Growth, WhoHasTwoWaysToEvolveIsAsked) {
    openGrowth(0, 16);
    ASSERT_TRUE(world.shows("EvolutionOptionsPopup"));
    auto ways = world.at("EvolutionOptionsPopup").componentsBelow<UI_HeroEvolveNode>();
    ASSERT_EQ(ways.size(), 2u);
    // The second way leads to hero 2; the first would lead elsewhere, so the check below shows
    // that the choice was followed.
    ways[1]->object().component<TouchArea>()->click();
    world.run(1);
    auto becomes = [&] { return world.at("toHeroContainer").component<UI_HeroEvolveContainer>()->userHero()->heroId; };
    EXPECT_EQ(becomes(), 2);
    world.tap("fromHeroContainer"); // and again, whenever he is chosen
    world.run(1);
    tapHero(heroOf(16)->userHeroId);
    world.run(1);
    ASSERT_TRUE(world.shows("EvolutionOptionsPopup"));
    // Leaving the question unanswered keeps the way that was chosen before.
    world.press(Key::Back);
    world.run(1);
    EXPECT_EQ(becomes(), 2);
}

TEST_F(Growth, TheWaysToEvolveStartAtTheHero) {
    open("TeamEditLayer");
    auto look = [&] {
        ShowHeroDetail(heroOf(16));
        world.run(1);
    };
    look();
    // The tap reports false when the link can't be used, which is the expected outcome as long as
    // items are missing.
    EXPECT_FALSE(world.tap("HeroEvolveLink")); // something is missing
    world.tap("HeroDetailPopup/tabs[3]");
    world.run(0.5);
    shot("evolution");
    world.tap("materialLink");
    world.run(1);
    EXPECT_TRUE(world.shows("GeneralPopup") && !world.shows("HeroDetailPopup")); // those missions aren't open yet
    world.press(Key::Back);
    world.run(1);
    give([](Account& account) {
        // Plenty of each item that the way may take. The popup is then opened anew, and the link
        // must work.
        for (int item : {1001, 1002, 1003, 1004, 3001, 3002, 3003, 3004}) account.items[item] = 99;
    });
    look();
    EXPECT_TRUE(world.tap("HeroEvolveLink"));
    world.run(2);
    EXPECT_TRUE(LobbySceneController::GetInstance().isOpen("HeroUpgradeLayer"));
}

TEST_F(Growth, AHeroAwakensAndLearns) {
    // Replaces all items: one kind is for the awakening and the other for the skill.
    give([&](Account& account) { account.items = {{3004, 5}, {4004, 9}}; });
    auto learn = [this] {
        openGrowth(1, 16);
        shot("skill");
        world.tap("confirmButton");
        world.run(3);
    };
    int level = heroOf(16)->activeSkillLevel;
    learn();
    EXPECT_EQ(heroOf(16)->activeSkillLevel, level + 1);
    agree();
    everyMishap(learn);

    auto awaken = [this] {
        openGrowth(2, 16);
        world.tap("swallowButton");
        world.run(7);
    };
    awaken();
    shot("awaken");
    EXPECT_EQ(heroOf(16)->swallowCount, 1);
    EXPECT_FALSE(world.at("swallowButton").component<TouchArea>()->touchable()) << "the second step takes a hero";
    agree();
    // Makes hero 900 a second Zuzu. His talent at level 99 tells him from the one who awakens, so
    // the farewell below can prove which of the twins is about to leave.
    change([](Account& account) { // the next step takes a hero, too
        account.heroes[900].hero_id = 16;
        account.heroes[900].slots = 1;
        account.heroes[900].talents[1] = {1, 99};
        account.items[3004] = 9;
    });
    everyMishap([this] {
        openGrowth(2, 16);
        // No farewell as long as nobody has been chosen for the meal.
        EXPECT_FALSE(world.shows("farewell"));
        world.at("needs").componentBelow<UI_HeroSwallowIconNode>()->object().component<TouchArea>()->click();
        world.run(1);
        // Tapped by userHeroId, since by kind both would fit.
        tapHero(900);
        world.run(1);
        EXPECT_EQ(world.text("farewellLabel"), "Leaving for good: Zuzu (Lv 1, talents 99)") << "not his twin";
        shot("awakenWithHero");
        world.tap("swallowButton");
        world.run(7);
    });
}

TEST_F(Growth, WhoIsFedHisLikeFindsTheNextMealChosen) {
    constexpr int bun = 31;
    give([](Account& account) {
        account.items[3001] = 99;
        // Four alike: one is fed, 901 has grown, 903 is locked and must never be eaten.
        for (int id = 900; id < 904; ++id) account.heroes[id].hero_id = bun;
        account.heroes[901].level = 5;
        account.heroes[903].locked = true;
    });
    int fed = heroOf(bun)->userHeroId, meals = 0;
    openGrowth(2, bun);
    // Goes on as long as the page offers another meal without any choice by the player, which
    // shows that the next one is chosen for him. The limit of nine keeps a button that stays on
    // from looping forever.
    for (; world.at("swallowButton").component<TouchArea>()->touchable() && meals < 9; ++meals) {
        world.tap("swallowButton");
        world.run(7);
        if (meals < 3) EXPECT_TRUE(UserHeroList::current()->find(901)) << "who has grown is eaten last";
    }
    EXPECT_EQ(UserHeroList::current()->find(fed)->swallowCount, meals);
    // Five heroes of the start and four more make nine; two are eaten, so seven remain.
    EXPECT_EQ(UserHeroList::current()->size(), 5u + 2) << "he and the locked one are left";
    EXPECT_EQ(world.text("buttons/reasonLabel"), "All are in teams or locked");
    agree();
}

TEST_F(Growth, WhoTrainsASkillIsAskedForIt) {
    open("HeroUpgradeLayer");
    world.tap("tabs[1]");
    world.run(1);
    shot("skillOfNobody");
    // Without a chosen hero the plate is what opens the list.
    world.tap("heroPlate");
    world.run(1);
    tapHero(heroOf(16)->userHeroId);
    world.run(1);
    EXPECT_NE(world.text("activeSkillLabel"), "");
}

TEST_F(Growth, AMergedHeroIsTheOneThatWasPromised) {
    give(prepareMerge);
    open("HeroMergeLayer"); // asks first whom the player would like
    shot("mergeTo");
    EXPECT_TRUE(world.shows("HeroMergeToSelectorPopup"));
    world.press(Key::Back);
    world.run(1);
    merge();
    // The materials were at level 5, so the new hero must not be promised as a beginner; otherwise
    // the comparison below would prove little.
    EXPECT_GT(promised, 1);
    auto luna = heroOf(4);
    ASSERT_TRUE(luna);
    EXPECT_EQ(luna->level, promised);
    EXPECT_EQ(luna->talentDict.begin()->second.talent_id, 3);
    EXPECT_EQ(luna->talentDict.begin()->second.talent_lv, 9) << "both had it, and one had raised it further";
    agree();
}

TEST_F(Growth, WhoMergesAndThenEvolvesMeetsBothNewHeroes) {
    give(prepareMerge);
    // A second step, because prepareMerge() replaces the items and would remove the one added
    // here. Pip gets the level and the stones that he needs to evolve later.
    give([](Account& account) {
        account.items[1001] = 3;
        for (auto& [id, hero] : account.heroes)
            if (hero.hero_id == 1) hero.level = 5;
    });
    auto& layers = LayerController::GetInstance();
    // Waits for the new hero's first appearance, closes it, and expects his options underneath.
    // The names are compared on both, so the second hero can't be covered by leftovers of the
    // first.
    auto meets = [&](int hero_id) {
        ASSERT_TRUE(world.runUntil([&] { return world.shows("HeroFirstTimeAppearPopup/heroNameLabel"); }, 20));
        EXPECT_EQ(world.text("HeroFirstTimeAppearPopup/heroNameLabel"), localised(heroOf(hero_id)->heroData->name));
        world.run(3);
        world.press(Key::Back);
        world.runUntil([&] { return world.shows("HeroOptionPopup"); }, 10);
        world.run(1);
        EXPECT_EQ(world.text("HeroOptionPopup/heroNameLabel"), localised(heroOf(hero_id)->heroData->name));
        // The animation must have left the stack of layers; otherwise the evolution that follows
        // would meet it again.
        for (auto& layer : layers.layers) EXPECT_NE(layer->object().name, "HeroCombineLayer") << "it has played";
    };
    merge();
    meets(4);
    world.press(Key::Back);
    world.run(1);
    layers.GetLayer<HeroInventoryLayer>()->showHeroOptions(heroOf(1));
    world.run(1);
    world.tap("HeroOptionPopup/evolveButton");
    world.run(3);
    world.tap("HeroUpgradeLayer/evolveButton");
    meets(2);
}

TEST_F(Growth, OfEqualTalentsTheOneRaisedFurtherGoesOn) {
    using Talent = std::pair<int, int>; // its id and level
    constexpr int plain = 3, alsoPlain = 4, better = 8;
    struct Case {
        // The talents of both materials and the one that must survive. Of the same talent the
        // higher level stays, and of two plain ones too; at equal levels Marlo's stays, who comes
        // first. A better talent wins even at level 1 against level 40.
        Talent marlos, zuzus, kept; // there is a place for one
    };
    std::map<int, Account::Hero> heroes;
    change([&](Account& account) { heroes = account.heroes; });
    int zuzu = heroOf(16)->userHeroId;
    for (auto& [marlos, zuzus, kept] :
         {Case{{plain, 4}, {plain, 9}, {plain, 9}}, Case{{plain, 9}, {plain, 4}, {plain, 9}},
          Case{{plain, 4}, {alsoPlain, 9}, {alsoPlain, 9}}, Case{{alsoPlain, 4}, {plain, 4}, {alsoPlain, 4}},
          Case{{plain, 40}, {better, 1}, {better, 1}}}) {
        SCOPED_TRACE(fmt::format("{} Lv {} and {} Lv {}", marlos.first, marlos.second, zuzus.first, zuzus.second));
        // Starts from the saved heroes each time, because the merge of the case before has used up
        // both materials. prepareMerge() then sets its own talents, so those of the case must be
        // written after it.
        change([&](Account& account) {
            account.heroes = heroes;
            prepareMerge(account);
            for (auto& [id, talent] : {std::pair(900, marlos), std::pair(zuzu, zuzus)}) {
                account.heroes[id].slots = 1;
                account.heroes[id].talents = {{1, {talent.first, talent.second}}};
            }
        });
        // The client loads the account anew, so that 900 and Zuzu are in its roster with these
        // talents when they are read below.
        restart();
        std::array materials{MergeMaterial::of(*UserHeroList::current()->find(900)),
                             MergeMaterial::of(*UserHeroList::current()->find(zuzu))};
        // The forecast is made from the client's data alone. It is checked against the expected
        // talent first and against the server's hero after the merge, so both sides must follow
        // one rule.
        auto promise = MergedHero::of(*LocalSettingData::current()->heroDataList.find(4), materials);
        EXPECT_EQ(promise.talents, std::vector{kept});
        merge();
        ASSERT_TRUE(heroOf(4));
        EXPECT_EQ(MergeMaterial::of(*heroOf(4)).talents, promise.talents);
    }
}

// Selling and merging both give up heroes for good, so both flows are repeated under each mishap,
// from opening the page to the confirmed end.
TEST_F(Growth, NoMishapMergesOrSellsAHeroForNothing) {
    everyMishap([this] { sellZuzu(); });
    change(prepareMerge);
    everyMishap([this] { merge(); });
}
