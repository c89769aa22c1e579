/*
 * Adds up what raising, handing on or removing talents costs, from tables in the current settings.
 * A quote gathers items and credit side by side over all steps or talents, and payment() then
 * picks one of the two for the whole of it.
 */
#include "game/features/talents/TalentQuote.h"

#include "game/model/Entries.h"
#include "game/model/LocalSettingData.h"

std::optional<TalentPayment> TalentQuote::payment(const Price& owned) const {
    // Items come first: if a single one is lacking, the choice falls to credit, and with credit
    // not offered there is none.
    if (takesItems && items.lacking(owned).empty()) return TalentPayment::Items;
    return takesCredit ? std::optional(TalentPayment::Credit) : std::nullopt;
}

void TalentQuote::add(const Price& more) {
    items.coin += more.coin;
    for (auto [id, quantity] : more.items) items.items[id] += quantity;
}

TalentQuote TalentQuote::toRaise(const HeroData& hero, const UserHeroTalentData& talent, int level) {
    auto settings = LocalSettingData::current();
    TalentQuote quote;
    // From level 3 to 5 this adds the rows of 4 and 5. A target at or below the present level adds
    // nothing.
    for (int step = talent.talent_lv + 1; step <= level; ++step)
        if (auto row = settings->heroTalentLevelDataList.find(talent.rate(), step)) {
            quote.add(Price::of({{"item", row->tryGetOption1_subDict(hero.element)}}));
            quote.credit += row->tryGetOption2_credit();
        }
    return quote;
}

TalentQuote TalentQuote::toHandOn(const HeroData& receiver, const std::vector<int>& rates) {
    auto settings = LocalSettingData::current();
    auto& requirement = settings->heroTalentInheritRequirementDict;
    // A way to pay is offered only if the table has its key, "1" or "2", the same numbers as in
    // TalentPayment.
    TalentQuote quote{.takesItems = requirement.contains("1"), .takesCredit = requirement.contains("2")};
    for (int rate : rates) {
        auto key = std::to_string(rate);
        // Items depend on the rate and the receiver's element, credit on the rate alone. Two
        // talents of one rate are charged twice.
        quote.add(Price::of(objectAt(objectAt(objectAt(requirement, "1"), key), std::to_string(receiver.element))));
        quote.credit += Price::of(objectAt(objectAt(requirement, "2"), key)).credit;
    }
    return quote;
}

std::optional<int> creditToRemove(const UserHeroTalentData& talent) {
    auto settings = LocalSettingData::current();
    auto* price = settings->heroTalentRemoveRequirementDict.if_contains(std::to_string(talent.rate()));
    if (!price || !price->is_object()) return {};
    return Price::of(price->get_object()).credit;
}
