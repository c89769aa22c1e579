#pragma once
#include "engine/scene/World.h"

#include <string>

struct Picture;

// What the game asks of the system around it. As it stands, nobody is there to answer but to say yes, as in a test; the
// window brings a desktop's.
class System {
public:
    virtual ~System() = default;
    static System& GetInstance() { return World::current().service<System>(); }

    virtual void openPage(const std::string& /*address*/) {} // in the system's browser
    virtual void quit() {}
    virtual void share(const Picture&, const std::string& /*text*/, const std::string& /*application*/) {}

    // The right to write the player's files
    virtual bool mayStore() { return true; }
    virtual Returning<bool> askToStore() {
        co_await nextFrame();
        co_return mayStore();
    }
    virtual bool shouldExplainStorage() { return false; }
    virtual void openAppSettings() {}
};
