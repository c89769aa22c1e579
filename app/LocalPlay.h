#pragma once
#include "engine/scene/Routine.h"
#include "server/GameServer.h"

#include <filesystem>

class World;

// A game server on this machine, and what the game needs to reach it and to keep the player's files.
class LocalPlay {
public:
    LocalPlay(World& world, const std::filesystem::path& content, const std::filesystem::path& data);

    // For whoever works on the battle: past launch, tutorial and lobby, with the account of these files.
    Routine enterStage(int map_id);

private:
    std::filesystem::path _content;
    GameServer _server;
};
