#include "game/hub/LobbyScreen.h"

#include <map>

namespace {
std::map<std::string_view, const ScreenType*>& types() {
    static std::map<std::string_view, const ScreenType*> all;
    return all;
}
} // namespace

ScreenType::ScreenType(std::string_view name, const ScreenRules& rules, decltype(info) info)
    : name(name),
      rules(rules),
      info(info) {
    types()[name] = this;
}
const ScreenType* ScreenType::find(std::string_view name) {
    auto found = types().find(name);
    return found == types().end() ? nullptr : found->second;
}
std::vector<const ScreenType*> ScreenType::all() {
    std::vector<const ScreenType*> all;
    for (auto& [name, type] : types()) all.push_back(type);
    return all;
}

const ScreenRules& LobbyScreen::rules() const {
    static const ScreenRules standard;
    auto* type = ScreenType::find(object().name);
    return type ? type->rules : standard;
}
