#pragma once
#include "engine/scene/World.h"

#include <map>
#include <string>

// The player's account at a social network. A desktop has none: it is ready at once, and each login fails.
class SocialLogin {
public:
    virtual ~SocialLogin() = default;
    static SocialLogin& GetInstance() { return World::current().service<SocialLogin>(); }

    Signal<bool> gameShown; // false while a dialog of the network covers the game
    virtual bool exists() const { return false; }
    virtual bool initialised() const { return true; }
    virtual Routine initialise() { co_await nextFrame(); }
    virtual Returning<bool> logIn() {
        co_await nextFrame();
        co_return false;
    }
    virtual void logOut() {}
    virtual bool loggedIn() const { return false; }
    virtual std::string userId() const { return {}; }
    virtual std::string token() const { return {}; }

    struct Answer {
        std::string error, text; // both JSON
    };
    // A call of the network's own service, with a method of HTTP
    virtual Returning<Answer> call(std::string /*method*/, std::string /*endpoint*/,
                                   std::map<std::string, std::string> /*form*/) {
        co_await nextFrame();
        co_return {};
    }
};
