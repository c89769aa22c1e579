#pragma once
#include "game/features/roster/ItemPage.h"
#include "game/hub/LobbyScreen.h"

// The player's bag, a page for each kind of things
class ItemInventoryLayer : public LobbyScreen {
public:
    struct ItemInventoryLayerInfo : LayerInfo {
        int tabIdx = 0;
        FIELDS(ItemInventoryLayerInfo, NoFields, tabIdx)
    };
    void init(const LayerInfo& info) override;
    void Show() override;

    std::vector<Ref<Toggle>> tabs;
    std::vector<Ref<ItemPage>> pages;
    FIELDS(ItemInventoryLayer, LobbyScreen, tabs, pages)

protected:
    void onCreated() override;

private:
    std::optional<int> _wanted; // the tab for the next showing; else he finds the one that he left
};
