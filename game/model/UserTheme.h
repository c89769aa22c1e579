#pragma once
#include "engine/data/Value.h"
#include "game/core/DataModelBase.h"

#include <cstdint>
#include <memory>
#include <vector>

// What the server keeps of the player and a theme with a time or game limit
struct UserTheme : DataModelBase {
    int themeId = 0;
    std::int64_t since_create_end_ts = 0; // when it closes for this player; 0 or less for never
    int game_limit_daily = 0, game_count_daily = 0;
    FIELDS(UserTheme, DataModelBase, themeId, since_create_end_ts, game_limit_daily, game_count_daily)

    UserTheme() = default;
    explicit UserTheme(const Dict& source);
    static std::shared_ptr<const UserTheme> find(int themeId); // null if there is none
    std::int64_t getTimeRemained() const;                      // negative once it has closed, 0 if it never does
};

// A locked theme that the player has opened with a key
struct UserUnlockedTheme : DataModelBase {
    int themeId = 0;
    std::int64_t expiry_ts = 0; // when it locks again
    FIELDS(UserUnlockedTheme, DataModelBase, themeId, expiry_ts)
};

using UserThemeList = std::vector<std::shared_ptr<const UserTheme>>;
using UserUnlockedThemeList = std::vector<std::shared_ptr<const UserUnlockedTheme>>;
