#pragma once
#include "game/model/UserHeroTeam.h"

// What a team brings into a battle, as the battle itself reckons it: with swallow bonus, talents and the skills of
// leader and helper.
struct TeamTotals {
    std::map<Element::Type, double> attack; // by element
    std::int64_t hp = 0;

    explicit TeamTotals(const UserHeroTeam& team);
};

// A hero's leader skill in words; "no skill" without one
struct LeaderSkillText {
    std::string name, description;
    explicit LeaderSkillText(const UserHero* hero);
};
