/*
 * Chooses the frame, background and display tier of an item from its type and either its subtype
 * or its display_priority. Which of the two counts depends on the type, and the frames don't
 * always follow the tier.
 */
#include "game/model/Item.h"

Item::ItemDisplay Item::itemDisplay() const {
    using enum ItemDisplay;
    auto tier = [](int value, int silver, int gold) {
        // Gold is tested first, since a value that reaches it also passes the silver bound: a Chip
        // of subtype 4 is Gold, one of 3 Silver.
        return value >= gold ? Gold : value >= silver ? Silver : Normal;
    };
    switch (itemType()) {
    case ItemType::Chip: return tier(subtype, 3, 4);
    case ItemType::Stone: return tier(display_priority, 3, 5);
    case ItemType::Chest: return tier(subtype, 2, 3);
    case ItemType::ThemeKey: return subtype < 2 ? Silver : Gold;
    case ItemType::Material: // the one of priority 4 has the best frame all the same
        return display_priority == 2 ? Silver : display_priority == 3 ? Gold : Normal;
    default: return Normal;
    }
}

std::string_view Item::getFrameName(const Item& item) {
    constexpr std::string_view frames[] = {"CharacterFram001", "CharacterFram002", "CharacterFram003",
                                           "CharacterFram004"};
    int priority = item.display_priority;
    switch (item.itemType()) {
    // Finer than the tier: priorities 3 and 4 are both Silver but get different frames.
    case ItemType::Stone: return frames[priority > 4 ? 3 : priority == 4 ? 2 : priority == 3 ? 1 : 0];
    case ItemType::ThemeKey: return frames[static_cast<int>(item.itemDisplay())];
    // Priorities 2, 3 and 4 take the second to fourth frame, others the first.
    case ItemType::Material: return frames[2 <= priority && priority <= 4 ? priority - 1 : 0];
    case ItemType::SkillExpMaterial:
    case ItemType::CollectionMaterial: return frames[2];
    default: return "low_frame_3_front";
    }
}

std::string_view Item::getStoneBackgroundName(const Item& item) {
    // Chips have no background, so they leave before the fallback for other types.
    if (item.itemType() == ItemType::Chip) return "";
    if (item.itemType() != ItemType::Stone || item.itemDisplay() == ItemDisplay::Normal) return "low_frame_1_back";
    return item.itemDisplay() == ItemDisplay::Silver ? "low_frame_2_back" : "low_frame_3_back";
}

std::string_view Item::unknownChipSpriteName(int chipRate) {
    return chipRate > 3 ? "reward_chip_gold" : chipRate == 3 ? "reward_chip_silver" : "reward_chip";
}
