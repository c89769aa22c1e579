#include "game/net/Notice.h"

#include "engine/base/Log.h"
#include "game/core/ObjectExtensions.h"

#include <stdexcept>

Notice::Notice(const Dict& source) {
    auto read = [&](std::string_view key, int& counter) {
        auto* value = source.if_contains(key);
        if (!value || value->is_null()) return;
        try {
            counter = ObjectExtensions::ToInt(*value);
        } catch (const std::invalid_argument& error) {
            logError("notice {}: {}", key, error.what());
        }
    };
    read("m", messageAvailable);
    read("a", achieveAvailable);
    read("q", dailyMissionAvailable);
    read("w", weeklyMissionAvailable);
    read("n", newbieMissionAvailable);
    read("c", starInvitationCount);
    read("f", FriendRequestAvailable);
    read("g", CurrentGoddessMissionId);
    read("ug", goddessMissionAvailable);
}
