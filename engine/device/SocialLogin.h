#pragma once
#include "engine/scene/World.h"

#include <string>

// The player's account at a social network. A desktop has none: it is ready at once, and each login fails.
class SocialLogin {
public:
    virtual ~SocialLogin() = default;
    static SocialLogin& GetInstance() { return World::current().service<SocialLogin>(); }

    Signal<bool> gameShown; // false while a dialog of the network covers the game
    virtual bool initialised() const { return true; }
    virtual Routine initialise() { co_await nextFrame(); }
    virtual Routine logIn(bool& success) {
        co_await nextFrame();
        success = false;
    }
    virtual void logOut() {}
    virtual bool loggedIn() const { return false; }
    virtual std::string userId() const { return {}; }
    virtual std::string token() const { return {}; }
};
