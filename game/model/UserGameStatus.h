#pragma once
#include "engine/data/Value.h"
#include "game/core/DataModelBase.h"

// The player's last mission as the server knows it: one that has only started may be resumed.
struct UserGameStatus : DataModelBase {
    enum class Status { Started, Ended_Normally, Ended_Abnormally };
    int userGameId = 0;
    Status status{};
    FIELDS(UserGameStatus, DataModelBase, userGameId, status)

    UserGameStatus() = default;
    explicit UserGameStatus(const Dict& source);
};
ENUMERATORS(UserGameStatus::Status, Started, Ended_Normally, Ended_Abnormally)
