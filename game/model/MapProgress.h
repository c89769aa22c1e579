#pragma once
#include "engine/data/Value.h"
#include "game/core/DataModelBase.h"

// How often the player has finished a stage
struct MapProgress : DataModelBase {
    int mapId = 0, mapFinishCount = 0;
    FIELDS(MapProgress, DataModelBase, mapId, mapFinishCount)

    MapProgress() = default;
    explicit MapProgress(const Dict& source);
};
