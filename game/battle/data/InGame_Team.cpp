/*
 * Keeps one pool of hit points for a group of heroes, its maximum being the sum of theirs with
 * skill effects included.
 */
#include "game/battle/data/InGame_Team.h"

#include "game/battle/data/InGame_Hero.h"

#include <cmath>

void InGame_Team::setupInGameTeam(const Heroes& heroes) {
    auto team = std::make_shared<InGame_Team>();
    join(team, heroes);
    // Needs join first, since heroesHp sums over the joined heroes.
    team->hitPoints.maxHp = team->hitPoints.currentHp = std::llrint(team->heroesHp());
}

void InGame_Team::join(std::shared_ptr<InGame_Team> team, const Heroes& heroes) {
    team->_heroes.assign(heroes.begin(), heroes.end());
    for (auto& hero : heroes) hero->team = team;
}

double InGame_Team::heroesHp() const {
    double sum = 0;
    // Heroes that no longer exist are skipped.
    for (auto& member : _heroes)
        if (auto hero = member.lock()) sum += hero->realHp_plus_skillFix();
    return sum;
}

void InGame_Team::updateHpMaxAndCurrent(bool proportional) {
    double newMax = heroesHp();
    auto& [max, current, beforeDie] = hitPoints;
    if (current > 0) {
        double left = proportional ? newMax * (static_cast<double>(current) / static_cast<double>(max))
                                   : std::min(static_cast<double>(current), newMax);
        // The living keep at least 1: a tenth of a new maximum of 4 would round to 0.
        current = std::max(1LL, std::llrint(left));
    }
    max = std::llrint(newMax);
}

void InGame_Team::updateCurrentHp(std::int64_t diff) {
    auto& [max, current, beforeDie] = hitPoints;
    auto old = current;
    // std::clamp needs an upper bound not below the lower, hence the inner max.
    current = std::clamp<std::int64_t>(current + diff, 0, std::max<std::int64_t>(0, max));
    if (old > 0 && current <= 0) beforeDie = old;
}
