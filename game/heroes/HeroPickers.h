#pragma once
#include "engine/scene/Routine.h"
#include "game/heroes/HeroOrder.h"
#include "game/model/UserHeroTeam.h"

#include <optional>
#include <set>

constexpr int nobody = 0; // the userHeroId of an empty place

// Which heroes the player may choose from, and how many
struct HeroChoice {
    std::vector<UserHeroPtr> heroes;
    std::string title = "[[common_choose_hero]]";
    FilterHelper::FilterGroup filterGroup = FilterHelper::FilterGroup::HeroUpgrade;
    std::set<int> heroesInUse; // by userHeroId: can't be picked
    bool enableLock = false;   // locked ones can't be picked either
    std::vector<int> selected; // from before
    int maxSelection = 1;
    bool firstIsEmpty = false; // the first choice is nobody
    bool showsDetail = true;   // on a long press
    std::string popup = "HeroSelectorPopup";
    bool keepsPlaces =
        false; // whoever is taken back leaves a gap, which the next one fills; the first can't stay empty
};

template <class Choice> using Picked = Returning<std::optional<Choice>>;

// Ask the player. Awaited they give his choice, or none if he left:
//
//     if (auto hero = co_await PickHero({.heroes = able})) evolve(*hero);
Picked<UserHeroPtr> PickHero(HeroChoice choice);                // null for nobody
Picked<std::vector<UserHeroPtr>> PickHeroes(HeroChoice choice); // in the order in which he picked them
// For one place of a team: its other heroes can't be picked, and every place but the leader's may stay empty.
Picked<UserHeroPtr> PickTeamMember(const UserHeroTeam& team, UserHeroTeam::JobRoll jobRoll);
// All four at once, the leader first; null for an empty place
Picked<std::vector<UserHeroPtr>> PickTeam(const UserHeroTeam& team);
