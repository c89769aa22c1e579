#pragma once
#include <cstdint>

// The game's day begins at the server's hour. The first time that the lobby is open in a new day, the game starts anew.
// All times are the server's, in seconds.
std::int64_t startOfDay(std::int64_t now, std::int64_t timestampOffsetDailyReset);
// `dayStart` is that of the day in which the lobby was entered, `lastReload` 0 if there was none.
bool reloadIsDue(std::int64_t now, std::int64_t dayStart, std::int64_t lastReload);
