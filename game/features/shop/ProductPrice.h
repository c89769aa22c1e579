#pragma once
#include "game/model/ShopProduct.h"

// What a product costs, as its buttons say it
struct ProductPrice {
    enum class Kind { None, Credit, Coin, Money };
    Kind kind = Kind::None;
    int amount = 0; // not of money
    std::string text;

    static ProductPrice of(const IProduct& product);
    bool affordable() const; // money is the store's business
};
