#include "game/hub/LobbyScreen.h"

// Crystals on a screen of their own, where the top bar leads to
class BuyZephraAnLayer final : public LobbyScreen {
public:
    struct BuyZephraAnLayerInfo : LayerInfo {};
    void init(const LayerInfo&) override {}
    void Show() override {
        LobbyScreen::Show();
        list->setActive(true); // only now, or it would ask the server twice
    }
    Ref<Object> list;
    FIELDS(BuyZephraAnLayer, LobbyScreen, list)
};
COMPONENT(BuyZephraAnLayer)
LOBBY_SCREEN(BuyZephraAnLayer, {.background = BGTag::StageMap})
