#pragma once
#include "game/model/UserHeroTeam.h"

// What a team brings into a battle, as the battle itself reckons it: with swallow bonus, talents and the skills of
// leader and helper.
struct TeamTotals {
    std::map<Element::Type, double> attack; // by element
    std::int64_t hp = 0;

    explicit TeamTotals(const UserHeroTeam& team);
};

// A skill in words, with this hero's own numbers; "no skill" if there is none
struct SkillText {
    std::string name, description;
    SkillText(const UserHero& hero, int hero_skill_id);
    static SkillText ofLeader(const UserHero* hero); // his leader skill
};
