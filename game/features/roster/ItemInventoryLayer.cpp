#include "game/features/roster/ItemInventoryLayer.h"

COMPONENT(ItemInventoryLayer)
LOBBY_SCREEN(ItemInventoryLayer,
             {.backKey = BackKey::Home, .background = BGTag::StageMap, .backButton = false, .music = "#bgm_2"})

void ItemInventoryLayer::init(const LayerInfo&) {
    for (std::size_t i = 0; i < tabs.size(); ++i)
        tabs[i]->changed.add([this, i] {
            if (tabs[i]->value()) pages[i]->show();
        });
}

void ItemInventoryLayer::Show() {
    LobbyScreen::Show();
    for (std::size_t i = 0; i < tabs.size(); ++i)
        if (tabs[i]->value()) pages[i]->show();
}
