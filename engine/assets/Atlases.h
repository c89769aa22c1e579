#pragma once
#include "engine/assets/Atlas.h"

#include <functional>

// The atlases in memory, by name. Who shows a sprite names its atlas and sprite; what nobody has drawn shows a quiet
// fallback.
class Atlases {
public:
    void add(std::shared_ptr<const Atlas> atlas);
    void remove(std::string_view name);
    std::shared_ptr<const Atlas> find(std::string_view name) const; // none if there is no such atlas

private:
    std::map<std::string, std::shared_ptr<const Atlas>, std::less<>> _atlases;
};
