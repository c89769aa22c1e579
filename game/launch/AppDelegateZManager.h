#pragma once
#include "engine/base/Signal.h"
#include "engine/scene/World.h"

// What happens when the player leaves the game and comes back.
class AppDelegateZManager {
public:
    static AppDelegateZManager& GetInstance() { return World::current().service<AppDelegateZManager>(); }
    AppDelegateZManager();

    // Set by who sends the player to a page that changes his account, such as the card payment; when he is back the
    // account is read again, and then the screens hear of it.
    bool updateUserInfo = false;
    Signal<> userInfoUpdated;

private:
    Routine refreshAccount();
    static void onPause();
    std::optional<double> _coveredSpeed; // of the game's time, while a network's dialog covers the game
};
