/*
 * Lets the player pick a hero to summon with chips. setupUI lists the offers for which he owns at
 * least one chip, as dummy heroes that carry the offer's id in userHeroId; _offers is keyed by the
 * same id, so _selected leads back to the offer. select updates frame, preview, price and coins
 * together. summon passes on the selected offer and, if something was spent, has the list built
 * again.
 */
#include "game/features/summon/HeroSummonChipController.h"

#include "game/core/InfoWatch.h"
#include "game/core/NumberText.h"
#include "game/model/LocalSettingData.h"
#include "game/model/User.h"
#include "game/ui/TweenHelper.h"

#include <fmt/format.h>

COMPONENT(HeroSummonChipController)

HeroOrder::Keys HeroSummonChipController::keys(const HeroData& hero, int chips, SortMode sortMode) {
    double element = hero.element, number = hero.hero_id;
    using enum SortMode;
    switch (sortMode) {
    // Negated values put the greatest first in rising order: rarity 5 gives -5, ahead of -4.
    // Element and then number settle ties.
    case Rarity: return {-static_cast<double>(hero.rarity), element, number};
    case CriticalRate: return {-hero.base_critical_chance, element, number};
    case HP: return {-static_cast<double>(hero.base_hp), element, number};
    case Attack: return {-static_cast<double>(hero.base_attack), element, number};
    case CriticalPower: return {-static_cast<double>(hero.base_critical), element, number};
    case Race: return {static_cast<double>(hero.race), element, number};
    case Element: return {element, number};
    case ID:
    case Type: return {number};
    case HeroCount: return {-static_cast<double>(chips)};
    default: return {};
    }
}

void HeroSummonChipController::onCreated() {
    auto& list = *tableViewController;
    list.filterGroup = FilterHelper::FilterGroup::HeroSummonChip;
    list.defaults.sortMode = SortMode::None; // as they are offered
    list.keysOf = [this](const UserHero& hero, SortMode mode) { return keys(*hero.heroData, chipsFor(hero), mode); };
    list.marksOf = [this](const UserHero& hero, HeroMarks& marks) {
        int needed = offerOf(hero)->requirementItemCount;
        marks.framed = hero.userHeroId == _selected;
        // With 30 chips of 50 needed the hero is dimmed and marked 30/50. An offer without a
        // positive count is dimmed too.
        marks.dimmed = needed <= 0 || chipsFor(hero) < needed;
        marks.info = fmt::format("{}/{}", chipsFor(hero), needed);
    };
    list.heroTapped.add(this, [this](const UserHeroPtr& hero) { select(hero); });
    InfoController::GetInstance().watch<User>(this, [this](const User&) { showCoins(); });
}

void HeroSummonChipController::showCoins() {
    auto offer = _offers.find(_selected);
    // The user watch can call this before anything is selected, so a missing offer is no error.
    if (offer == _offers.end()) return;
    int coins = offer->second->requirementCoin;
    coinLabel->setText(grouped(coins));
    coinLabel->setColour(User::current()->coin < coins ? TweenHelper::shortOf : Colour{});
}

int HeroSummonChipController::chipsFor(const UserHero& hero) const {
    auto owned = _owned.find(offerOf(hero)->requirementItemId);
    return owned == _owned.end() ? 0 : owned->second;
}

void HeroSummonChipController::setupUI() {
    // The counts are taken once here; marks and texts use them until setupUI runs again.
    _owned = Price::owned().items;
    _offers.clear();
    std::vector<UserHeroPtr> heroes;
    for (auto& offer : ChipOffers()) {
        auto owned = _owned.find(offer->requirementItemId);
        if (owned == _owned.end() || owned->second <= 0) continue;
        auto hero = UserHero::CreateDummyHero(offer->hero_id, 1, 0);
        if (!hero->heroData) continue;
        // With the offer's id in place of a hero's own, two offers for the same hero stay apart.
        hero->userHeroId = offer->hero_summon_id;
        _offers[offer->hero_summon_id] = offer;
        heroes.push_back(std::move(hero));
    }
    emptyChipsPartContainer->setActive(heroes.empty());
    chipsPartContainer->setActive(!heroes.empty());
    // _offers must be filled before this, because the marks of each hero look up his offer.
    tableViewController->show(heroes);
    if (heroes.empty()) return;
    // The earlier choice survives if it is still listed; otherwise the first hero is selected.
    auto before = std::ranges::find(heroes, _selected, [](auto& hero) { return hero->userHeroId; });
    select(before == heroes.end() ? heroes.front() : *before);
}

void HeroSummonChipController::select(const UserHeroPtr& hero) {
    _selected = hero->userHeroId;
    // The frame follows _selected, so the table is refreshed only after the id has changed.
    tableViewController->refresh();
    preview->show(hero);
    auto& offer = *offerOf(*hero);
    SummonPrice price;
    // Without a positive count the price stays at its default.
    if (offer.requirementItemCount > 0)
        price = {SummonPrice::Kind::Items, offer.requirementItemCount,
                 LocalSettingData::current()->itemList.find(offer.requirementItemId)};
    summonButton->init(price, "[[common_summon_button]]");
    if (!summonButton->button().touchable()) preview->Dim();
    showCoins();
}

Routine HeroSummonChipController::summon() {
    // The page may be gone or hidden by the time the answer comes, so self is tested before it is
    // used.
    Ref<HeroSummonChipController> self = this;
    bool spent = co_await SummonFromChips(_offers.at(_selected));
    if (spent && self && self->active()) self->setupUI(); // else it is renewed when it comes to light
}
