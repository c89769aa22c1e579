#pragma once
#include "game/core/DataModelBase.h"

#include <memory>
#include <string>
#include <string_view>

// The definition of an item, a row of tbl_item
struct Item : DataModelBase {
    enum class ItemType {
        Chip = 1,
        Stone,
        Chest,
        Egg,
        ThemeKey,
        Material,
        SkillExpMaterial,
        CollectionMaterial,
        FreeSummonTicket,
        ActivitySummonTicket,
        RedempTicket
    };
    enum class ItemDisplay { Normal, Silver, Gold };

    int item_id = 0;
    std::string asset_key;
    int type = 0, subtype = 0;
    std::string name, description;
    int display_priority = 0; // order in lists and, for some types, the tier
    FIELDS(Item, DataModelBase, item_id, asset_key, type, subtype, name, description, display_priority)

    ItemType itemType() const { return static_cast<ItemType>(type); }
    ItemDisplay itemDisplay() const;

    static std::string_view getFrameName(const Item& item);
    static std::string_view getStoneBackgroundName(const Item& item);
    static std::string_view unknownChipSpriteName(int chipRate); // for a chip that isn't known yet
};
ENUMERATORS(Item::ItemType, Chip, Stone, Chest, Egg, ThemeKey, Material, SkillExpMaterial, CollectionMaterial,
            FreeSummonTicket, ActivitySummonTicket, RedempTicket)
ENUMERATORS(Item::ItemDisplay, Normal, Silver, Gold)

using ItemPtr = std::shared_ptr<const Item>;
