/*
 * Keeps the table that leads from a component's name to its type; constructors fill it, and the
 * first to take a name keeps it.
 */
#include "engine/scene/ComponentType.h"

#include "engine/base/Log.h"

#include <map>
#include <string>

namespace {
std::map<std::string, const ComponentType*, std::less<>>& types() {
    // Built on first use, since static registrations in other source files may run before this
    // file's own statics.
    static std::map<std::string, const ComponentType*, std::less<>> all;
    return all;
}
} // namespace

ComponentType::ComponentType(std::string_view name) {
    if (!types().emplace(name, this).second) logError("two component classes are called {}", name);
}

const ComponentType* ComponentType::find(std::string_view name) {
    auto found = types().find(name);
    return found == types().end() ? nullptr : found->second;
}
