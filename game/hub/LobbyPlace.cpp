/*
 * Static LobbyWidget objects register a template under a place's name, and a place, once created,
 * makes the templates registered under its own object's name.
 */
#include "game/hub/LobbyPlace.h"

#include "engine/scene/World.h"
#include "engine/template/Templates.h"

#include <map>

COMPONENT(LobbyPlace)

namespace {
std::multimap<std::string_view, std::string_view>& widgets() {
    // Built on first use, so static initialisers in other source files can register in whatever
    // order they run.
    static std::multimap<std::string_view, std::string_view> all;
    return all;
}
} // namespace

LobbyWidget::LobbyWidget(std::string_view place, std::string_view widget) {
    widgets().emplace(place, widget);
}

void LobbyPlace::onCreated() {
    auto [first, last] = widgets().equal_range(object().name);
    for (; first != last; ++first) world().service<Templates>().create(first->second, object());
}
