/*
 * Decides whether a land is open to the player and until when, and finds lands and their stages. A
 * ThemeAccess weighs the player's unlock record first, then the land's validity, its need of a key
 * and its requirements. The Themes functions draw on two sources: special lands come from
 * InfoController, the others from LocalSettingData. Nothing is cached here, so an answer holds for
 * the moment of the call.
 */
#include "game/features/missions/ThemeAccess.h"

#include "game/core/InfoController.h"
#include "game/core/JsonText.h"
#include "game/core/UserDefaultZManager.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/Entries.h"
#include "game/model/LocalSettingData.h"
#include "game/model/ThemeBonus.h"
#include "game/model/ThemeHelper.h"
#include "game/model/UserItem.h"
#include "game/model/UserTheme.h"
#include "game/net/ServerConnection.h"

#include <algorithm>

namespace {
// A record is returned even when it has run out; callers compare expiry_ts themselves. Null means
// no list or no record.
std::shared_ptr<const UserUnlockedTheme> unlockRecord(int theme_id) {
    auto records = InfoController::GetInstance().getInstanceInfo<UserUnlockedThemeList>();
    if (!records) return nullptr;
    auto found = std::ranges::find(*records, theme_id, &UserUnlockedTheme::themeId);
    return found == records->end() ? nullptr : *found;
}

bool needsKey(MissionThemeType kind) {
    return kind == MissionThemeType::TimeLimit_Locked || kind == MissionThemeType::Special_Locked;
}

// The sooner of the land's own end and the player's
std::int64_t endOf(const Theme& theme, std::int64_t now) {
    constexpr std::int64_t endless = 100LL * 365 * DateTimeHelper::day; // what has no end is open for longer
    std::int64_t left = theme.getTimeRemained();
    if (left > endless) left = 0;
    auto own = UserTheme::find(theme.theme_id);
    std::int64_t ownLeft = own ? own->getTimeRemained() : 0;
    // With 5 days left for the land and 2 for the player, the result is now plus 2 days. A
    // player's time of 0 or less doesn't count, and 0 comes back when neither sets an end.
    if (ownLeft > 0 && (left <= 0 || ownLeft < left)) left = ownLeft;
    return left > 0 ? now + left : 0;
}

// Versions such as 1.10.2 go by their numbers.
std::vector<int> versionOf(std::string_view text) {
    // "1.10.2" gives {1, 10, 2}. Zeros at the end are dropped, so "1.2.0" equals "1.2"; characters
    // other than digits and dots are skipped, and an empty text gives {0}.
    std::vector<int> numbers{0};
    for (char letter : text) {
        if (letter == '.')
            numbers.push_back(0);
        else if (letter >= '0' && letter <= '9')
            numbers.back() = numbers.back() * 10 + (letter - '0');
    }
    while (numbers.size() > 1 && numbers.back() == 0) numbers.pop_back();
    return numbers;
}
// The lower bound is included, the upper one is not: version 1.10 meets a minimum of 1.9, but a
// fadeout of 1.10 already shuts it out.
bool isInThisVersion(const Theme& theme) {
    auto mine = versionOf(ServerConnection::appVersion);
    return (theme.min_app_ver.empty() || versionOf(theme.min_app_ver) <= mine) &&
           (theme.fadeout_app_ver.empty() || versionOf(theme.fadeout_app_ver) > mine);
}
} // namespace

ThemeAccess::ThemeAccess(const Theme& theme) {
    auto now = DateTimeHelper::getCurrentTimeStamp();
    // A record still running opens the land before validity and lock are looked at. One that has
    // run out falls through to the checks below.
    if (auto unlocked = unlockRecord(theme.theme_id); unlocked && unlocked->expiry_ts > now) {
        state = State::Open;
        until = unlocked->expiry_ts;
        return;
    }
    if (!Theme::isMissionThemeValid(theme)) return;
    if (needsKey(theme.missionThemeType)) {
        state = State::Locked;
        return;
    }
    state = ThemeHelper::checkThemeAvailable(theme.theme_id) ? State::Open : State::NotReached;
    if (isOpen()) until = endOf(theme, now);
}

ThemeKey ThemeKey::of(const Theme& theme) {
    ThemeKey key;
    // {"item": {"12": 3}} gives item 12 and a need of 3. Each further entry overwrites the one
    // before.
    for (auto& [item, count] : objectAt(parseJsonObject(theme.unlock_requirement), "item"))
        key = {ObjectExtensions::ToInt(Value(item)), ObjectExtensions::ToInt(count)};
    return key;
}

int ThemeKey::owned(int item_id) {
    int count = 0;
    for (auto& stack : UserItem::list())
        if (stack->itemId == item_id) count += stack->qty;
    return count;
}

ThemePtr Themes::find(int theme_id) {
    // A match here ends the search, so a special land wins over a listed one with the same id.
    if (auto special = InfoController::GetInstance().getInstanceInfo<SpecialMission>())
        for (std::size_t i = 0; i < special->themeListCount(); ++i)
            if (special->theme_id_list[i] == theme_id) return special->GetTheme(i);
    return LocalSettingData::current()->themeList.find(theme_id);
}

std::vector<ThemePtr> Themes::ofKinds(std::span<const MissionThemeType> kinds) {
    std::vector<ThemePtr> themes;
    for (auto kind : kinds) {
        if (kind == MissionThemeType::Special) {
            if (auto special = InfoController::GetInstance().getInstanceInfo<SpecialMission>())
                for (std::size_t i = 0; i < special->themeListCount(); ++i)
                    if (auto theme = special->GetTheme(i)) themes.push_back(theme);
            continue;
        }
        for (auto& theme : LocalSettingData::current()->themeList)
            if (theme->missionThemeType == kind) themes.push_back(theme);
    }
    // The sort is stable, so lands of equal order stay in the sequence of the kinds asked for.
    std::ranges::stable_sort(themes, {}, [](auto& theme) { return theme->order; });
    return themes;
}

std::vector<MapDataPtr> Themes::stages(int theme_id, int difficulty) {
    std::vector<MapDataPtr> stages;
    for (auto& map : LocalSettingData::current()->mapList)
        if (map->theme_id == theme_id && map->difficulty == difficulty) stages.push_back(map);
    std::ranges::sort(stages, {}, [](auto& map) { return map->map_id; });
    return stages;
}

MapDataPtr Themes::stageAfter(const MapData& map) {
    auto own = stages(map.theme_id, 1);
    // Of stages 101, 102 and 103, 103 follows 102; after 103 the search goes on in the Normal land
    // whose order is one higher.
    auto later = std::ranges::find_if(own, [&](auto& stage) { return stage->map_id > map.map_id; });
    if (later != own.end()) return *later;
    auto& themes = LocalSettingData::current()->themeList;
    auto theme = themes.find(map.theme_id);
    if (!theme || theme->missionThemeType != MissionThemeType::Normal || theme->order <= 0) return nullptr;
    for (auto& next : themes)
        if (next->missionThemeType == MissionThemeType::Normal && next->order == theme->order + 1 &&
            isInThisVersion(*next)) {
            // The first land that fits decides: if it isn't available, no other is tried.
            if (!ThemeHelper::checkThemeAvailable(next->theme_id)) return nullptr;
            auto first = stages(next->theme_id, 1);
            return first.empty() ? nullptr : first.front();
        }
    return nullptr;
}

bool Themes::isPlayable(int theme_id) {
    auto theme = find(theme_id);
    if (!theme) return false;
    auto now = DateTimeHelper::getCurrentTimeStamp();
    auto unlocked = unlockRecord(theme_id);
    // An unlock record takes the place of the validity check.
    if (unlocked ? unlocked->expiry_ts <= now : !Theme::isMissionThemeValid(*theme)) return false;
    auto& hub = LobbySceneController::GetInstance();
    using enum MissionThemeType;
    switch (theme->missionThemeType) {
    case Normal: return true;
    case Special_Locked:
    case TimeLimit_Locked: return hub.isFeatureUnlocked("locked_theme");
    case Weekly:
    case Special:
    case TimeLimit: return hub.isFeatureUnlocked("special_mission");
    case Tower: {
        // StageLayer saves this when it fetches the tower's progress; 0 or less counts as no end.
        auto end = UserDefaultZManager::GetInstance().Load<std::int64_t>("towerEndTs", FileType::GlobalDefault);
        return end <= 0 || end >= now;
    }
    default: return false;
    }
}
