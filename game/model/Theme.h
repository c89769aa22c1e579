#pragma once
#include "engine/data/Value.h"
#include "game/core/DataModelBase.h"
#include "game/core/TimeWindow.h"
#include "game/model/MissionThemeType.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

// A stretch of a day, in seconds since midnight UTC, both ends included
struct DaySpan {
    std::int64_t start = 0, end = 0;
    explicit DaySpan(const Value& source); // {"start": "10:00:00", "end": "12:00"}; throws if malformed
    bool contains(std::int64_t timeOfDay) const { return start <= timeOfDay && timeOfDay <= end; }
};

// Monday 1 to Sunday 7, as the game's own time zone has it
int dayOfWeekInGame(std::int64_t timeStamp);

// A group of stages, a row of tbl_theme, and when it is open. All times are the server's.
struct Theme : DataModelBase {
    int theme_id = 0, type = 0;
    std::string name, short_name;
    int x = 0, y = 0; // of its card
    std::string extra, unlock_requirement;
    int unlock_duration = 0; // seconds that a locked theme stays open once unlocked
    int valid_weekday = 0;   // Monday 1 to Sunday 7, 0 for none
    std::string valid_weekday_list, valid_from, valid_to;
    int order = 0;
    std::string min_app_ver, fadeout_app_ver;
    FIELDS(Theme, DataModelBase, theme_id, type, name, short_name, x, y, extra, unlock_requirement, unlock_duration,
           valid_weekday, valid_weekday_list, valid_from, valid_to, order, min_app_ver, fadeout_app_ver)

    // Made of the columns above
    MissionThemeType missionThemeType{};
    TimeWindow window;
    std::vector<TimeWindow> validList;                        // further windows
    std::map<std::string, std::vector<DaySpan>> weekdaySpans; // by weekday, "0" for all
    std::string bannerAssetKey;
    Dict extraDict;
    int exploration = 0; // percentage, filled by the screens on a copy of their own

    bool needsKey() const {
        return missionThemeType == MissionThemeType::TimeLimit_Locked ||
               missionThemeType == MissionThemeType::Special_Locked;
    }
    static bool isMissionThemeValid(const Theme& theme);
    std::int64_t getTimeRemained() const; // seconds it stays open; 0 without a count-down

    // A special theme opens for some stretches of each day.
    void SetSpecialPeriod(const std::vector<DaySpan>& periods);
    std::int64_t GetActivePeriodEndTime() const;                      // of the period that runs now, or 0
    std::vector<std::int64_t> GetRecentPeriodTime_Local_List() const; // today's coming openings on the device's clock

protected:
    void parse() override;

private:
    const TimeWindow* activePeriod(std::int64_t now) const;
    std::vector<TimeWindow> _periodList;
};

using ThemePtr = std::shared_ptr<const Theme>;
