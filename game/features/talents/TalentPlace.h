#pragma once
#include "game/model/UserHero.h"

#include <array>
#include <string>

constexpr int HeroMaxTalentSlots = 5, TopTalentLevel = 99;
std::string talentLevelText(int level); // "Lv.7", or "MAX"

using TalentPtr = std::shared_ptr<const UserHeroTalentData>; // keeps its hero's record

// What one of a hero's places for talents shows
struct TalentPlace {
    enum class State { Sealed, Empty, Filled };
    State state = State::Sealed;
    TalentPtr talent;
    bool placed = false;  // the talent is only to come here
    bool dimmed = false;  // can't be used
    bool chosen = false;  // the player speaks of it
    bool pointed = false; // it is his turn to tap it
    bool free = false;    // a talent may come here
    bool next = false;    // the one that opens next
};
using TalentPlaces = std::array<TalentPlace, HeroMaxTalentSlots>; // the first is the hero's place 1

TalentPtr talentOf(const UserHeroPtr& hero, int place); // from 1; null if there is none
TalentPlaces placesOf(const UserHeroPtr& hero);         // as he has them; all sealed for nobody
