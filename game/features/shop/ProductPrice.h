#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/model/ShopProduct.h"

// What a product costs, as its buttons say it
struct ProductPrice {
    std::string text, atlas = "ui", sprite; // money has no sign

    static ProductPrice of(const IProduct& product);
    // Money has the place of the sign as well: the middle, and so much room.
    void show(Label& amount, Sprite& sign, float middle, float width) const;
};
bool isAffordable(const IProduct& product); // money is the store's business
