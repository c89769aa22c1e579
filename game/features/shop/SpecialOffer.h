#pragma once
#include "game/model/LocalSettingData.h"
#include "game/purchases/SpecialOfferZManager.h"

// The offers' rules, as the operators set them

struct SpecialOfferProduct {
    std::string productId; // the store's
    int weight = 0;
    std::string assetKey;
    bool showInfo = false;                    // what is inside comes before the store
    std::optional<Dict> price, originalPrice; // the labels' styles; without one there is no label
};

struct SpecialOffer {
    enum class RequirementType { Repeat, Greater, Less, Custom };

    SpecialOfferType type = SpecialOfferType::None;
    std::optional<Dict> requirement;
    int priority = 0;
    std::string offer_id;
    std::vector<SpecialOfferProduct> products;

    bool isValid() const;                                                    // by what the player has done so far
    static std::vector<SpecialOffer> read(const LocalSettingData& settings); // those of low priority numbers first
};
ENUMERATORS(SpecialOffer::RequirementType, Repeat, Greater, Less, Custom)
