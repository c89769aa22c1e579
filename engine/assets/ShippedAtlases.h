#pragma once
#include "engine/assets/Atlas.h"

#include <functional>

// The atlases that ship with the game. Each is decoded when somebody first shows a picture of it, and leaves the memory
// with the scene in which it was shown.
class ShippedAtlases {
public:
    using Load = std::function<std::shared_ptr<const Atlas>()>;
    ShippedAtlases();
    void add(std::string name, Load load) { _all[std::move(name)] = {std::move(load)}; }
    void bring(std::string_view name);

private:
    struct Shipped {
        Load load;
        bool asked = false; // one that can't be read isn't tried again in this scene
    };
    void forgetUnused();
    std::map<std::string, Shipped, std::less<>> _all;
};
