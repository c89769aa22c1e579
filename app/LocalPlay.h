#pragma once
#include "engine/scene/Routine.h"
#include "server/GameServer.h"

#include <filesystem>

class World;

// A game server on this machine, and what the game needs to reach it and to keep the player's files.
class LocalPlay {
public:
    LocalPlay(World& world, const std::filesystem::path& content, const std::filesystem::path& data);

    Routine enterStage(int map_id); // what follows the launch, as long as there is no title

private:
    GameServer _server;
};
