#pragma once
#include "game/battle/data/InGame_Character.h"

#include <optional>
#include <utility>

// One attack and what it does to each of its targets.
struct InGameAttackData {
    enum class AttackType { Normal, Skill, State };
    struct AttackDetail {
        std::int64_t attackValue = 0; // damage
        bool isBreak = false;         // the attack's element beats the target's
        bool isCritical = false;
        bool isDeadlyAtk = false;    // brings the target down
        bool afterDeadlyAtk = false; // the target had fallen before
    };
    using AttackDetails = std::vector<std::pair<InGame_Character*, AttackDetail>>; // in the order of the strikes

    AttackType attackType = AttackType::Normal;
    InGame_Character* attackingSide = nullptr; // none for a status
    std::optional<Element> attackingElement;
    AttackDetails attackDetailDict;
    ::State::StateType stateType = ::State::Angry; // of a status attack

    AttackDetail* detail(const InGame_Character* target);
    const AttackDetail* detail(const InGame_Character* target) const;

    static InGameAttackData createNormalAttackData(InGame_Character& attackingSide, InGame_Character& target,
                                                   const AttackDetail& detail);
    static InGameAttackData createStateAttackData(InGame_Character& target, ::State::StateType stateType,
                                                  std::int64_t attackValue, bool isDeadlyAtk, bool afterDeadlyAtk);
    static InGameAttackData createActiveSkillAttackData(InGame_Character* attackingSide,
                                                        std::optional<Element> attackElement, AttackDetails details);
};
