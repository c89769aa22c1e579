/*
 * Fills the mission record from a reply's user_game_id and status.
 */
#include "game/model/UserGameStatus.h"

#include "game/model/Entries.h"

UserGameStatus::UserGameStatus(const Dict& source) {
    readEntries(source, "user_game_id", userGameId, "status", status);
}
