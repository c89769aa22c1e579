/*
 * Works out which of a giver's talents may go to which free places of a receiver, and what the
 * player has to do next. Placements are kept as pairs from the giver's place to the receiver's,
 * and the heroes themselves are never altered. talentAt() sees a placement as if it were already
 * done, so the checks for free places and for fitting talents take the plan into account. The step
 * isn't stored but derived from heroes, placements and chosen place on each call.
 */
#include "game/features/talents/InheritancePlan.h"

namespace {
bool anyPlace(const auto& test) {
    for (int place = 1; place <= HeroMaxTalentSlots; ++place)
        if (test(place)) return true;
    return false;
}
} // namespace

InheritancePlan::Step InheritancePlan::step() const {
    if (!_receiver) return Step::Receiver;
    // Asked only while nothing is placed, or filling the last free place would send the player off
    // to find another receiver.
    if (!hasFreePlace() && _slots.empty()) return Step::OtherReceiver;
    if (!_giver) return Step::Giver;
    // Comes before Confirm, so that a further talent can be added after the first.
    if (_chosen) return Step::Talent;
    if (!_slots.empty()) return Step::Confirm;
    return anythingFits() ? Step::Place : Step::OtherGiver;
}

void InheritancePlan::setReceiver(UserHeroPtr hero) {
    _receiver = std::move(hero);
    // Nobody can give to himself: a new receiver pushes out the same hero as giver, while
    // setGiver() refuses the receiver.
    if (_giver && _receiver && _giver->userHeroId == _receiver->userHeroId) _giver = nullptr;
    clear();
}

void InheritancePlan::setGiver(UserHeroPtr hero) {
    bool same = hero && _receiver && hero->userHeroId == _receiver->userHeroId;
    _giver = same ? nullptr : std::move(hero);
    clear();
}

bool InheritancePlan::refresh(const UserHeroList& roster) {
    auto now = [&](const UserHeroPtr& hero) { return hero ? roster.find(hero->userHeroId) : nullptr; };
    auto receiver = now(_receiver), giver = now(_giver);
    // Compares pointers, so a hero whose object in the list was replaced counts as changed even if
    // his id is the same.
    if (receiver == _receiver && giver == _giver) return false;
    setReceiver(std::move(receiver));
    setGiver(std::move(giver));
    return true;
}

void InheritancePlan::clear() {
    _slots.clear();
    _chosen = 0;
}

void InheritancePlan::tapPlace(int place) {
    if (!_receiver || place < 1 || place > _receiver->talentSlot) return;
    _chosen = 0;
    if (int source = sourceOf(place))
        _slots.erase(source);
    else if (isFree(place) && anythingFits())
        _chosen = place;
}

bool InheritancePlan::tapTalent(int place) {
    // True here means only that there is nothing to complain about; the plan stays as it is.
    if (!talentOf(_giver, place) || _slots.contains(place)) return true;
    if (!fits(place)) return false;
    // With place 3 chosen, a tap on talent 1 stores 1 → 3 and clears the choice. If no place is
    // chosen, a fitting talent isn't placed, yet the answer is still true.
    if (_chosen) _slots[place] = std::exchange(_chosen, 0);
    return true;
}

TalentPtr InheritancePlan::talentAt(int place) const {
    int source = sourceOf(place);
    return source ? talentOf(_giver, source) : talentOf(_receiver, place);
}

TalentQuote InheritancePlan::quote() const {
    if (!_receiver) return {};
    std::vector<int> rates;
    for (auto [source, target] : _slots) rates.push_back(talentOf(_giver, source)->rate());
    return TalentQuote::toHandOn(*_receiver->heroData, rates);
}

int InheritancePlan::sourceOf(int place) const {
    auto found = std::ranges::find(_slots, place, [](auto& pair) { return pair.second; });
    return found == _slots.end() ? 0 : found->first;
}
bool InheritancePlan::isFree(int place) const {
    return _receiver && place <= _receiver->talentSlot && !talentAt(place);
}
bool InheritancePlan::hasFreePlace() const {
    return anyPlace([this](int place) { return isFree(place); });
}

// A hero never has two talents of one group, and one that nobody knows stays where it is.
bool InheritancePlan::fits(int place) const {
    auto talent = talentOf(_giver, place);
    if (!_receiver || !talent || !talent->heroTalentData || _slots.contains(place)) return false;
    // Placements count as well, so two of the giver's talents from one group can't both be handed
    // on.
    return !anyPlace([&](int other) {
        auto known = talentAt(other);
        return known && known->group() == talent->group();
    });
}
bool InheritancePlan::anythingFits() const {
    return anyPlace([this](int place) { return fits(place); });
}

TalentPlaces InheritancePlan::receiverPlaces() const {
    auto places = placesOf(_receiver);
    bool turn = step() == Step::Place, pointed = false;
    for (int i = 0; i < HeroMaxTalentSlots; ++i) {
        auto& place = places[i];
        place.free = isFree(i + 1);
        place.chosen = _chosen == i + 1;
        // Only the first free place is pointed at: with 2 and 4 free, it is 2.
        if (turn && place.free) place.pointed = !std::exchange(pointed, true);
        if (!sourceOf(i + 1)) continue;
        place.talent = talentAt(i + 1);
        place.state = TalentPlace::State::Filled;
        place.placed = true;
    }
    return places;
}

TalentPlaces InheritancePlan::giverPlaces() const {
    auto places = placesOf(_giver);
    if (!_receiver) return places;
    for (int i = 0; i < HeroMaxTalentSlots; ++i) {
        if (!places[i].talent) continue;
        // A talent already placed no longer fits, so it is dimmed like those that can't go.
        bool usable = hasFreePlace() && fits(i + 1);
        places[i].dimmed = !usable;
        places[i].pointed = usable && step() == Step::Talent;
    }
    return places;
}
