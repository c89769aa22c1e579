#pragma once
#include "engine/scene/World.h"

// What title and lobby need of the tutorial. As it stands, a new player gets what it would have brought him, and counts
// as having played it.
class Tutorial {
public:
    virtual ~Tutorial() = default;
    static Tutorial& GetInstance() { return World::current().service<Tutorial>(); }

    // From the title, for a new account or one that hasn't finished it. False if the player has to try again.
    virtual Returning<bool> begin();
    // The rest of it is a tour through the lobby. It may go on for long; the lobby waits only for its first step.
    virtual Routine joinLobby();
    Signal<> onTutorialCompleted;
};
