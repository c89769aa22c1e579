/*
 * Walks the tree depth first in child order and skips each inactive child with all below it, so
 * only active objects can match.
 */
#include "engine/scene/FindActive.h"

Object* findActive(const Object& above, std::string_view path) {
    auto slash = path.find('/');
    for (auto& child : above.children()) {
        if (!child->active()) continue;
        if (child->name == path.substr(0, slash)) {
            if (slash == path.npos) return child.get();
            if (auto* found = findActive(*child, path.substr(slash + 1))) return found;
        }
        if (auto* found = findActive(*child, path)) return found;
    }
    return nullptr;
}
