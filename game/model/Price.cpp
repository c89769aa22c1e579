/*
 * Does the sums on costs: reads a price, gathers what the player owns, multiplies it and works out
 * what he lacks. The four balances mostly go through one table of member pointers, while items are
 * kept by id in a map.
 */
#include "game/model/Price.h"

#include "game/model/Entries.h"
#include "game/model/User.h"
#include "game/model/UserItem.h"

#include <algorithm>
#include <limits>

namespace {
// A balance added here is read, multiplied and compared. owned() and Price::empty() name the
// fields themselves and need it too.
constexpr std::pair<std::string_view, int Price::*> balances[] = {
    {"credit", &Price::credit}, {"coin", &Price::coin}, {"energy", &Price::energy}, {"power", &Price::power}};
}

Price Price::of(const Dict& source) {
    Price price;
    for (auto [key, balance] : balances) {
        readOptional(source, key, price.*balance);
        price.*balance = std::max(0, price.*balance);
    }
    for (auto [id, quantity] : convertedMap(objectAt(source, "item")))
        if (quantity > 0) price.items[id] = quantity;
    return price;
}

Price Price::owned() {
    auto user = User::current();
    Price owned{user->credit, user->coin, user->energy, user->power, {}};
    // Stacks of the same item add up.
    for (auto& stack : UserItem::list()) owned.items[stack->itemId] += stack->qty;
    return owned;
}

Price Price::times(int count) const {
    // The product is formed in 64 bits, then capped: 50000 × 50000 gives 2147483647 instead of
    // overflowing.
    auto multiplied = [count](int amount) { // nobody owns more than an int holds
        return static_cast<int>(std::min<std::int64_t>(std::int64_t(amount) * count, std::numeric_limits<int>::max()));
    };
    Price price;
    for (auto [key, balance] : balances) price.*balance = multiplied(this->*balance);
    for (auto [id, quantity] : items) price.items[id] = multiplied(quantity);
    return price;
}

Price Price::lacking(const Price& owned) const {
    Price missing;
    for (auto [key, balance] : balances) missing.*balance = std::max(0, this->*balance - owned.*balance);
    for (auto [id, quantity] : items) {
        auto stack = owned.items.find(id);
        int shortOf = quantity - (stack == owned.items.end() ? 0 : stack->second);
        // What is covered gets no entry, since empty() and so affordable() need an empty map: 5
        // wanted and 3 owned enters 2.
        if (shortOf > 0) missing.items[id] = shortOf;
    }
    return missing;
}
