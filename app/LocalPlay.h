#pragma once
#include "engine/scene/Routine.h"
#include "server/GameServer.h"

#include <chrono>
#include <filesystem>

class World;

// A game server on this machine, and what the game needs to reach it and to keep the player's files.
class LocalPlay {
public:
    // `later`: how much the server's clock is ahead of the device's, and with it the game's
    LocalPlay(World& world, const std::filesystem::path& content, const std::filesystem::path& data,
              std::chrono::seconds later);

    // What follows the launch, as long as there is no title and no lobby: the mission that was interrupted, or else a
    // stage. 0: the next one on the player's road.
    Routine play(int map_id);

private:
    GameServer _server;
};
