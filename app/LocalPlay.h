#pragma once
#include "engine/scene/Routine.h"
#include "server/GameServer.h"

#include <chrono>
#include <filesystem>

class World;

// A game server on this machine, and what the game needs to reach it and to keep the player's files.
class LocalPlay {
public:
    // `later`: how much the server's clock is ahead of the device's, and with it the game's. A rich player is somebody
    // of his own, who owns everything.
    LocalPlay(World& world, const std::filesystem::path& content, const std::filesystem::path& data,
              std::chrono::seconds later, bool rich);

    // Walks on from the title by itself, through the home to a screen, a part of the story or a stage; 0: the next one
    // on the player's road. For pictures, and for whoever wants to be there at once.
    static Routine walkOn(int map_id, std::string screen, std::string phase);

private:
    GameServer _server;
};
