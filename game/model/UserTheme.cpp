/*
 * Reads the player's limits for a theme, finds them by theme id in the stored list and tells how
 * long the theme stays open.
 */
#include "game/model/UserTheme.h"

#include "game/core/DateTimeHelper.h"
#include "game/core/InfoController.h"
#include "game/model/Entries.h"

#include <algorithm>

UserTheme::UserTheme(const Dict& source) {
    readEntries(source, "theme_id", themeId, "since_create_end_ts", since_create_end_ts, "game_limit_daily",
                game_limit_daily, "game_count_daily", game_count_daily);
}

std::shared_ptr<const UserTheme> UserTheme::find(int themeId) {
    auto themes = InfoController::GetInstance().getInstanceInfo<UserThemeList>();
    if (!themes) return nullptr;
    auto found = std::ranges::find(*themes, themeId, &UserTheme::themeId);
    return found == themes->end() ? nullptr : *found;
}

std::int64_t UserTheme::getTimeRemained() const {
    // Without the check, a theme that never closes would seem to have closed long ago. An end of
    // 1000 gives 100 at time 900 and -200 at 1200.
    return since_create_end_ts > 0 ? since_create_end_ts - DateTimeHelper::getCurrentTimeStamp() : 0;
}
