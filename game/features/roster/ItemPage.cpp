/*
 * Fills a grid with icons for the owned stacks whose item type belongs to the page. A refill first
 * gives the old icons back to the pool, then stacks() finds the candidates, passes() narrows them
 * by the toggle that is on, and add() spawns an icon for each portion. show() clears the toggles
 * before it fills, so a page opens unfiltered.
 */
#include "game/features/roster/ItemPage.h"

#include "game/heroes/UI_ItemIconNode.h"
#include "game/model/LocalSettingData.h"
#include "game/ui/PoolHelper.h"

COMPONENT(ItemPage)

void ItemPage::onCreated() {
    for (auto& toggle : ui_toggle) toggle->changed.add([this] { fill(); });
}

void ItemPage::show() {
    for (auto& toggle : ui_toggle) toggle->set(false, false);
    fill();
}

std::vector<UserItemPtr> ItemPage::stacks() const {
    auto owned = UserItem::list();
    std::vector<UserItemPtr> found;
    for (auto& item : LocalSettingData::current()->itemList) {
        if (std::ranges::find(types, item->type) == types.end()) continue;
        auto stack = std::ranges::find(owned, item->item_id, [](auto& stack) { return stack->itemId; });
        if (stack != owned.end()) found.push_back(*stack);
    }
    return found;
}

bool ItemPage::passes(const Item& item) const {
    // The first toggle that is on decides, and with none on everything passes. With subtypes 1, 2,
    // 3 and lastTakesRest, the third toggle takes 3 and also 5.
    for (std::size_t i = 0; i < ui_toggle.size() && i < subtypes.size(); ++i)
        if (ui_toggle[i]->value())
            return item.subtype == subtypes[i] ||
                   (lastTakesRest && i + 1 == subtypes.size() && item.subtype > subtypes[i]);
    return true;
}

void ItemPage::fill() {
    PoolHelper::DespawnChildren(PoolType::UI, bGrid->object());
    int most = LocalSettingData::current()->maxInventoryLimit; // what one picture stands for
    for (auto& stack : stacks()) {
        if (!stack->item || !passes(*stack->item)) continue;
        int left = stack->qty;
        // With a limit of 99 a stack of 250 becomes 99, 99 and 52. A limit of zero or less skips
        // the loop and leaves one icon for the whole stack.
        for (; most > 0 && left > most; left -= most) add(stack, most);
        if (left > 0) add(stack, left);
    }
    emptyLabel->setActive(bGrid->object().children().empty());
    bGrid->Reposition();
    scrollView->toStart();
}

void ItemPage::add(const UserItemPtr& stack, int qty) {
    PoolHelper::Spawn<UI_ItemIconNode>(PoolType::UI, "UI_ItemIconNode", &bGrid->object()).init(stack->item, qty);
}
