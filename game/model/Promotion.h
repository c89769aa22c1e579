#pragma once
#include "engine/data/Value.h"
#include "game/core/DataModelBase.h"
#include "game/core/TimeWindow.h"

#include <memory>
#include <string>
#include <vector>

// An announcement of the server: a banner of the lobby, a line in the shop or a page shown at the start
struct Promotion : DataModelBase {
    enum class PromotionType { Banner = 1, Shop, Website };
    enum class LinkedType { Banner = 1, Payment, Shop, URL, HERO_SUMMON, None };

    int promotionId = 0;
    std::string title, description;
    int order = 0;
    PromotionType type{};
    LinkedType linkedType = LinkedType::None;
    int weekDay = 0; // Monday 1 to Sunday 7: valid on that day alone, whatever its windows say
    std::optional<std::string> validFrom, validTo;
    std::vector<TimeWindow> validList; // further windows
    Dict extraDict;
    FIELDS(Promotion, DataModelBase, promotionId, title, description, order, type, linkedType, weekDay, validFrom,
           validTo, extraDict)

    Promotion() = default;
    explicit Promotion(const Dict& source);
    std::string url() const;
    int target() const;
    bool eventValid() const;
};
ENUMERATORS(Promotion::PromotionType, Banner, Shop, Website)
ENUMERATORS(Promotion::LinkedType, Banner, Payment, Shop, URL, HERO_SUMMON, None)

using PromotionList = std::vector<std::shared_ptr<const Promotion>>;
