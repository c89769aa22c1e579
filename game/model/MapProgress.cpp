/*
 * Reads a stage's finish count from an entry of a reply.
 */
#include "game/model/MapProgress.h"

#include "game/model/Entries.h"

MapProgress::MapProgress(const Dict& source) {
    readOptional(source, "map_id", mapId, "map_finish_count", mapFinishCount);
}
