// A new player's first minutes
#include "engine/template/Templates.h"
#include "game/features/lobby/LobbyScene.h"
#include "game/features/lobby/MainMenuLayer.h"
#include "game/features/tutorial/Tuto_BossInfoPopupController.h"
#include "game/features/tutorial/Tuto_GameController.h"
#include "game/features/tutorial/Tuto_MapSceneController.h"
#include "game/features/tutorial/TutorialStory.h"
#include "game/model/Tuto_Data.h"
#include "game/model/User.h"
#include "tests/FingerPlayer.h"
#include "tests/LaunchedGame.h"
#include "tests/PlayerTest.h"

namespace {
struct StoryAlone : TutorialStory { // without the tour, whose finger holds the back key
    Routine joinLobby() override { return {}; }
};

struct StoryTest : PlayerTest {
    std::optional<FingerPlayer> player;
    int picture = 0;

    StoryTest() {
        change([](Account& account) { // he hasn't played yet
            Account fresh;
            fresh.id = account.id;
            fresh.create_ts = account.create_ts;
            account = fresh;
        });
        restart();
    }
    void begin() { // as from the title
        world.provide<Tutorial>(std::make_unique<StoryAlone>());
        world.at("Main Camera").setActive(false); // the scenes bring their own
        player.emplace(world);
        player->before = [this](auto& deed) { shot(fmt::format("{:02}-{}-{}", picture++, phase(), nameOf(deed))); };
        static bool pastIt;
        pastIt = false;
        world.start(Tutorial::GetInstance().begin(pastIt));
    }
    static std::string nameOf(std::string deed) {
        std::ranges::replace_if(deed, [](char c) { return c == ' ' || c == '/'; }, '-');
        return deed;
    }
    std::string phase() const {
        auto tutorial = InfoController::GetInstance().getInstanceInfo<Tuto_Data>();
        return tutorial ? tutorial->current_phase : "";
    }
    Tuto_GameController* lesson() { return world.root().componentBelow<Tuto_GameController>(); }
    bool isHome() { return world.shows("LobbyLayer") && !Loading::IsActive(); }
    void skip(const char* button) {
        ASSERT_TRUE(player->playUntil([&] { return world.shows(button); })) << phase() << ", " << player->doing;
        EXPECT_TRUE(world.tap(button));
    }
    bool comesHome() {
        bool home = player->playUntil([&] { return isHome(); });
        EXPECT_TRUE(home) << phase() << ", " << player->doing;
        return home;
    }
    bool reaches(std::string_view wanted) {
        bool there = player->playUntil([&] { return phase() == wanted; });
        EXPECT_TRUE(there) << phase() << " instead of " << wanted << ", " << player->doing;
        return there;
    }
};

struct NewDeviceTest : LaunchedGame {};
} // namespace

TEST_F(StoryTest, WhoeverFollowsTheFingerComesHome) {
    begin();
    player->slips = 2; // a wrong move costs a line, and he tries again
    for (auto* step : {"1.3", "1.3.1", "1.4", "1.7", "1.8", "4.1", "4.2"}) ASSERT_TRUE(reaches(step));
    ASSERT_TRUE(comesHome());
    EXPECT_EQ(User::current()->name, "Nora");
    change([](Account& account) {
        EXPECT_EQ(account.zodiac, 3);
        EXPECT_TRUE(account.tutor_complete && account.tutor_step & Tuto_Step::Finished_DEMO);
    });
}

TEST_F(StoryTest, WhoeverHasSeenEnoughComesHomeToo) {
    begin();
    skip("Tuto_MapScene/skipBtn/button");
    ASSERT_TRUE(reaches("4.1"));
    change([](Account& account) { EXPECT_EQ(account.tutor_step, 0); }); // he may see it another time
    skip("Tuto_MapScene/skipBtn/button");
    ASSERT_TRUE(comesHome());
}

TEST_F(StoryTest, TheBattleEndsOnceHoweverItEnds) {
    begin();
    ASSERT_TRUE(reaches("1.3.1"));
    auto& run = lesson()->inGameData;
    run.leaderHero()->updateCurrentHp(1 - run.leaderHero()->currentHp()); // defeated, they get up again
    ASSERT_TRUE(reaches("1.4"));
    ASSERT_TRUE(reaches("1.7"));
    for (auto& enemy : run.inGameEnemyList) enemy->updateCurrentHp(1 - enemy->currentHp()); // too early
    ASSERT_TRUE(reaches("4.1"));
    EXPECT_TRUE(player->playUntil([&] { return world.shows("CreateUserLayer"); }));

    change([](Account& account) { account.tutor_step = 0; }); // somebody else, who skips it
    restart();
    begin();
    skip("TutoSkip/button");
    ASSERT_TRUE(reaches("4.1"));
    EXPECT_TRUE(comesHome());
}

// The program may end anywhere on the way.
TEST_F(StoryTest, GoesOnSensiblyAfterARestart) {
    struct {
        const char *endsAt, *beginsAt;
    } constexpr cases[] = {{"1.3", "1.1"}, {"1.8", "1.1"}, {"4.1", "4.1"}, {"4.2", ""}};
    for (auto& [endsAt, beginsAt] : cases) {
        SCOPED_TRACE(endsAt);
        begin();
        ASSERT_TRUE(reaches(endsAt));
        restart();
        begin();
        world.run(0.5);
        EXPECT_EQ(phase(), beginsAt);
    }
}

// Whatever happens to a request, the player gets on.
TEST_F(StoryTest, NoRequestKeepsHimFromHome) {
    everyMishap([&] {
        begin();
        skip("Tuto_MapScene/skipBtn/button");
        skip("Tuto_MapScene/skipBtn/button");
        EXPECT_TRUE(comesHome());
    });
}

// --- What nothing leads to yet

TEST_F(StoryTest, EveryStepKnowsTheRightMove) {
    InGameData run;
    auto accepts = [&](const LessonStep& step, std::vector<IntVector2> cells) {
        SavedBoard saved;
        auto sign = step.sign.empty() ? Element(Element::Fire) : *LessonStep::elementOf(step.sign.front());
        for (auto& cell : cells) saved[cell] = {{}, DiceFaces(sign), Grid_State::Ready};
        DiceController board(run, {0, 0, 7, 7, {}}, {});
        board.spawnInitialDices(saved, false, {-1, -1}, true, {});
        board.checkIfCreatedAnyBlocks();
        return step.accepts(board);
    };
    for (auto* name : {"firstBattle", "otherBattles"})
        for (auto& step : Lesson::read(name).steps) {
            SCOPED_TRACE(step.phase);
            if (step.marked) continue;
            auto filled = LessonStep::cells(step.filled), other = LessonStep::cells(step.orFilled);
            EXPECT_TRUE(accepts(step, filled) && (other.empty() || accepts(step, other)));
            if (filled.empty()) continue;
            filled.back() = {0, 6};
            EXPECT_FALSE(accepts(step, filled));
        }
}

TEST_F(StoryTest, AMoveIsShownAndThenTried) {
    begin();
    TutorialStory::setPhase("9.3");
    Loading::LoadScene("Tuto_GameScene");
    ASSERT_TRUE(world.runUntil([&] { return lesson() && lesson()->input().touching(); }, 10));
    int held = lesson()->input().indicator().catchingDice;
    ASSERT_TRUE(world.runUntil([&] { return !lesson()->input().touching(); }, 5));
    EXPECT_EQ(lesson()->board().find(held)->coordinate, IntVector2(6, 6));
    ASSERT_TRUE(reaches("9.3.2"));
    EXPECT_TRUE(reaches("4.1")) << "after a boss whom nobody expected";
}

TEST_F(StoryTest, TheMapBeginsAsThePhaseSays) {
    struct {
        const char* phase;
        int party; // its district
        bool points = false;
        DistrictIconType next = DistrictIconType::Null;
    } constexpr cases[] = {{"4.4", 5},
                           {"5.10.1", 5, false, DistrictIconType::Normal},
                           {"5.15", 6, false, DistrictIconType::Explorated},
                           {"9.4", 5, true}};
    begin();
    for (auto& [phase, party, points, next] : cases) {
        SCOPED_TRACE(phase);
        TutorialStory::setPhase(phase);
        Loading::LoadScene("Tuto_MapScene");
        world.run(2);
        auto map = [&] { return world.root().componentBelow<Tuto_MapSceneController>(); };
        ASSERT_TRUE(world.runUntil([&] { return map() && map()->mapCamera->takesTouches; }, 20));
        world.run(0.5);
        EXPECT_EQ(map()->inGameData()->currentDistrictId, party);
        EXPECT_EQ(map()->districtNode(6)->iconType(), next);
        EXPECT_EQ(world.shows("Guide/pointer"), points);
        shot(fmt::format("map-{}", phase));
    }
}

TEST_F(StoryTest, WhomToStrikeAndWhoseSkillIsFreeDependsOnWhoStillStands) {
    begin();
    TutorialStory::setPhase("5.8.2");
    Loading::LoadScene("Tuto_MapScene");
    ASSERT_TRUE(reaches("5.10") && player->playUntil([&] { return lesson(); }));
    auto& run = lesson()->inGameData;
    auto free = [&] {
        std::string places;
        for (auto& hero : run.inGameHeroList)
            if (hero->isActiveSkillAvailible && hero->isActiveSkillCD_Ready()) places += std::to_string(int(hero->pos));
        return places;
    };
    for (int place : {4, 2}) {
        InGame_Enemy* chosen = nullptr;
        ASSERT_TRUE(player->playUntil([&] {
            for (auto& enemy : run.allAlivesInGameEnemyList())
                if (enemy->isTargeted) chosen = &*enemy;
            return chosen;
        }));
        EXPECT_EQ(int(chosen->pos), place);
        chosen->updateCurrentHp(-chosen->currentHp()); // he need not find a block for it
    }
    ASSERT_TRUE(player->playUntil([&] { return free() == "234"; })) << free();
    world.run(3);
    shot("others");
    lesson()->onActiveSkillTrigger(*run.inGameHeroList.back());
    ASSERT_TRUE(reaches("5.10.1"));
    world.run(3);
    EXPECT_EQ(free(), "1");
}

TEST_F(StoryTest, WithoutAStoryThePlayerWalksToTheGateByHimself) {
    begin();
    TutorialStory::setPhase("5.10.1");
    Loading::LoadScene("Tuto_MapScene");
    world.runUntil([&] { return !Loading::IsActive(); }, 10);
    auto* map = world.root().componentBelow<Tuto_MapSceneController>();
    ASSERT_TRUE(map && map->mapCamera->takesTouches);
    for (int district : {6, 7, 8}) {
        map->onDistrictNodeBtnClick(*map->districtNode(district));
        ASSERT_TRUE(world.runUntil([&] { return !map->isMoving(); }, 5));
    }
    EXPECT_TRUE(world.runUntil([&] { return world.root().componentBelow<LobbyScene>(); }, 20));
}

TEST_F(StoryTest, ABossIsIntroduced) {
    auto map = std::make_shared<Map>(*LocalSettingData::current()->mapList.find(1));
    map->exploration = 40;
    auto* popup = PopupZManager::Create<Tuto_BossInfoPopupController>("TutoBossInfoPopup");
    popup->map = map;
    PopupZManager::ShowPopUp(popup, false);
    world.run(0.5);
    shot("boss");
    EXPECT_EQ(popup->missionLabel->text(), localised(map->name));
    EXPECT_NE(popup->exploreLabel->text().find("40"), std::string::npos);

    auto& progress = world.service<Templates>().create("TutorialProgress", UIRoot::GetInstance().scene());
    world.step();
    TutorialStory::setPhase("4.1");
    world.step();
    EXPECT_TRUE(progress.componentBelow<Label>()->text().ends_with("Tuto Phase : 4.1"))
        << progress.componentBelow<Label>()->text();
}

TEST_F(NewDeviceTest, LeadsFromTheTitleThroughTheStoryIntoTheTour) {
    startGame(enterTitle);
    world->provide<Tutorial>(std::make_unique<TutorialStory>());
    ASSERT_TRUE(says("gameStartButton"));
    world->tap("gameStartButton");
    FingerPlayer player(*world);
    EXPECT_TRUE(player.playUntil([&] { return world->shows("LobbyLayer") && !Loading::IsActive(); })) << player.doing;
    EXPECT_TRUE(player.playUntil([&] { return world->shows("HeroOptionPopup"); })) << player.doing;
}
