#include "engine/assets/Atlases.h"

void Atlases::remove(std::string_view name) {
    if (auto found = _atlases.find(name); found != _atlases.end()) _atlases.erase(found);
}

std::shared_ptr<const Atlas> Atlases::find(std::string_view name) const {
    auto found = _atlases.find(name);
    return found == _atlases.end() ? nullptr : found->second;
}
