/*
 * Unpacks the JSON columns of summon rows when a row is parsed, so that prices and banner keys can
 * be read from ready dictionaries. The derived rows run the base parse first, because they read
 * the dictionaries that it fills. Payment stands apart from the rows: it takes a requirement
 * dictionary and prefers credit to items.
 */
#include "game/model/SummonData.h"

#include "game/core/JsonText.h"
#include "game/model/Entries.h"
#include "game/model/LocalSettingData.h"
#include "game/model/Price.h"

namespace {
std::int64_t inGameZone(const std::optional<std::string>& text) {
    // The earliest time is returned as it is, without the zone's offset, so callers can compare
    // with it.
    if (!text || text->empty()) return DateTimeHelper::earliestTimeStamp;
    return DateTimeHelper::timeStampFromText(*text) + LocalSettingData::current()->timeZone;
}

int creditOf(const Dict& requirement) {
    int credit = 0;
    readOptional(requirement, "credit", credit);
    return credit;
}
} // namespace

void SummonData::parse() {
    requirementDict = parseJsonObject(requirement);
    rewardDict = parseJsonObject(reward);
    extraDict = parseJsonObject(extra);
}

Dict summonPayment(const Dict& requirement) {
    Price price = Price::of(requirement);
    if (price.credit > 0) return {{"credit", price.credit}};
    Dict payment;
    // Each item that passes replaces the one before, so the payment names a single item: with "7"
    // and "9" both priced and in the item table, in this order, only "9" is left. If none passes,
    // it stays empty.
    for (auto& [id, count] : objectAt(requirement, "item"))
        if (int item = ObjectExtensions::ToInt(Value(id));
            price.items.contains(item) && LocalSettingData::current()->itemList.find(item))
            payment = {{"item", {{id, count}}}};
    return payment;
}

void SummonPromoData::parse() {
    SummonData::parse();
    readOptional(extraDict, "forceGold", forceGold);
}

std::string SummonPromoData::bannerAssetKey() const {
    return textAt(objectAt(extraDict, "banner"), "asset_key").value_or("");
}

std::string SummonPromoData::listBannerAssetKey() const {
    return textAt(objectAt(extraDict, "list_banner"), "asset_key").value_or("");
}

int SummonPromoData::credit() const {
    return creditOf(requirementDict);
}

int SummonPromoData::comboCredit() const {
    return creditOf(objectAt(objectAt(objectAt(extraDict, "combo"), "10"), "requirement"));
}

std::int64_t SummonPromoData::GetStartDate() const {
    return inGameZone(valid_from);
}

std::int64_t SummonPromoData::GetEndDate() const {
    return inGameZone(valid_to);
}

void SummonChipData::parse() {
    SummonData::parse();
    readOptional(requirementDict, "coin", requirementCoin);
    for (auto& [id, count] : objectAt(requirementDict, "item")) { // the last one counts
        requirementItemId = ObjectExtensions::ToInt(Value(id));
        requirementItemCount = ObjectExtensions::ToInt(count);
    }
}
