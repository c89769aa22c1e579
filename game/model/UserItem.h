#pragma once
#include "engine/data/Value.h"
#include "game/model/Item.h"

#include <map>
#include <vector>

struct UserItem;
using UserItemPtr = std::shared_ptr<const UserItem>;
using UserItemList = std::vector<UserItemPtr>;

// A stack of items that the player owns
struct UserItem : DataModelBase {
    int userItemId = 0, itemId = 0, itemType = 0;
    int qty = 0;
    std::string extra;
    ItemPtr item; // null for an unknown definition
    FIELDS(UserItem, DataModelBase, userItemId, itemId, itemType, qty, extra, item)

    UserItem() = default;
    explicit UserItem(const Dict& source);
    static UserItemList list(); // the player's stacks
    // Takes items that the server has confirmed as spent from the player's stacks.
    static void removeItem(int itemId, int qty) { removeItems({{itemId, qty}}); }
    static void removeItems(const std::map<int, int>& spent);
};
