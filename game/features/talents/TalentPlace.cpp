/*
 * Reads a hero record into the fixed row of places that the talent widgets draw, going through one
 * lookup by place number.
 */
#include "game/features/talents/TalentPlace.h"

#include "game/core/Texts.h"

#include <fmt/format.h>

std::string talentLevelText(int level) {
    return level >= TopTalentLevel ? "MAX" : levelText(level);
}

TalentPtr talentOf(const UserHeroPtr& hero, int place) {
    // Talents stored beyond talentSlot are treated as absent.
    if (!hero || place < 1 || place > hero->talentSlot) return {};
    auto found = hero->talentDict.find(place);
    // The pointer shares ownership of the whole hero record, not of the talent alone.
    return found == hero->talentDict.end() ? TalentPtr() : TalentPtr(hero, &found->second);
}

TalentPlaces placesOf(const UserHeroPtr& hero) {
    TalentPlaces places;
    for (int i = 0; i < HeroMaxTalentSlots && hero && i < hero->talentSlot; ++i) {
        places[i].talent = talentOf(hero, i + 1);
        places[i].state = places[i].talent ? TalentPlace::State::Filled : TalentPlace::State::Empty;
    }
    return places;
}
