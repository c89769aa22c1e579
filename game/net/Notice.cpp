/*
 * Reads the counters and flags from a reply's short keys, each on its own, so that one bad value
 * doesn't cost the others.
 */
#include "game/net/Notice.h"

#include "engine/base/Log.h"
#include "game/core/ObjectExtensions.h"

#include <stdexcept>

Notice::Notice(const Dict& source) {
    auto read = [&](std::string_view key, int& counter) {
        auto* value = source.if_contains(key);
        // Missing or null leaves the member at its initial 0.
        if (!value || value->is_null()) return;
        try {
            counter = ObjectExtensions::ToInt(*value);
        } catch (const std::invalid_argument& error) {
            logError("notice {}: {}", key, error.what());
        }
    };
    auto readFlag = [&](std::string_view key, int& flag) { // any other number than 1 says nothing
        read(key, flag);
        if (flag != 1) flag = 0;
    };
    readFlag("m", messageAvailable);
    readFlag("a", achieveAvailable);
    readFlag("q", dailyMissionAvailable);
    readFlag("w", weeklyMissionAvailable);
    readFlag("n", newbieMissionAvailable);
    read("c", starInvitationCount);
    readFlag("f", FriendRequestAvailable);
    read("g", CurrentGoddessMissionId);
    readFlag("ug", goddessMissionAvailable);
}
