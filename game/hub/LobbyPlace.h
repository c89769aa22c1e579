#pragma once
#include "engine/scene/ComponentType.h"

// A place on the home, on a bar or in the hero popup for another feature's widget. That feature says in its own source
// file what stands there, and the place makes it, without knowing what it is:
//
//     LOBBY_WIDGET(loginBonus, UI_LoginBonus)      // the place's name, and the widget's template
//
// Any node becomes one with "lobbyPlace": {}.
class LobbyPlace : public Component {
public:
    FIELDS(LobbyPlace, NoFields)

protected:
    void onCreated() override;
};

struct LobbyWidget {
    LobbyWidget(std::string_view place, std::string_view widget);
};
#define LOBBY_WIDGET(place, widget) static const LobbyWidget lobbyWidget##widget(#place, #widget);
