#pragma once
#include "engine/data/Value.h"
#include "game/battle/data/DiceFaces.h"
#include "game/core/DataModelBase.h"
#include "game/model/IntVector2.h"

#include <map>
#include <string>
#include <vector>

enum class TrapType { None, HPDamage, DiceSeal, DiceToHeart, DiceBlock, Poison };
ENUMERATORS(TrapType, None, HPDamage, DiceSeal, DiceToHeart, DiceBlock, Poison)

// A trap as the static table names it: a zone's layout puts it on cells.
struct ZoneTrap : DataModelBase {
    int zone_trap_id = 0, type = 0;
    std::string name, asset_key, extra;
    TrapType trap_type = TrapType::None;
    Dict
        extraDict; // the arguments: "turn", how many round ends it lasts; "hp_reduce", the share of hit points it takes
    FIELDS(ZoneTrap, DataModelBase, zone_trap_id, type, name, asset_key, extra, trap_type, extraDict)

protected:
    void parse() override;
};
using ZoneTrapMap = std::map<IntVector2, std::vector<ZoneTrap>>;

// A trap that went off under a die. It lasts a number of round ends.
struct TrapTriggeredEffect {
    TrapType type = TrapType::None;
    int turn = 0; // what it lasts in all
    float hp_reduce = 0;
    IntVector2 diceCoor;
    DiceFaces originalElement; // a seal gives them back when it ends
    int duration = 0;          // round ends left
    FIELDS(TrapTriggeredEffect, NoFields, type, turn, hp_reduce, diceCoor, originalElement, duration)

    TrapTriggeredEffect() = default;
    TrapTriggeredEffect(const ZoneTrap& trap, IntVector2 diceCoor, const DiceFaces& faces);
    int triggerOrder() const { return type == TrapType::HPDamage ? 1 : type == TrapType::Poison ? 2 : 3; }
    // Durations only fall at round ends, so this holds for what went off since the last one.
    bool isNew() const { return duration == turn; }
};

// A lasting condition that a trap put on the team.
struct TrapState {
    enum class TrapStateType { Poison };
    TrapStateType trapStateType = TrapStateType::Poison;
    float damagePercentage = 0; // of the team's maximum hit points, at every turn end
    int duration = 0;           // round ends left
    IntVector2 trapCoor;
    FIELDS(TrapState, NoFields, trapStateType, damagePercentage, duration, trapCoor)
};
ENUMERATORS(TrapState::TrapStateType, Poison)
