#include "engine/assets/Atlases.h"

#include "engine/assets/AssetSource.h"

void Atlases::remove(std::string_view name) {
    if (auto found = _atlases.find(name); found != _atlases.end()) _atlases.erase(found);
}

std::shared_ptr<const Atlas> Atlases::find(std::string_view name) const {
    return findOrBring(_atlases, name);
}
