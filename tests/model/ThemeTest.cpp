/*
 * Checks when themes, bonuses and summons are open and how much time they report, one second at a
 * time around their limits. Most themes are read from JSON rows and asked through at(), which sets
 * the clock and repeats the question under other device offsets. Dates and times of day are UTC,
 * while the day of the week follows the game's own zone, so the two can disagree late in the UTC
 * day. The last tests cover what is read from the settings and from saved progress.
 */
#include "game/core/UserDefaultZManager.h"
#include "game/model/ThemeBonus.h"
#include "game/model/ThemeHelper.h"
#include "game/model/UserTheme.h"
#include "tests/model/ModelFixture.h"

struct Themes : ModelTest { // the game's time zone is eight hours ahead of UTC
    // Whether the theme is open at a time, and for how long
    std::pair<bool, std::int64_t> at(const char* utc, const Theme& theme) {
        setTime(utc);
        auto here = [&theme] { return std::pair(Theme::isMissionThemeValid(theme), theme.getTimeRemained()); };
        auto answer = here();
        // The offsets lie on either side of the game's eight hours, so a check that used the
        // device's local day could not agree with both.
        for (int hours : {-10, 13}) { // wherever the device is
            world.clock.setLocalOffset(std::chrono::hours(hours));
            EXPECT_EQ(here(), answer);
        }
        // The time set above stays in force after the call, and some tests go on to use it.
        return answer;
    }
};
using Open = std::pair<bool, std::int64_t>;

TEST_F(Themes, OpenByTheirDates) {
    auto limited = row<Theme>(R"({"type": 4, "valid_from": "2021-06-01 00:00:00", "valid_to": "2021-06-10 00:00:00"})");
    EXPECT_EQ(at("2021-05-31 23:59:59", limited), Open(false, 0));
    // An hour before the end 3600 seconds remain. The end itself still belongs to the window, so a
    // theme can be open with 0 left.
    EXPECT_EQ(at("2021-06-09 23:00:00", limited), Open(true, 3600));
    EXPECT_EQ(at("2021-06-10 00:00:00", limited), Open(true, 0));
    EXPECT_EQ(at("2021-06-10 00:00:01", limited), Open(false, 0));
    // An empty end means no end, and the remaining time is then 0 too. A caller can't take 0 to
    // mean closed.
    auto endless = row<Theme>(R"({"type": 4, "valid_from": "2021-06-01 00:00:00", "valid_to": ""})");
    EXPECT_EQ(at("2031-06-10 00:00:01", endless), Open(true, 0));
    // Type 1 ignores its dates: it is open twenty years after its end.
    auto normal = row<Theme>(R"({"type": 1, "valid_to": "2001-06-01 00:00:00"})");
    EXPECT_EQ(at("2021-06-10 00:00:00", normal), Open(true, 0));
    // The list of windows counts instead of the theme's own end, which is long past. An entry that
    // isn't an object is skipped, and the window after it still works.
    auto repeated = row<Theme>(R"({"type": 4, "valid_to": "2001-06-01 00:00:00", "extra":
        "{\"multi_valid_from_to\": [{\"valid_from\": \"2021-01-01 00:00:00\", \"valid_to\": \"2021-01-02 00:00:00\"},
          3, {\"valid_from\": \"2021-02-01 00:00:00\", \"valid_to\": \"2021-02-02 00:00:00\"}]}"})");
    EXPECT_EQ(at("2021-02-01 23:00:00", repeated), Open(true, 3600));
    EXPECT_EQ(at("2021-01-15 00:00:00", repeated), Open(false, 0));
    // An unknown type is closed rather than an error.
    EXPECT_EQ(at("2021-01-15 00:00:00", row<Theme>(R"({"type": 77})")), Open(false, 0));
}

TEST_F(Themes, OpenByTheDayOfTheWeek) {
    auto wednesdays = row<Theme>(R"({"type": 2, "valid_weekday": 3})"); // the 16th in the game's zone
    // Wednesday begins at 16:00 UTC on Tuesday. The time counts to the next midnight in the game's
    // zone whether the theme is open or not: one second before opening it is 1, and just after
    // closing it is a full day, not the days until next Wednesday.
    EXPECT_EQ(at("2021-06-15 15:59:59", wednesdays), Open(false, 1));
    EXPECT_EQ(at("2021-06-15 16:00:00", wednesdays), Open(true, 86400));
    EXPECT_EQ(at("2021-06-16 15:59:59", wednesdays), Open(true, 1));
    EXPECT_EQ(at("2021-06-16 16:00:00", wednesdays), Open(false, 86400));

    auto noons =
        row<Theme>(R"({"type": 2, "valid_weekday_list": "[[{\"start\": \"12:00\", \"end\": \"13:00:00\"}]]"})");
    EXPECT_EQ(at("2021-06-15 12:30:00", noons), Open(true, 1800)); // times of day are UTC
    EXPECT_EQ(at("2021-06-15 13:00:00", noons), Open(true, 0));
    EXPECT_EQ(at("2021-06-15 13:00:01", noons), Open(false, 0));
    // The other form of the list is an object with the weekday as its key. At 15:00 UTC it is
    // 23:00 on Tuesday in the game. At 17:00 the hours would still fit, but the game's day is
    // already Wednesday.
    auto tuesdays = row<Theme>(
        R"({"type": 2, "valid_weekday_list": "{\"2\": [{\"start\": \"10:00:00\", \"end\": \"23:00:00\"}]}"})");
    EXPECT_TRUE(at("2021-06-15 15:00:00", tuesdays).first);
    EXPECT_FALSE(at("2021-06-15 17:00:00", tuesdays).first); // Wednesday in the game
    // An unreadable time fails when the row is read, not later when the theme is asked.
    EXPECT_THROW(row<Theme>(R"({"type": 2, "valid_weekday_list": "[[{\"start\": \"noon\", \"end\": \"13:00\"}]]"})"),
                 std::invalid_argument);
}

TEST_F(Themes, SpecialOnesOpenForPartsOfTheDay) {
    // Only theme 5 has a row. That is why the schedule's second entry, theme 6, gives no theme
    // below, just as index 2 beyond the list does.
    table("tbl_theme", "(theme_id, type)", "(5, 3)");
    buildSettings();
    SpecialMission schedule(json(R"({"theme_id_list": [5, 6], "period_list":
        [{"start": "12:00:00", "end": "14:00:00"}, {"start": "20:00:00", "end": "22:00:00"}]})"));
    auto theme = schedule.GetTheme(0);
    // The second period runs until 22:00, so an hour is left. Between periods the theme is closed
    // and reports 0, with no countdown to the next one.
    EXPECT_EQ(at("2021-06-15 21:00:00", *theme), Open(true, 3600));
    EXPECT_EQ(at("2021-06-15 15:00:00", *theme), Open(false, 0));
    EXPECT_EQ(theme->GetActivePeriodEndTime(), 0);
    DateTimeHelper::setLocalServerTime(DateTimeHelper::getDeviceTimeStamp() - 100); // the device runs ahead
    // Only the coming period is listed, as the one from 12:00 is over. Its start at 20:00:00 by
    // the server is 20:01:40 on a device that runs 100 seconds ahead.
    EXPECT_EQ(theme->GetRecentPeriodTime_Local_List(),
              std::vector{DateTimeHelper::timeStampFromText("2021-06-15 20:01:40")});
    // The periods belong to the theme the schedule hands out. The one in the settings doesn't get
    // them and stays closed.
    EXPECT_FALSE(Theme::isMissionThemeValid(*LocalSettingData::current()->themeList.find(5))); // without periods
    EXPECT_EQ(schedule.GetTheme(1), nullptr);
    EXPECT_EQ(schedule.GetTheme(2), nullptr);
}

TEST_F(Themes, NewPlayersHaveTheirOwnEnd) {
    auto junior = row<Theme>(R"({"theme_id": 9, "type": 10})");
    setTime("2021-06-15 12:00:00");
    // Without a record of the player's own the theme is open; the record stored below, with an end
    // ten seconds ago, closes it.
    EXPECT_TRUE(Theme::isMissionThemeValid(junior));
    UserTheme own;
    own.themeId = 9;
    own.since_create_end_ts = DateTimeHelper::getCurrentTimeStamp() - 10;
    // The list gets its own copy, so changing the end below doesn't alter what is stored.
    InfoController::GetInstance().setInstanceInfo(UserThemeList{std::make_shared<const UserTheme>(own)});
    EXPECT_FALSE(Theme::isMissionThemeValid(junior));
    // A passed end gives a negative time, while an end of 0 means there is none and gives 0.
    EXPECT_EQ(own.getTimeRemained(), -10);
    own.since_create_end_ts = 0;
    EXPECT_EQ(own.getTimeRemained(), 0);
}

TEST_F(Themes, BonusesAndSummonsRunInTheirWindow) {
    auto runs = [](const char* from, const char* to) {
        // The dates go in as raw JSON, so callers can pass null or bring their own quotes.
        return ThemeBonus(json(fmt::format(R"({{"theme_bonus_id": 1, "theme_id": 2, "type": 3,
            "bonus": "{{\"rate\": 1}}", "valid_from": {}, "valid_to": {}}})",
                                           from, to)))
            .eventValid();
    };
    // The clock isn't set in this test; the limits show that it stands at 12:00:00 on that day. A
    // missing date leaves that side open, and both limits belong to the window.
    EXPECT_TRUE(runs("null", "null"));
    EXPECT_TRUE(runs("\"2021-06-15 12:00:00\"", "null"));
    EXPECT_FALSE(runs("\"2021-06-15 12:00:01\"", "null"));
    EXPECT_TRUE(runs("null", "\"2021-06-15 12:00:00\""));
    EXPECT_FALSE(runs("null", "\"\"")); // an empty end is one long past

    // The second row has the same type as the first, but its empty end is long past, so its cost
    // of 6 is not taken. The combo cost comes from "extra" of the first row.
    table("tbl_hero_summon", "(hero_summon_id, type, requirement, extra, valid_from, valid_to)",
          R"((1, 1, '{"credit": 5}', '{"combo": {"10": {"requirement": {"credit": 45}}}}', NULL, NULL),
             (2, 1, '{"credit": 6}', '', NULL, ''), (3, 3, '{"credit": 7}', '', NULL, NULL),
             (4, 2, '{"item": {"8": 2, "9": 3}, "coin": 4}', '', NULL, NULL))");
    auto settings = buildSettings();
    EXPECT_EQ(settings->summon1Cost, 5);
    EXPECT_EQ(settings->summonComboCost, 45);
    auto chips = DatabaseZManager::getDataFromDB<SummonChipData>(QueryEnum::GetSummonChipList);
    ASSERT_EQ(chips.size(), 1u);
    // The fourth row names two items as its requirement, and the second one, 9, is the id that is
    // kept.
    EXPECT_EQ(chips[0]->requirementItemId, 9);
    EXPECT_EQ(chips[0]->requirementCoin, 4);
}

TEST_F(Themes, AreReachedThroughTheirStages) {
    // Stages 101 and 102 need no rows of their own: what counts is whether their ids are saved as
    // completed. The coin requirement of theme 6 doesn't keep it closed.
    table("tbl_map", "(map_id, theme_id, difficulty, requirement)",
          R"((1, 5, 1, '{"map": [101, "102"]}'), (2, 5, 2, ''), (3, 6, 1, '{"coin": 1}'))");
    auto& maps = buildSettings()->mapList;
    auto& files = UserDefaultZManager::GetInstance();
    files.SaveMapCompletion({{"101", true}});
    EXPECT_FALSE(ThemeHelper::checkThemeAvailable(5));
    EXPECT_TRUE(ThemeHelper::checkThemeAvailable(6));
    EXPECT_FALSE(ThemeHelper::checkThemeAvailable(7)); // it has no stages
    files.SaveMapCompletion({{"101", true}, {"102", true}});
    EXPECT_TRUE(ThemeHelper::checkThemeAvailable(5));

    std::vector<MapDataPtr> all(maps.begin(), maps.end());
    files.SaveMapExploration({{"1", 100}, {"2", 99}});
    // Stage 1 of three is complete, giving 33. Stage 3 has no saved value yet and counts as
    // unexplored until it gets its 1 below.
    EXPECT_EQ(ThemeHelper::calculateThemeExploration(all), 33);
    EXPECT_FALSE(ThemeHelper::checkAllMapisExplored(all));
    files.SaveMapExploration({{"1", 100}, {"2", 99}, {"3", 1}});
    EXPECT_TRUE(ThemeHelper::checkAllMapisExplored(all));
    EXPECT_EQ(ThemeHelper::calculateThemeExploration({}), 0);
}
