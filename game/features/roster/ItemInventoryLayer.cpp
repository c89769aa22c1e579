/*
 * Each toggle in tabs drives the page at the same index: one that goes on refills its page, and
 * Show() applies a requested tab before it refills the page whose toggle is on.
 */
#include "game/features/roster/ItemInventoryLayer.h"

COMPONENT(ItemInventoryLayer)
LOBBY_SCREEN(ItemInventoryLayer,
             {.backKey = BackKey::Home, .background = BGTag::StageMap, .backButton = false, .music = "#bgm_2"})

void ItemInventoryLayer::onCreated() {
    LobbyScreen::onCreated();
    for (std::size_t i = 0; i < tabs.size(); ++i)
        tabs[i]->changed.add([this, i] {
            if (tabs[i]->value()) pages[i]->show();
        });
}

void ItemInventoryLayer::init(const LayerInfo& info) {
    _wanted = valuesOf<ItemInventoryLayerInfo>(info).tabIdx;
}

void ItemInventoryLayer::Show() {
    // The exchange empties the request, so it counts for one showing only.
    if (auto tab = std::exchange(_wanted, {})) tabs.at(static_cast<std::size_t>(*tab))->set(true, false);
    LobbyScreen::Show();
    for (std::size_t i = 0; i < tabs.size(); ++i)
        if (tabs[i]->value()) pages[i]->show();
}
