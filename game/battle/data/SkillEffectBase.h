#pragma once
#include "engine/data/Fields.h"
#include "game/model/SkillRules.h"

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

// Active skills and the skills of an enemy's pools sign what they leave behind with owner 0. Everything else counts as
// a leader skill's: it isn't replaced by active skills and outlives the battle.
inline bool isLeaderSkillSignature(std::string_view signature) {
    return signature.find("u:0_id:") == std::string_view::npos;
}

// What a skill leaves behind for some time. It ends after a number of rounds, or lasts until its event comes or its
// skill fails to fire.
struct SkillEffectBase {
    enum class ResetType { By_Round, By_TriggerFail, By_Event };

    bool lastForever = false;
    TriggerEvent resetEvent = TriggerEvent::Nil;
    int duration = 0; // rounds left
    std::string skillSignature;
    FIELDS(SkillEffectBase, NoFields, lastForever, resetEvent, duration, skillSignature)

    ResetType resetType() const {
        if (!lastForever) return ResetType::By_Round;
        return resetEvent == TriggerEvent::Nil ? ResetType::By_TriggerFail : ResetType::By_Event;
    }
    bool isValid() const { return lastForever || duration > 0; }
    bool isLeaderSkill() const { return isLeaderSkillSignature(skillSignature); }
};

// A seal on a hero's skills; in force while it has rounds left.
struct SkillSeal {
    bool leaderSkillSeal = false, activeSkillSeal = false;
    int remainTurn = 0;
    FIELDS(SkillSeal, NoFields, leaderSkillSeal, activeSkillSeal, remainTurn)
};
