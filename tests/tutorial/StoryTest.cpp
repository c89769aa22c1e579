// A new player's first minutes
#include "game/battle/flow/GameStates.h"
#include "game/features/lobby/MainMenuLayer.h"
#include "game/features/tutorial/Tuto_GameController.h"
#include "game/features/tutorial/TutorialStory.h"
#include "game/model/Tuto_Data.h"
#include "game/model/User.h"
#include "tests/FingerPlayer.h"
#include "tests/LaunchedGame.h"
#include "tests/PlayerTest.h"

namespace {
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
        world.provide<Tutorial>(std::make_unique<TutorialStory>());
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
    // Pictures of what plays by itself
    void watch(const char* name, int count, double every = 1) {
        for (int i = 0; i < count; ++i) {
            world.run(every);
            shot(fmt::format("{}-{:02}", name, i));
        }
    }
    Tuto_GameController* lesson() { return world.root().componentBelow<Tuto_GameController>(); }
    bool isHome() { return world.shows("LobbyLayer") && !Loading::IsActive(); }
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

TEST_F(NewDeviceTest, LeadsFromTheTitleIntoTheStoryAndHome) {
    startGame(enterTitle);
    world->provide<Tutorial>(std::make_unique<TutorialStory>());
    ASSERT_TRUE(says("gameStartButton"));
    world->tap("gameStartButton");
    FingerPlayer player(*world);
    EXPECT_TRUE(player.playUntil([&] { return world->shows("LobbyLayer") && !Loading::IsActive(); })) << player.doing;
}
