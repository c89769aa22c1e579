// What title and lobby decide without widgets
#include "game/battle/data/InGameData.h"
#include "game/battle/flow/EndGameTempData.h"
#include "game/features/lobby/Arrival.h"
#include "game/features/lobby/DailyReset.h"
#include "game/features/lobby/WebAddresses.h"
#include "game/model/Energy.h"
#include "game/model/LocalSettingData.h"
#include "game/model/Tuto_Data.h"
#include "tests/PlayerTest.h"

using LobbyRules = PlayerTest;

// The clock starts at 1000 and each full 300 seconds add 3, as long as energy is still below 10.
// After 450 seconds one step has made 5 into 8 and 150 of the next 300 remain. The long absence
// stops at 11: 5, 8, 11, so the last step isn't cut to the maximum. Whoever has 10 or more gains
// nothing, loses nothing and waits for nothing.
TEST_F(LobbyRules, EnergyComesBackStepByStep) {
    LocalSettingData settings;
    settings.autoRefillTime = 300;
    settings.autoRefillAmount = 3;
    struct {
        const char* what;
        int energy;
        std::int64_t sinceRefill;
        int energyThen;
        std::int64_t remaining;
    } cases[] = {{"just begun", 5, 0, 5, 0},        {"on its way", 5, 175, 5, 125},      {"one step", 5, 300, 8, 0},
                 {"and a half", 5, 450, 8, 150},    {"a long absence", 5, 99999, 11, 0}, {"full", 10, 450, 10, 0},
                 {"more than full", 25, 450, 25, 0}};
    for (auto& test : cases) {
        User user;
        user.energy = test.energy;
        user.max_energy = 10;
        user.energy_refill_ts = 1000;
        auto refill = refilledEnergy(user, settings, 1000 + test.sinceRefill);
        EXPECT_EQ(refill.energy, test.energyThen) << test.what;
        EXPECT_EQ(refill.remaining, test.remaining) << test.what;
    }
}

TEST_F(LobbyRules, ANewDayAsksForAReload) {
    constexpr std::int64_t day = 86400, offset = 28800, reset = 100 * day - offset; // 16:00 UTC
    // The second of the reset already belongs to the new day; the one before it still belongs to
    // the day that began 86400 seconds earlier.
    EXPECT_EQ(startOfDay(reset - 1, offset), reset - day);
    EXPECT_EQ(startOfDay(reset, offset), reset);
    auto yesterday = startOfDay(reset - 1, offset);
    // Exactly one day after the stored start nothing is due yet, one second later it is.
    EXPECT_FALSE(reloadIsDue(reset, yesterday, yesterday)); // the lobby was open at the reset
    EXPECT_TRUE(reloadIsDue(reset + 1, yesterday, yesterday));
    EXPECT_TRUE(reloadIsDue(reset + 1, reset, reset - 10)); // it opens after it
    // A last argument of 0 asks for no reload, although it too lies before the reset.
    EXPECT_FALSE(reloadIsDue(reset + 1, reset, 0));
    EXPECT_TRUE(reloadIsDue(yesterday, reset, reset)) << "the clock was put back";
    EXPECT_FALSE(reloadIsDue(reset - 5, reset, reset)) << "only a little";
}

// The number goes behind the other parameters but before the fragment, and one that is already
// there is replaced, not doubled. The user has to be stored first, since withAccount receives
// nothing but the address.
TEST_F(LobbyRules, APageLearnsWhoAsks) {
    User user;
    user.account_id = 7;
    InfoController::GetInstance().setInstanceInfo(user);
    for (auto [address, whole] : {std::pair("https://a.b/c", "https://a.b/c?account_id=7"),
                                  {"https://a.b/c?x=1#top", "https://a.b/c?x=1&account_id=7#top"},
                                  {"https://a.b/c?account_id=5&x=1", "https://a.b/c?x=1&account_id=7"}})
        EXPECT_EQ(withAccount(address), whole);
}

TEST_F(LobbyRules, AMissionsEndDecidesWhereThePlayerArrives) {
    using enum LoseAdviceChoice;
    auto after = [](LoseAdviceChoice choice, MissionThemeType type = MissionThemeType::Normal) {
        EndGameTempData ended;
        ended.layerBtnChosen = choice;
        ended.missionThemeType = type;
        return arrivalAt(&ended, nullptr, Tuto_Step::mandatory).screen;
    };
    EXPECT_EQ(after(None), "MissionCompleteLayerV2");
    // A world boss overrides the advice: the same choice leads to the heroes after a normal
    // mission.
    EXPECT_EQ(after(Upgrade, MissionThemeType::WorldBoss), "MissionCompleteLayerV2");
    EXPECT_EQ(after(Upgrade), "HeroInventoryLayer");
    EXPECT_EQ(after(Team), "TeamEditLayer");
    EXPECT_EQ(after(Summon), "HeroSummonLayer");
    // A value that is none of the choices above falls back to the lobby.
    EXPECT_EQ(after(static_cast<LoseAdviceChoice>(9)), "LobbyLayer");

    InGameData played;
    played.map = std::make_shared<Map>();
    played.map->map_id = 35;
    played.missionThemeType = MissionThemeType::Special_Locked;
    EXPECT_EQ(arrivalAt(nullptr, nullptr, Tuto_Step::mandatory).screen, "LobbyLayer");
    EXPECT_EQ(arrivalAt(nullptr, &played, Tuto_Step::Finished_BATTLE).screen, "LobbyLayer"); // the tutorial's own
    auto back = arrivalAt(nullptr, &played, Tuto_Step::mandatory);
    EXPECT_EQ(back.screen, "MainMissionLayerV2");
    EXPECT_TRUE(back.values.at("gameEnd").as_bool());
}
