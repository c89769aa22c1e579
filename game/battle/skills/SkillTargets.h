#pragma once
#include "game/battle/data/InGameAttackData.h"
#include "game/battle/data/InGameData.h"

using Characters = std::vector<InGame_Character*>;

// Whom a rule's filters can name beside the candidates. What there is none of is null.
struct TargetContext {
    InGameData& inGameData;
    InGame_Character* skillOwningCharacter = nullptr;
    InGame_Character* skillTriggeringCharacter = nullptr;
    InGame_Character* manualSelectedTarget = nullptr; // the enemy that the player marked
    const InGameAttackData* inGameAttackData = nullptr;
};

// The candidates of a rule's side: all heroes, or the enemies that are alive.
Characters candidatesOf(Target side, const InGameData& inGameData);

// Narrows the candidates. A filter that names one character decides alone; what several attribute filters select adds
// up; a random filter draws from that. Of several filters of a kind only the first counts.
Characters getTarget(const std::vector<TargetFilter>& filters, Characters candidates, const TargetContext& context);
