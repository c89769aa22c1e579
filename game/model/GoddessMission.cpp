/*
 * Unpacks a mission's reward from its JSON text and sorts the player's completed missions by
 * whether they are claimed.
 */
#include "game/model/GoddessMission.h"

#include "game/core/JsonText.h"
#include "game/model/Entries.h"

void GoddessMissionData::parse() {
    rewardGained = Reward(parseJsonObject(reward));
}

UserGoddessMissionInfo::UserGoddessMissionInfo(const Dict& source) {
    readOptional(source, "current", currentMissionId);
    for (auto& mission : listAt(source, "completed")) {
        int id = 0;
        bool claimed = false;
        if (!mission.is_object()) continue;
        // An entry without an id throws, while one without the flag counts as not yet claimed.
        readEntries(mission.get_object(), "id", id);
        readOptional(mission.get_object(), "claimed", claimed);
        (claimed ? claimedMissionIdList : notClaimedMissionIdList).push_back(id);
    }
}
