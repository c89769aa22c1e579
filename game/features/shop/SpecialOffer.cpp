/*
 * Turns two JSON texts of the settings into offers and decides whether an offer's time has come.
 * read() takes the rules from one text and finds each offer's products in the other under its
 * offer_id. isValid() then compares the player's count for the offer's type, which countFor() gets
 * from SpecialOfferZManager, with the arguments of the requirement.
 */
#include "game/features/shop/SpecialOffer.h"

#include "game/core/JsonText.h"
#include "game/model/Entries.h"

namespace {
template <class E> std::optional<E> named(const Dict& source, std::string_view key) { // in any case
    return enumFromAnyCase<E>(textAt(source, key).value_or(""));
}

// Also reads the requirement. A value that is there but isn't an object counts as missing.
std::optional<Dict> style(const Dict& source, std::string_view key) {
    auto* value = source.if_contains(key);
    return value && value->is_object() ? std::optional(value->get_object()) : std::nullopt;
}

std::vector<SpecialOfferProduct> productsOf(const List& group) {
    std::vector<SpecialOfferProduct> products;
    for (auto& entry : group) {
        if (!entry.is_object()) continue;
        auto& source = entry.get_object();
        // Checked before emplace_back, so that no half-filled product is left in the list. The
        // other keys may be missing.
        if (!textAt(source, "product_id") || !textAt(source, "weight")) continue;
        auto& product = products.emplace_back();
        readOptional(source, "product_id", product.productId, "weight", product.weight, "asset_key", product.assetKey,
                     "show_info", product.showInfo);
        product.price = style(source, "price");
        product.originalPrice = style(source, "original_price");
    }
    return products;
}

int countFor(SpecialOfferType type) {
    auto& offers = SpecialOfferZManager::GetInstance();
    switch (type) {
    case SpecialOfferType::Login: return offers.stats("dailyLoginCount");
    case SpecialOfferType::Shopping: // who buys isn't asked to
        // After a purchase the count is 0, which no Repeat rule accepts.
        return offers.stats("purchaseCount") ? 0 : offers.stats("dailyShoppingCount");
    case SpecialOfferType::VideoView: return offers.stats("dailyVideoViewCount");
    case SpecialOfferType::HeroUpgrade: return offers.stats("heroUpgradeFailCount");
    case SpecialOfferType::HeroEvolve: return offers.stats("heroEvolveCount");
    case SpecialOfferType::GameOver: return offers.stats("battleGameOverCount");
    case SpecialOfferType::MissionComplete_To_Lobby: return offers.stats("battleToLobbyCount");
    case SpecialOfferType::MissionComplete_Try_Again: return offers.stats("battleTryAgainCount");
    case SpecialOfferType::None: break;
    }
    return 0;
}
} // namespace

bool SpecialOffer::isValid() const {
    if (type == SpecialOfferType::None || offer_id.empty()) return false;
    if (!requirement) return true;
    auto kind = named<RequirementType>(*requirement, "type");
    int count = countFor(type);
    // One fitting argument is enough, while an unknown type or an empty list fits nothing. Repeat
    // with 3 and 5 holds at the counts 3, 5, 6, 9 and 10; the test for 0 comes before the
    // remainder, which can't be taken by 0.
    return kind && std::ranges::any_of(convertedList<int>(listAt(*requirement, "args")), [&](int argument) {
               switch (*kind) {
               case RequirementType::Repeat: return count >= 1 && argument != 0 && count % argument == 0;
               case RequirementType::Greater: return count > argument;
               case RequirementType::Less: return count < argument;
               case RequirementType::Custom: return count == argument;
               }
               return false;
           });
}

std::vector<SpecialOffer> SpecialOffer::read(const LocalSettingData& settings) {
    Dict groups = parseJsonObject(settings.specialOfferData);
    std::vector<SpecialOffer> offers;
    for (auto& entry : parseJsonArray(settings.specialOfferList)) {
        if (!entry.is_object()) continue;
        auto& source = entry.get_object();
        SpecialOffer offer;
        readOptional(source, "priority", offer.priority, "offer_id", offer.offer_id);
        // Without an id there is no group to look up, and isValid() would refuse the offer anyway.
        if (offer.offer_id.empty()) continue;
        offer.type = named<SpecialOfferType>(source, "type").value_or(SpecialOfferType::None);
        offer.requirement = style(source, "requirement");
        offer.products = productsOf(listAt(groups, offer.offer_id));
        offers.push_back(std::move(offer));
    }
    // Stable, so offers of equal priority keep the order of the settings: 2, 1, 1 becomes the two
    // 1s as they stood, then the 2.
    std::ranges::stable_sort(offers, {}, &SpecialOffer::priority);
    return offers;
}
