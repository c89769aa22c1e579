/*
 * Keeps named counters in the device's user defaults and passes requests for special offers on to
 * two functions that the shop sets.
 */
#include "game/purchases/SpecialOfferZManager.h"

#include "game/core/UserDefaultZManager.h"

void SpecialOfferZManager::setStats(std::string_view tag, int value) {
    UserDefaultZManager::GetInstance().Save(value, tag, FileType::UserDefault);
}
void SpecialOfferZManager::updateStats(std::string_view tag, int delta) {
    // Reads, adds and saves at once: a counter at 4 with a delta of 1 is stored as 5.
    setStats(tag, stats(tag) + delta);
}
int SpecialOfferZManager::stats(std::string_view tag) const {
    return UserDefaultZManager::GetInstance().Load<int>(tag, FileType::UserDefault);
}

void SpecialOfferZManager::show(SpecialOfferType type) {
    World::current().start(showSpecialOfferPopupCoroutine(type));
}
Routine SpecialOfferZManager::showSpecialOfferPopupCoroutine(SpecialOfferType type) {
    // Until the shop has set its function, this gives an empty routine and no offer is shown.
    return runOffers ? runOffers(type) : Routine();
}
void SpecialOfferZManager::updateSpecialOffers() {
    if (fetchOffers) World::current().start(fetchOffers());
}
