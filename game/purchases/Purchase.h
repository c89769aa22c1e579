#pragma once
#include "engine/scene/Awaited.h"
#include "game/model/ResponseParserHelper.h"
#include "game/model/ShopProduct.h"

#include <optional>

// What a purchase came to
struct Purchase {
    enum class End {
        Bought,
        Declined, // the player wants to go on without it
        Over      // he can't have it, went to the shop, or a request failed: all has been said
    };
    End end = End::Over;
    ResponseParserHelper::GivenReward given;
    std::optional<ShopProductList> products; // of the section asked for
    explicit operator bool() const { return end == End::Bought; }
};
