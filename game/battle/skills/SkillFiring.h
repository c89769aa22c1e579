#pragma once
#include "game/battle/data/SkillArguments.h"
#include "game/battle/skills/SkillController_CallBack.h"
#include "game/battle/skills/SkillTargets.h"

// An event that an effect has caused; skills may answer it in turn.
struct DerivativeTriggerData {
    TriggerEvent derivativeEvent;
    InGame_Character* derivativeTriggerCharacter = nullptr;
};

// What one pass has done so far, with all the passes that its effects cause.
struct SkillPass {
    SkillEffectOutput& output;
    std::vector<std::string> successTriggeredSkillSignatureList = {}; // each rule fires once
    Characters flashed = {};                                          // heroes whose leader skill has shown itself
};

// A rule that was tested and is now carried out, or undone because it failed: what the effects work with.
struct SkillFiring {
    SkillController_CallBack& battle;
    InGameData& inGameData;
    const InGame_SkillData& rule;
    bool isPassiveSkill;
    InGame_Character& owner;
    Characters targets;
    SkillPass& pass;

    SkillDisplay& display = battle.display();
    SkillArguments args{rule.effect.args};
    int skill_id = std::stoi(rule.id);
    std::string skillSignature = rule.skillSignature();
    std::vector<DerivativeTriggerData> followUps = {};

    void show(Routine routine);
    void showTogether(std::vector<Routine> routines) { show(display.group(std::move(routines))); }
    bool flashesIcon(); // a hero's passive skill shows itself, once in a pass
    void flashIcon() {
        if (flashesIcon()) show(display.doIconFlash(owner));
    }

    void deal(const SkillDamage& damage);

    // The rule's multiplier for those of the targets that its filters select, 1 for all others
    struct Multipliers {
        Characters strengthened;
        float multiplier = 1;
        bool strengthens(InGame_Character* target) const { return std::ranges::count(strengthened, target) > 0; }
        float of(InGame_Character* target) const { return strengthens(target) ? multiplier : 1; }
    };
    Multipliers multipliers() const;

    // Whose hit points change: heroes share theirs, so one of them stands for all.
    Characters hitPointBearers() const;
};

// After a change of what the characters' maximum is made of
Routine refreshHitPoints(const Characters& characters, bool proportional, SkillDisplay& display);
