#pragma once
#include "engine/scene/World.h"

#include <map>
#include <optional>
#include <string>

// Messages that the system shows at their time, also when the game isn't running. As it stands, they are kept in a list
// and never shown.
class Notifications {
public:
    struct Scheduled {
        std::string title, message;
        Clock::Date at;
    };
    virtual ~Notifications() = default;
    static Notifications& GetInstance() { return World::current().service<Notifications>(); }

    virtual int schedule(const std::string& title, const std::string& message, int delay) { // seconds, or past; its id
        scheduled[++_last] = {title, message, World::current().clock.now() + std::chrono::seconds(delay)};
        return _last;
    }
    virtual void cancel(int id) { scheduled.erase(id); }
    bool fired(int id) const { return scheduled.at(id).at <= World::current().clock.now(); }
    virtual std::optional<int> launchedBy() { return {}; }          // the one that the player tapped to come here
    virtual Returning<std::string> registerForPush() { return {}; } // its token; empty without a push service

    std::map<int, Scheduled> scheduled;

private:
    int _last = 0;
};
