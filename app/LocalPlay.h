#pragma once
#include "engine/scene/Routine.h"
#include "server/GameServer.h"

#include <chrono>
#include <filesystem>
#include <string>

class World;

std::string languageOfMachine(); // one of those that the game has

// A game server on this machine, and what the game needs to reach it and to keep the player's files.
class LocalPlay {
public:
    // `later`: how much the server's clock is ahead of the device's, and with it the game's. A rich player is somebody
    // of his own, who owns everything.
    LocalPlay(World& world, const std::filesystem::path& content, const std::filesystem::path& data,
              std::chrono::seconds later, bool rich);

    // Where to go: a screen, a part of the story, or a stage; 0 is the next one on the player's road.
    struct Destination {
        std::string screen, phase, lesson;
        int stage = 0;
        bool onMap = false; // over which the stage's districts are walked
        bool named() const { return stage || onMap || !screen.empty() || !phase.empty() || !lesson.empty(); }
    };
    // Walks on from the title by itself, through the home. For pictures, and for whoever wants to be there at once.
    static Routine walkOn(Destination to);

private:
    GameServer _server;
};
