/*
 * Changes heroes and teams as the screens do and compares the client's roster with the account on
 * the server. An edit counts on the client at once, but HeroChanges sends it later: after a delay,
 * or when the player goes on to something that needs it. So a test looks at the client first, lets
 * time run or leaves the page, and then looks at the account. Refusals have to be queued on the
 * server before the step that is to meet them, and afterwards both sides must hold the same again.
 */
#include "game/features/roster/HeroInventoryLayer.h"
#include "game/features/roster/TeamEditLayer.h"
#include "game/heroes/HeroChanges.h"
#include "game/heroes/HeroDetail.h"
#include "game/heroes/HeroSelectorPopupController.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/Tuto_Data.h"
#include "game/ui/PopupZManager.h"
#include "tests/PlayerTest.h"

// The player has Pip, Marlo, Fern and the professor in his first team, and Zuzu (hero 16) besides.
struct Roster : PlayerTest {
    // Looks for the kind of hero, not for the player's own id of him, and gives null when he has
    // none, which is how tests see that somebody has left. With two of a kind it gives the first.
    static UserHeroPtr heroOf(int hero_id) {
        auto roster = UserHeroList::current();
        auto hero = std::ranges::find(*roster, hero_id, [](auto& hero) { return hero->heroId; });
        return hero == roster->end() ? nullptr : *hero;
    }
    // The account's heroes and teams go by this id, not by 16. It is read while the fixture is
    // built, so the player must have the hero from the start.
    int zuzu = heroOf(16)->userHeroId;

    // A copy of what the server holds at this moment. It doesn't follow later changes, so it is
    // asked for anew before a check.
    Account account() {
        Account known;
        change([&](Account& account) { known = account; });
        return known;
    }
    void showZuzu() {
        open("HeroInventoryLayer");
        LayerController::GetInstance().GetLayer<HeroInventoryLayer>()->showHeroOptions(heroOf(16));
        world.run(1);
    }
    // Two refusals, so that a second attempt at the same request fails as well. One leaving of the
    // team page uses up both: in the test of the edited team the next leaving succeeds.
    void refuseNext() {
        for (int attempt = 0; attempt < 2; ++attempt) server->next({.errorCode = "100002"});
    }
    void answer(const char* button) { // of the popup that comes
        world.runUntil([&] { return world.shows(button); }, 10);
        // A popup takes no taps while it is still coming in.
        world.run(0.5);
        world.tap(button);
        world.run(1);
    }
};

TEST_F(Roster, ALockIsSentOnceAndARefusedOneGoesBack) {
    showZuzu();
    world.tap("heroLockToggle");
    EXPECT_TRUE(heroOf(16)->locked); // at once
    EXPECT_FALSE(account().heroes.at(zuzu).locked);
    // The second tap comes before the first was sent, so the two cancel each other and nothing is
    // left to send.
    world.tap("heroLockToggle");
    world.run(3);
    EXPECT_FALSE(HeroChanges::GetInstance().pending());

    world.tap("heroLockToggle");
    // Longer than the two seconds for which a lock waits, so it has reached the server by now.
    world.run(3);
    EXPECT_TRUE(account().heroes.at(zuzu).locked);
    EXPECT_FALSE(world.at("retireButton").component<TouchArea>()->touchable());

    refuseNext();
    world.tap("heroLockToggle");
    world.press(Key::Back); // doesn't wait for the two seconds
    answer("okButton");
    EXPECT_FALSE(PopupZManager::getLatestPopup());
    EXPECT_TRUE(heroOf(16)->locked);
}

TEST_F(Roster, WhatWasChangedOutlivesAClosedWindow) {
    // A copy, so the client's own team stays as it is until editTeam gets the new one.
    auto team = *UserHeroTeam::list().front();
    int leader = team.teamHeroDict[UserHeroTeam::JobRoll::Leader]->heroId;
    auto lead = [&](int hero_id) {
        team.teamHeroDict[UserHeroTeam::JobRoll::Leader] = heroOf(hero_id);
        HeroChanges::GetInstance().editTeam(0, team);
    };
    auto settled = [] { return !HeroChanges::GetInstance().pending(); };
    open("TeamEditLayer");
    HeroChanges::GetInstance().lock(zuzu, true);
    lead(16);
    world.pauseChanged(true);
    // Frames without length: the pause can send the edits, but the usual delay can't run out
    // meanwhile.
    for (int frame = 0; frame < 3; ++frame) world.step(0);
    lead(leader); // back again, before the answer
    world.pauseChanged(false);
    EXPECT_TRUE(world.runUntil(settled));
    EXPECT_TRUE(account().heroes.at(zuzu).locked);
    // The later wish wins, although the team with hero 16 was on its way first.
    EXPECT_EQ(account().teams.front().leader, heroOf(leader)->userHeroId);
    lead(16);
    // Quitting mustn't lose an edit that is still waiting for its delay.
    world.quitting();
    EXPECT_TRUE(world.runUntil(settled));
    EXPECT_EQ(account().teams.front().leader, zuzu);
}

TEST_F(Roster, AFreshLockDoesntStandInTheWay) {
    showZuzu();
    world.tap("heroLockToggle");
    // The tap comes while the lock is still unsent. Both must happen: the page opens and the
    // server learns of the lock.
    world.tap("skillUpgradeButton");
    world.run(3);
    EXPECT_TRUE(LobbySceneController::GetInstance().isOpen("HeroUpgradeLayer"));
    EXPECT_TRUE(account().heroes.at(zuzu).locked);
}

TEST_F(Roster, WhoStaysLockedIsntAskedToLeave) {
    // Client and server are locked separately, as a change to the account alone wouldn't show in
    // the roster that is already loaded.
    HeroRoster::change(std::array{zuzu}, [](UserHero& hero) { hero.locked = true; });
    change([&](Account& account) { account.heroes.at(zuzu).locked = true; });
    showZuzu();
    refuseNext();
    world.tap("heroLockToggle");
    // Retiring needs the unlocking to reach the server first. As that is refused, he stays locked
    // and the question whether he shall leave mustn't come.
    world.tap("retireButton");
    answer("okButton");
    EXPECT_TRUE(heroOf(16)->locked);
    EXPECT_FALSE(world.shows("GeneralPopup"));
}

TEST_F(Roster, WhoRetiresLeavesHisChipsInTheBag) {
    showZuzu();
    world.tap("retireButton");
    answer("rightButton");
    world.run(4);
    EXPECT_FALSE(heroOf(16));
    EXPECT_FALSE(account().heroes.contains(zuzu));
    // He had five heroes, the four of the team and Zuzu.
    EXPECT_EQ(world.text("amountValueLabel"), "4/50");
    open("ItemInventoryLayer");
    EXPECT_EQ(world.text("UI_ChipIconNode/infoLabel"), "2");
}

TEST_F(Roster, WhoLooksElsewhereDuringAFarewellFindsEverybodyElse) {
    auto& hub = LobbySceneController::GetInstance();
    for (double moment : {0.5, 1.3}) { // he still stands there; he fades
        showZuzu();
        world.tap("retireButton");
        answer("rightButton");
        world.runUntil([&] { return !PopupZManager::getLatestPopup(); }, 5);
        world.run(moment);
        hub.push("NotificationLayer");
        world.run(2);
        // The new hero comes under the same id as the one who left, so his icon mustn't keep the
        // fading of the farewell.
        give([this](Account& account) { account.heroes[zuzu].hero_id = 16; }); // somebody gives him one
        hub.back();
        world.run(2);
        auto icons = world.at("HeroInventoryLayer").componentsBelow<UI_HeroIconNode>();
        // Icons that are switched off stay below the list and would spoil the count.
        std::erase_if(icons, [](auto* icon) { return !icon->active(); });
        EXPECT_EQ(icons.size(), UserHeroList::current()->size()) << "after " << moment;
        for (auto* icon : icons) EXPECT_EQ(icon->iconSprite->shownAlpha(), 1) << icon->userHero()->heroId;
    }
}

TEST_F(Roster, ChipsCallTheirHero) {
    change([](Account& account) { account.items[200016] = 150; });
    // The account was changed behind the client's back, so its bag is fetched and read in as an
    // answer of the server.
    ResponseParserHelper::update(ask({{"i", {{"ui", List()}}}}).at("i").as_object());
    open("ItemInventoryLayer");
    world.hold("UI_ChipIconNode", 1);
    world.run(1);
    EXPECT_FALSE(PopupZManager::getLatestPopup()) << "he only wanted to know what they are";
    world.tap("UI_ChipIconNode");
    world.run(1);
    world.tap("chipSummonBtn");
    answer("rightButton");
    world.run(2);
    EXPECT_EQ(UserHeroList::current()->size(), 6u);
    // The call costs ten chips: 150 - 10 = 140. The roster grows from five to six, as this is a
    // second hero 16.
    EXPECT_EQ(account().items.at(200016), 140);
}

TEST_F(Roster, AnEditedTeamIsSavedWhenThePlayerLeaves) {
    open("HeroInventoryLayer");
    LobbySceneController::GetInstance().push("TeamEditLayer");
    world.run(2);
    auto leave = [&] {
        LobbySceneController::GetInstance().back();
        world.run(2);
    };
    auto leader = [] { return UserHeroTeam::list().front()->teamHeroDict.at(UserHeroTeam::JobRoll::Leader)->heroId; };
    auto pick = [&](int hero_id) {
        // Slot 0 is the leader's, which is why the checks look at him.
        world.tap("heroEditSlots[0]");
        world.run(1);
        auto& list = *world.at("HeroSelectorPopup").component<HeroSelectorPopupController>()->heroes;
        list.iconOf(heroOf(hero_id)->userHeroId)->object().component<TouchArea>()->click();
        world.run(1);
    };
    std::string before = world.text("hpValueLabel");
    pick(16);
    EXPECT_EQ(leader(), 16);
    EXPECT_NE(world.text("hpValueLabel"), before); // his strength counts at once

    refuseNext();
    leave();
    answer("okButton");
    EXPECT_TRUE(world.shows("TeamEditLayer")); // he may try again
    leave();
    EXPECT_FALSE(world.shows("TeamEditLayer"));
    EXPECT_EQ(account().teams.front().leader, zuzu);

    LobbySceneController::GetInstance().push("TeamEditLayer");
    world.run(2);
    pick(1);
    // The first refusal keeps the page open, the second lets the player go and puts the former
    // leader, 16, back.
    for (int attempt = 0; attempt < 2; ++attempt) {
        refuseNext();
        leave();
        answer("okButton");
    }
    EXPECT_FALSE(world.shows("TeamEditLayer"));
    EXPECT_EQ(leader(), 16); // taken back
}

TEST_F(Roster, WhateverGoesWrongClientAndServerAgree) {
    // Enough for fifteen calls at ten chips, as the steps may run more than once.
    change([](Account& account) { account.items[200016] = 150; });
    everyMishap([&] {
        showZuzu();
        world.tap("heroLockToggle");
        world.run(3);
        world.tap("heroLockToggle");
        world.tap("retireButton"); // only once the server knows that he isn't locked any longer
        answer("rightButton");
    });
    everyMishap([&] {
        open("ItemInventoryLayer");
        world.tap("UI_ChipIconNode");
        world.run(1);
        world.tap("chipSummonBtn");
        answer("rightButton");
    });
    everyMishap([&] {
        open("TeamEditLayer");
        // Taken afresh from the client in each run, so an edit that was taken back before doesn't
        // slip in again.
        auto team = *UserHeroTeam::list()[1];
        team.teamHeroDict = {{UserHeroTeam::JobRoll::Leader, heroOf(16)}};
        HeroChanges::GetInstance().editTeam(1, team);
        for (int attempt = 0; attempt < 2; ++attempt) { // the second refusal takes it back
            LobbySceneController::GetInstance().home();
            world.run(6);
            answerPopups();
        }
    });
}

TEST_F(Roster, WhoHasLeftIsNotCalledBackByATap) {
    showZuzu();
    // Plain pointers, since the test compares whether it is still the very same icon after the
    // hero has left the roster.
    auto* list = LayerController::GetInstance().GetLayer<HeroInventoryLayer>()->tableViewController.get();
    auto* icon = list->iconOf(zuzu);
    world.tap("retireButton");
    answer("rightButton");
    ASSERT_FALSE(heroOf(16));
    ASSERT_EQ(list->iconOf(zuzu), icon); // his picture still says goodbye
    // Clicked directly, so the tap arrives whatever may lie above the icon.
    icon->object().component<TouchArea>()->click();
    world.run(1);
    EXPECT_FALSE(PopupZManager::getLatestPopup());
    world.run(4);
    EXPECT_FALSE(list->iconOf(zuzu));
}

TEST_F(Roster, WhereAHeroComesFromIsATapAway) {
    change([](Account& account) { account.tutor_step = Tuto_Step::mandatory; });
    restart();
    open("HeroInventoryLayer");
    for (auto [source, screen] : {std::pair("map", "StageLayer"),
                                  {"theme", "MainMissionLayerV2"},
                                  {"hero_summon_specific", "ItemInventoryLayer"}}) {
        // The hero and his data are copied before the source is changed. The data is shared, so a
        // change in place would also reach the player's real hero and the next rounds.
        HeroData data = *heroOf(1)->heroData;
        data.sourceDict = {{source, List{1}}};
        UserHero hero = *heroOf(1);
        hero.heroData = std::make_shared<HeroData>(data);
        ShowHeroDetail(std::make_shared<UserHero>(hero), false);
        world.run(1);
        world.tap("HeroDetailPopup/tabs[2]");
        world.run(0.5);
        EXPECT_TRUE(world.tap("UI_ObtainNode/goButton"));
        world.run(2);
        EXPECT_TRUE(LobbySceneController::GetInstance().isOpen(screen)) << source;
        EXPECT_FALSE(PopupZManager::getLatestPopup());
        // Back to the list, so that the next source starts from the same page.
        LobbySceneController::GetInstance().open("HeroInventoryLayer");
        world.run(1);
    }
    open("ChipSummonLayer"); // a scene that goes on afterwards
    ShowHeroDetail(heroOf(1));
    world.run(1);
    world.tap("HeroDetailPopup/tabs[2]");
    world.run(0.5);
    EXPECT_TRUE(world.shows("UI_ObtainNode"));
    // The source is still named, but this scene may not be left by it.
    EXPECT_FALSE(world.shows("UI_ObtainNode/goButton"));
}

TEST_F(Roster, TeamsAreSavedBeforeAnotherPageIsUsed) {
    open("HeroEditLayer");
    EXPECT_EQ(world.text("teamLabel"), "Team 1");
    world.tap("rightArrow");
    world.run(1);
    EXPECT_EQ(world.text("teamLabel"), "Team 2");
    auto team = *UserHeroTeam::list().front();
    auto& leader = team.teamHeroDict.at(UserHeroTeam::JobRoll::Leader);
    // The copied team still points to the hero as he was before. The edit may change who stands
    // where, but mustn't bring the old hit points back.
    HeroRoster::change(std::array{leader->userHeroId}, [](UserHero& hero) { hero.hp += 100; }); // while he chooses
    team.teamHeroDict.erase(UserHeroTeam::JobRoll::Member_3);
    HeroChanges::GetInstance().editTeam(0, team);
    EXPECT_EQ(UserHeroTeam::list().front()->teamHeroDict.at(UserHeroTeam::JobRoll::Leader)->hp, leader->hp + 100);
    world.tap("hubTabs[1]");
    world.run(1);
    // An empty place is a missing key on the client and 0 on the server.
    EXPECT_EQ(account().teams.front().member_3, 0);
    EXPECT_EQ(world.text("heroAmountLabel"), "5/50");
}

TEST_F(Roster, Pictures) {
    // Makes pictures and checks nothing, so it is skipped unless they are wanted.
    if (!shots) GTEST_SKIP();
    showZuzu();
    shot("options");
    world.tap("tabs[2]");
    world.run(0.5);
    shot("obtain");
    world.press(Key::Back);
    world.run(1);
    shot("inventory");
    world.tap("filterButton");
    world.run(1);
    shot("filter");
    world.tap("confirmBtn");
    world.run(1);
    change([](Account& account) { account.items = {{200016, 150}, {200001, 3}, {1001, 4}, {3001, 120}, {9001, 2}}; });
    ResponseParserHelper::update(ask({{"i", {{"ui", List()}}}}).at("i").as_object());
    for (auto* screen : {"TeamEditLayer", "HeroDictionaryLayer", "HeroEditLayer", "ItemInventoryLayer"}) {
        open(screen);
        shot(screen);
    }
    world.tap("UI_ChipIconNode");
    world.run(1);
    shot("chips");
}
