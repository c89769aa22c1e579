/*
 * Checks the rules behind the mission screens without opening any of them: how gained experience
 * is split over levels, when a land or stage is open and until when, and which cost is shown. The
 * MissionRules tests put records or flags into the shared stores and then build a new ThemeAccess
 * or StageState, since these judge by what is stored at that time.
 */
#include "game/core/InfoController.h"
#include "game/core/UserDefaultZManager.h"
#include "game/features/missions/LevelClimb.h"
#include "game/features/missions/StageEntrance.h"
#include "game/features/missions/StageState.h"
#include "game/model/ThemeAccess.h"
#include "tests/PlayerTest.h"

namespace {
TEST(LevelClimb, FillsABarForEachLevel) {
    // Experience needed to leave a level; 0 marks the last level and whatever lies beyond the
    // tables.
    auto expOf = [](int level) { return level < 5 ? level * 100 : 0; }; // 5 is the last
    struct Case {
        int level, exp, gained;
        std::vector<LevelStep> steps;
    };
    // Level and exp are those after the gain, so the climb is worked out backwards. At level 3
    // with 30 after gaining 260, 30 fell in level 3 and 200 in level 2, which leaves 30 for level
    // 1: its bar runs from 0.7 to 1. The last level has nothing to fill and stands at 1.
    for (auto& [level, exp, gained, steps] :
         std::vector<Case>{{2, 150, 50, {{2, 200, 0.5f, 0.75f, false}}},
                           {3, 30, 260, {{1, 100, 0.7f, 1, true}, {2, 200, 0, 1, true}, {3, 300, 0, 0.1f, false}}},
                           {3, 0, 100, {{2, 200, 0.5f, 1, true}, {3, 300, 0, 0, false}}}, // just reached
                           {5, 20, 100, {{4, 400, 0.8f, 1, true}, {5, 0, 1, 1, false}}},
                           {5, 500, 100, {{5, 0, 1, 1, false}}},
                           {9, 0, 100, {{9, 0, 1, 1, false}}}}) // a level that the tables don't have
        EXPECT_EQ(levelClimb(level, exp, gained, expOf), steps) << level << " with " << exp;
}

struct MissionRules : PlayerTest {
    std::int64_t now = DateTimeHelper::getCurrentTimeStamp();
    // Replaces the whole list of that type, so an empty one takes earlier records away. T must be
    // named by the caller, as it cannot be deduced from braces.
    template <class T> void store(std::vector<std::shared_ptr<const T>> records) {
        InfoController::GetInstance().setInstanceInfo(std::move(records));
    }
    static Theme theme(MissionThemeType kind, int theme_id = 1) {
        Theme theme;
        theme.theme_id = theme_id;
        theme.missionThemeType = kind;
        return theme;
    }
};

TEST_F(MissionRules, AKeyOpensALandForItsTime) {
    auto locked = theme(MissionThemeType::TimeLimit_Locked);
    // Captures the theme by reference, so the later change to its window counts in the calls that
    // follow.
    auto access = [&](std::int64_t expiry) {
        auto record = std::make_shared<UserUnlockedTheme>();
        record->themeId = locked.theme_id;
        record->expiry_ts = expiry;
        store<UserUnlockedTheme>({record});
        return ThemeAccess(locked);
    };
    EXPECT_EQ(ThemeAccess(locked).state, ThemeAccess::State::Locked);
    EXPECT_EQ(access(now + 100).state, ThemeAccess::State::Open);
    EXPECT_EQ(access(now + 100).until, now + 100);
    EXPECT_EQ(access(now - 1).state, ThemeAccess::State::Locked) << "another key opens it again";
    locked.window.to = now - 1;
    EXPECT_EQ(access(now - 1).state, ThemeAccess::State::Closed);
    EXPECT_EQ(access(now + 100).state, ThemeAccess::State::Open) << "the key outlasts the event";
}

TEST_F(MissionRules, ALandClosesAtTheSoonerEnd) {
    auto newcomers = theme(MissionThemeType::Newbie);
    newcomers.window.to = now + 5000;
    auto own = std::make_shared<UserTheme>();
    own->themeId = newcomers.theme_id;
    // The player's own end against the event's at now + 5000: 0 means no own end, 300 is sooner
    // and wins, 9000 is later and loses. One second is added, so 300 gives now + 301.
    for (auto [end, until] : {std::pair<std::int64_t, std::int64_t>{0, 5000}, {now + 300, 300}, {now + 9000, 5000}}) {
        own = std::make_shared<UserTheme>(*own);
        own->since_create_end_ts = end;
        store<UserTheme>({own});
        EXPECT_EQ(ThemeAccess(newcomers).until, now + until + 1) << "the last second belongs to it";
    }
    newcomers.window.to = 0;
    store<UserTheme>({});
    EXPECT_EQ(ThemeAccess(newcomers).until, 0) << "no end, no count-down";
}

TEST_F(MissionRules, AStageSaysWhatItWaitsFor) {
    auto& maps = LocalSettingData::current()->mapList;
    auto second = maps.find(2), first = maps.find(1);
    auto road = theme(MissionThemeType::Normal);
    StageState waiting(road, *second, nullptr);
    EXPECT_FALSE(waiting.isOpen());
    EXPECT_EQ(waiting.finishFirst, first);
    auto& files = UserDefaultZManager::GetInstance();
    // The key is the stage's id as text: with stage 1 completed, stage 2 opens.
    files.Save(true, "1", FileType::MapCompletion);
    EXPECT_TRUE(StageState(road, *second, nullptr).isOpen());

    UserTheme own;
    // Three games of three are used up, which closes the stage although stage 1 is done.
    own.game_limit_daily = own.game_count_daily = 3;
    EXPECT_FALSE(StageState(road, *second, &own).isOpen());
    own.game_limit_daily = 0;
    EXPECT_TRUE(StageState(road, *second, &own).isOpen()) << "no limit";
}

TEST_F(MissionRules, TheLastKindOfCostIsShown) {
    MapData map;
    // Three kinds of cost: of gives the last, two of item 1001, and firstOf the credits.
    map.mapRequirement.requirementDict = {{"credit", 5}, {"energy", 4}, {"item", {{"1001", 2}}}};
    EXPECT_EQ(StageCost::of(map).amount, 2);
    EXPECT_EQ(StageCost::of(map).item->item_id, 1001);
    EXPECT_EQ(StageCost::firstOf(map).kind, StageCost::Kind::Credit);
}
} // namespace
