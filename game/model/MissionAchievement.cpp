/*
 * Fills a bonus goal from an entry of a reply; the ids of theme and stage come from the caller.
 */
#include "game/model/MissionAchievement.h"

#include "game/model/Entries.h"

MissionAchievement::MissionAchievement(const Dict& source, int theme_id, int map_id)
    : theme_id(theme_id),
      map_id(map_id) {
    readEntries(source, "achievement_id", id, "name", name, "description", description, "step", step, "progress",
                progress, "unlocked", unlocked, "reward", reward, "claimed", claimed);
}
