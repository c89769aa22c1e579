/*
 * Reads the player's item stacks and takes spent items off them. removeItems works on a copy of
 * the stored list and publishes it once at the end, after all items are handled.
 */
#include "game/model/UserItem.h"

#include "engine/base/Log.h"
#include "game/core/InfoController.h"
#include "game/model/Entries.h"
#include "game/model/LocalSettingData.h"
#include "game/net/AnswerOrder.h"

#include <algorithm>

UserItem::UserItem(const Dict& source) {
    readEntries(source, "user_item_id", userItemId, "item_id", itemId, "item_type", itemType, "qty", qty, "extra",
                extra);
    item = LocalSettingData::current()->itemList.find(itemId);
}

UserItemList UserItem::list() {
    auto stacks = InfoController::GetInstance().getInstanceInfo<UserItemList>();
    return stacks ? *stacks : UserItemList();
}

void UserItem::removeItems(const std::map<int, int>& spent) {
    auto stacks = list();
    for (auto [itemId, qty] : spent) {
        // The stack is searched anew for each item, since an erase in an earlier round makes old
        // iterators invalid. Only the first stack of an item is reduced.
        auto stack = std::ranges::find(stacks, itemId, &UserItem::itemId);
        if (stack == stacks.end()) {
            logError("Remove non-existing Item {} with qty {}", itemId, qty);
            continue;
        }
        if (AnswerOrder::GetInstance().isLate("item", (*stack)->userItemId)) continue; // it is taken off already
        auto left = std::make_shared<UserItem>(**stack);
        left->qty -= qty;
        // An empty stack leaves the list: of 5 items, spending 3 keeps a stack of 2, spending 5
        // removes it.
        if (left->qty < 1)
            stacks.erase(stack);
        else
            *stack = std::move(left);
    }
    InfoController::GetInstance().setInstanceInfo(std::move(stacks));
}
