/*
 * Decides whether a theme is open and how long it stays so. Parsing turns the texts of a row into
 * a main window, further windows and spans by weekday, and the theme's kind then chooses which of
 * them count. A special theme has its periods set from outside instead, and is closed until that
 * has happened. Times of day are counted in UTC, but weekdays in the game's zone.
 */
#include "game/model/Theme.h"

#include "game/core/JsonText.h"
#include "game/model/Entries.h"
#include "game/model/LocalSettingData.h"
#include "game/model/UserTheme.h"

#include <algorithm>
#include <limits>

namespace {
// "10:30", "10:30:15" or "1.10:30:15" for the day after
std::int64_t secondsOf(std::string_view text) {
    // "1.10:30:15" is one day plus 36000 + 1800 + 15 seconds.
    std::int64_t seconds = 0;
    if (auto point = text.find('.'); point != text.npos) {
        seconds = ObjectExtensions::ToInt(Value(text.substr(0, point))) * DateTimeHelper::day;
        text.remove_prefix(point + 1);
    }
    std::int64_t unit = 3600;
    for (; unit > 0; unit /= 60) {
        auto colon = text.find(':');
        int part = ObjectExtensions::ToInt(Value(text.substr(0, colon)));
        // Hours end at 23, so "24:00" throws; the midnight that ends a day is written "1.00:00".
        if (part < 0 || part >= (unit == 3600 ? 24 : 60)) throw std::invalid_argument("Value is not a time of day.");
        seconds += part * unit;
        if (colon == text.npos) break;
        text.remove_prefix(colon + 1);
    }
    // The unit at which the loop stopped tells the number of parts: 60 for two and 1 for three. It
    // is still 3600 if there were only hours, and 0 if something follows the seconds.
    if (unit != 60 && unit != 1) throw std::invalid_argument("Value is not a time of day.");
    return seconds;
}

std::optional<std::string> unlessEmpty(const std::string& text) {
    return text.empty() ? std::nullopt : std::optional(text);
}

std::vector<TimeWindow> windowsOf(const List& source) {
    std::vector<TimeWindow> windows;
    // Entries that aren't objects or lack one of the two keys are passed over without an error.
    for (auto& entry : source)
        if (entry.is_object() && entry.get_object().contains("valid_from") && entry.get_object().contains("valid_to")) {
            std::string from, to;
            readOptional(entry.get_object(), "valid_from", from, "valid_to", to);
            windows.emplace_back(unlessEmpty(from), unlessEmpty(to));
        }
    return windows;
}

std::map<std::string, std::vector<DaySpan>> weekdaySpansOf(const Value& source) {
    std::map<std::string, std::vector<DaySpan>> spans;
    auto add = [&spans](std::string_view day, const Value& list) {
        if (list.is_array()) spans.emplace(day, std::vector<DaySpan>(list.get_array().begin(), list.get_array().end()));
    };
    // The list form has no weekday names: its first element holds the spans for every day, and
    // further elements aren't read.
    if (source.is_array() && !source.get_array().empty()) add("0", source.get_array()[0]);
    if (source.is_object())
        for (auto& [day, list] : source.get_object()) add(day, list);
    return spans;
}

// The spans that count on a day: those for every day, or else its own
const DaySpan* openSpan(const Theme& theme, std::int64_t now) {
    auto spans = theme.weekdaySpans.find("0");
    if (spans == theme.weekdaySpans.end()) spans = theme.weekdaySpans.find(std::to_string(dayOfWeekInGame(now)));
    if (spans == theme.weekdaySpans.end()) return nullptr;
    auto open = std::ranges::find_if(
        spans->second, [time = DateTimeHelper::timeOfDay(now)](auto& span) { return span.contains(time); });
    return open == spans->second.end() ? nullptr : &*open;
}

const TimeWindow* openWindow(const std::vector<TimeWindow>& windows, std::int64_t now) {
    auto open = std::ranges::find_if(windows, [now](auto& window) { return window.contains(now); });
    return open == windows.end() ? nullptr : &*open;
}

// Themes for new players close for each of them at another time.
bool hasEndedForPlayer(const Theme& theme, std::int64_t now) {
    if (theme.missionThemeType != MissionThemeType::Newbie && theme.missionThemeType != MissionThemeType::Junior)
        return false;
    auto own = UserTheme::find(theme.theme_id);
    // An end of 0 means that the player has none. The second of the end itself still counts as
    // open.
    return own && own->since_create_end_ts > 0 && own->since_create_end_ts < now;
}
} // namespace

DaySpan::DaySpan(const Value& source) {
    if (!source.is_object()) throw std::invalid_argument("a time window is no object");
    std::string from, to;
    readEntries(source.get_object(), "start", from, "end", to);
    start = secondsOf(from);
    end = secondsOf(to);
}

int dayOfWeekInGame(std::int64_t timeStamp) {
    return DateTimeHelper::dayOfWeek(timeStamp + LocalSettingData::current()->timeZone);
}

void Theme::parse() {
    missionThemeType = static_cast<MissionThemeType>(type);
    using enum MissionThemeType;
    // The kinds left out keep the default window, which their validity check doesn't read.
    if (missionThemeType != None && missionThemeType != Normal && missionThemeType != Special)
        window = TimeWindow(unlessEmpty(valid_from), unlessEmpty(valid_to));
    extraDict = parseJsonObject(extra);
    validList = windowsOf(listAt(extraDict, "multi_valid_from_to"));
    readOptional(extraDict, "banner", bannerAssetKey);
    weekdaySpans = weekdaySpansOf(parseJson(valid_weekday_list));
}

bool Theme::isMissionThemeValid(const Theme& theme) {
    auto now = DateTimeHelper::getCurrentTimeStamp();
    using enum MissionThemeType;
    switch (theme.missionThemeType) {
    case Normal: return true;
    // Either is enough: the single weekday, or a span that is open now. A weekday of 0 matches no
    // day, as days run from 1 to 7.
    case Weekly: return dayOfWeekInGame(now) == theme.valid_weekday || openSpan(theme, now);
    case Special: return theme.activePeriod(now);
    case TimeLimit:
    case Special_Locked:
    case TimeLimit_Locked:
    case WorldBoss:
    case Tower:
    case Newbie:
    case Junior:
        // The player's own end overrules all windows; otherwise one open window is enough, be it a
        // further one or the main one.
        return !hasEndedForPlayer(theme, now) && (openWindow(theme.validList, now) || theme.window.contains(now));
    default: return false;
    }
}

std::int64_t Theme::getTimeRemained() const {
    auto now = DateTimeHelper::getCurrentTimeStamp();
    using enum MissionThemeType;
    switch (missionThemeType) {
    case TimeLimit:
    case WorldBoss:
    case Newbie:
    case Junior:
        // An open further window goes before the main one. Without an end it gives a huge number
        // instead of 0, which callers must recognise before they add to it, as endOf in
        // ThemeAccess does.
        if (auto* open = openWindow(validList, now))
            return (open->to ? open->to : std::numeric_limits<std::int64_t>::max()) - now;
        return window.to != 0 && window.contains(now) ? window.to - now : 0;
    case Weekly:
        // Counts to midnight in the game's zone without asking whether today is the weekday, so
        // the caller has to know that the theme is open.
        if (valid_weekday != 0)
            return DateTimeHelper::day - DateTimeHelper::timeOfDay(now + LocalSettingData::current()->timeZone);
        // Only spans for every day have a count-down; those of single weekdays give 0. With an end
        // of 12:00, at 11:30 UTC there are 1800 seconds left.
        if (auto* open = weekdaySpans.contains("0") ? openSpan(*this, now) : nullptr)
            return open->end - DateTimeHelper::timeOfDay(now);
        return 0;
    // Without a running period the end is 0 and the difference negative, hence the lower limit.
    case Special: return std::max<std::int64_t>(0, GetActivePeriodEndTime() - now);
    default: return 0;
    }
}

void Theme::SetSpecialPeriod(const std::vector<DaySpan>& periods) {
    // The periods are tied to the UTC day of this call, so they have to be set again after
    // midnight. A period whose end carries a day prefix reaches into the next day.
    auto now = DateTimeHelper::getCurrentTimeStamp(), midnight = now - DateTimeHelper::timeOfDay(now);
    _periodList.clear();
    for (auto& period : periods) {
        auto& window = _periodList.emplace_back();
        window.from = midnight + period.start;
        window.to = midnight + period.end;
    }
}

// The result points into the period list and is invalid once the periods are set again.
const TimeWindow* Theme::activePeriod(std::int64_t now) const {
    return openWindow(_periodList, now);
}

std::int64_t Theme::GetActivePeriodEndTime() const {
    auto* period = activePeriod(DateTimeHelper::getCurrentTimeStamp());
    return period ? period->to : 0;
}

std::vector<std::int64_t> Theme::GetRecentPeriodTime_Local_List() const {
    auto now = DateTimeHelper::getCurrentTimeStamp();
    std::vector<std::int64_t> times;
    // Periods that have begun are left out, and the others keep the order in which they were set,
    // which needn't be by time.
    for (auto& period : _periodList)
        if (period.from > now) times.push_back(period.from + DateTimeHelper::localServerTimeDiff());
    return times;
}
