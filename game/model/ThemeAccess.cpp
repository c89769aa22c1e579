/*
 * Settles whether the player may enter a land by asking in turn for a running unlock, the opening
 * time, the need for a key and the player's progress; the first that decides ends the search. The
 * lookups draw on two sources: special themes are copies made from the day's mission with their
 * periods set, and the others are shared rows of the static table.
 */
#include "game/model/ThemeAccess.h"

#include "game/core/InfoController.h"
#include "game/core/JsonText.h"
#include "game/model/Entries.h"
#include "game/model/LocalSettingData.h"
#include "game/model/ThemeBonus.h"
#include "game/model/ThemeHelper.h"
#include "game/model/UserItem.h"
#include "game/model/UserTheme.h"
#include "game/net/ReplyOutcome.h"
#include "game/net/ServerConnection.h"

#include <algorithm>

namespace {
std::shared_ptr<const UserUnlockedTheme> unlockRecord(int theme_id) {
    auto records = InfoController::GetInstance().getInstanceInfo<UserUnlockedThemeList>();
    if (!records) return nullptr;
    auto found = std::ranges::find(*records, theme_id, &UserUnlockedTheme::themeId);
    return found == records->end() ? nullptr : *found;
}

// The sooner of the land's own end and the player's
std::int64_t endOf(const Theme& theme, std::int64_t now) {
    constexpr std::int64_t endless = 100LL * 365 * DateTimeHelper::day; // what has no end is open for longer
    std::int64_t left = theme.getTimeRemained();
    // A window without an end reports nearly the largest number there is. Taken as no end here, it
    // also can't overflow the sum below.
    if (left > endless) left = 0;
    auto own = UserTheme::find(theme.theme_id);
    std::int64_t ownLeft = own ? own->getTimeRemained() : 0;
    // The player's end counts if it is sooner or the land has none: 3600 seconds for the land and
    // 600 for the player give now + 601.
    if (ownLeft > 0 && (left <= 0 || ownLeft < left)) left = ownLeft;
    return left > 0 ? now + left + 1 : 0; // its last second belongs to it
}

bool isForThisVersion(const Theme& theme) {
    // The lowest version is included and the fade-out version is not: from 1.2 to 1.5 means 1.2 up
    // to just before 1.5.
    auto version = ServerConnection::appVersion;
    return (theme.min_app_ver.empty() || !isOlderVersion(version, theme.min_app_ver)) &&
           (theme.fadeout_app_ver.empty() || isOlderVersion(version, theme.fadeout_app_ver));
}
} // namespace

ThemeAccess::ThemeAccess(const Theme& theme) {
    auto now = DateTimeHelper::getCurrentTimeStamp();
    // Has to come before the other checks: a land that was unlocked stays open until its expiry,
    // even if its window has closed meanwhile, and would otherwise be reported as locked again.
    if (auto unlocked = unlockRecord(theme.theme_id); unlocked && unlocked->expiry_ts > now) {
        state = State::Open;
        until = unlocked->expiry_ts;
        return;
    }
    if (!Theme::isMissionThemeValid(theme)) return;
    if (theme.needsKey()) {
        state = State::Locked;
        return;
    }
    state = ThemeHelper::checkThemeAvailable(theme.theme_id) ? State::Open : State::NotReached;
    // A land not reached yet gets no count-down, though its time may be running.
    if (isOpen()) until = endOf(theme, now);
}

ThemeKey ThemeKey::of(const Theme& theme) {
    ThemeKey key;
    Dict price = parseJsonObject(theme.unlock_requirement);
    // The last item counts if there are several; without one, both numbers stay 0.
    for (auto& [item, count] : objectAt(price, "item"))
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
    // Asked first because only these copies carry today's periods; the table's row of a special
    // theme has none and would seem closed.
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
        // The version limits are checked for normal themes alone.
        for (auto& theme : LocalSettingData::current()->themeList)
            if (theme->missionThemeType == kind && (kind != MissionThemeType::Normal || isForThisVersion(*theme)))
                themes.push_back(theme);
    }
    // A stable sort, so themes of equal order stay in the sequence of the kinds asked for, and
    // within a kind in that of their source.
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
