#pragma once
#include "engine/base/Signal.h"
#include "engine/scene/Object.h"
#include "engine/scene/Routine.h"

#include <functional>
#include <map>
#include <memory>
#include <string>

// The scenes of the game, each an object under the world's root that takes along whatever was made below it. What
// stands beside them under the root stays.
class Scenes {
public:
    // How a scene is built into its new object; without one, the template of its name is.
    void define(std::string name, std::function<void(Object&)> build) { _builders[std::move(name)] = std::move(build); }

    struct Load {
        std::string name;
        bool additive = false;
        bool allowActivation = true; // the load stops at 0.9 until then
        float progress = 0;
        bool done = false, canceled = false;
        WaitList waiters; // done or canceled
    };
    // Replaces all scenes, or joins them. A newer load that replaces all cancels an older one.
    std::shared_ptr<Load> load(std::string name, bool additive = false);
    std::shared_ptr<Load> loading() const { return _loading; }

    const std::string& current() const { return _current; }
    Object* root() const { return _root; } // of the current scene

    Signal<const std::string&> loaded;    // after the new scene was built
    Signal<const std::string&> unloading; // before the old one goes

private:
    Routine run(std::shared_ptr<Load> load);
    Object& build(const std::string& name);

    std::map<std::string, std::function<void(Object&)>> _builders;
    std::shared_ptr<Load> _loading;
    std::string _current;
    Ref<Object> _root;
    std::vector<Ref<Object>> _all;
};
