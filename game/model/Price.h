#pragma once
#include "engine/data/Value.h"

#include <cstdint>
#include <map>

// What something costs, what somebody owns, or what he lacks
struct Price {
    int credit = 0, coin = 0, energy = 0, power = 0;
    std::map<int, int> items; // by item id

    // {"credit": 5, "coin": 100, "item": {"1001": 2}}, as tables and the server write it
    static Price of(const Dict& source);
    static Price owned(); // by the player

    Price times(int count) const;
    Price lacking(const Price& owned = Price::owned()) const; // what of it is missing there
    bool empty() const { return credit + coin + energy + power == 0 && items.empty(); }
    bool affordable() const { return lacking().empty(); }
    bool operator==(const Price&) const = default;
};
