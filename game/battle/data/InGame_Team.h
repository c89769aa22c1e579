#pragma once
#include "game/battle/data/InGame_Character.h"
#include "game/battle/data/Traps.h"

#include <memory>

// The hit points that all heroes of a mission share, and what board traps have put on them.
class InGame_Team {
public:
    using Heroes = std::vector<std::shared_ptr<InGame_Hero>>;

    HitPoints hitPoints;
    std::vector<TrapState> trapStateList;
    FIELDS(InGame_Team, NoFields, hitPoints, trapStateList)

    // Makes a team of the heroes with full hit points; it is reached through them.
    static void setupInGameTeam(const Heroes& heroes);
    // Gives the heroes back to the team that was saved with them.
    static void join(std::shared_ptr<InGame_Team> team, const Heroes& heroes);

    void updateHpMaxAndCurrent(bool proportional);
    void updateCurrentHp(std::int64_t diff);
    void updateCurrentAssignedHp(std::int64_t hp) { hitPoints.currentHp = hp; }

private:
    double heroesHp() const;
    std::vector<std::weak_ptr<const InGame_Hero>> _heroes;
};
