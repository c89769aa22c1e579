/*
 * Runs an event through the passive rules of the leader, the friend and the enemies. Each pass
 * first ends the lasting effects that waited for the event, then tests the owners' rules one by
 * one; a rule that fires changes the records at once and may cause further events, which run as
 * nested passes. One SkillPass is shared by all of these, so their routines and damage end up in
 * one output and a rule fires at most once in it.
 */
#include "game/battle/skills/SkillSys_Controller.h"

#include "game/battle/skills/SkillConditions.h"
#include "game/battle/skills/SkillEffects.h"

#include <cmath>

namespace {
float passiveChance(const InGame_SkillData& rule, const InGame_Character& owner) {
    // Each earlier use shrinks the chance by the same factor: with triggerChance 0.8,
    // triggerChanceChance 0.5 and two uses, 0.8 * 0.5 * 0.5 gives 0.2.
    float decay = std::pow(1 - rule.triggerChanceChance, static_cast<float>(owner.passiveSkillUsageCount));
    return std::clamp(rule.triggerChance * decay, 0.f, 1.f);
}

const SkillRuleList& passiveRules(const InGame_Character& owner) {
    return owner.asHero() ? owner.asHero()->leaderSkillDataList : owner.asEnemy()->passiveSkillDataList;
}
} // namespace

std::vector<Routine> SkillSys_Controller::checkIfPassiveSkillTrigger(const SkillEvent& event) {
    SkillEffectOutput output;
    SkillPass pass{output};
    runPass(event, pass);
    // Effect routines come first in the list, and all damage of the pass follows as one last
    // routine.
    auto shown = output.takeAllSkillEffectFunc();
    if (!output.makeDamageDataList.empty())
        shown.push_back(_battle.display().skillDamage(std::move(output.makeDamageDataList)));
    return shown;
}

// Lasting effects end before any rule is tested, so conditions and targets already see the
// characters without them.
void SkillSys_Controller::runPass(const SkillEvent& event, SkillPass& pass) {
    for (auto* end : {endStatsChanges, endGlobalStatsChanges, endStates})
        end(event.type, _inGameData, _battle.display(), pass.output);

    Characters owners;
    for (auto& hero : _inGameData.inGameHeroList)
        if (hero->pos == InGame_Hero::Hero_Pos::Leader || hero->pos == InGame_Hero::Hero_Pos::Friend)
            owners.push_back(hero.get());
    std::vector<InGame_Enemy*> fallen; // with a last word
    if (_inGameData.isInGameScene) {
        for (auto& enemy : _inGameData.inGameEnemyList) {
            if (enemy->alive())
                owners.push_back(enemy.get());
            else if (event.type == TriggerEvent::OnEnemyDeath && enemy->isAttackBeforeDeath)
                fallen.push_back(enemy.get());
        }
    }
    owners.insert(owners.end(), fallen.begin(), fallen.end());

    for (auto* owner : owners) {
        auto rules = rulesFor(passiveRules(*owner), event.type);
        if (rules.empty()) continue;
        // Made anew for each owner but shared by its rules, so a later rule's conditions can see
        // which earlier ones fired.
        ISkillCondition_DataRequred conditionData{
            owner, event.skillTriggeringCharacter, event.comboBlockList, _battle, _inGameData, event.inGameAttackData};
        TargetContext context{_inGameData, owner, event.skillTriggeringCharacter, nullptr, event.inGameAttackData};
        for (auto& rule : rules) checkIfSkillTrigger(rule, true, context, &conditionData, pass);
    }
    // Cleared only after all rules have run, so each fallen enemy gets its last word in one death
    // pass and is not gathered again in later ones.
    for (auto* enemy : fallen) enemy->isAttackBeforeDeath = false;
}

void SkillSys_Controller::checkIfSkillTrigger(const InGame_SkillData& rule, bool isPassiveSkill,
                                              const TargetContext& context, ISkillCondition_DataRequred* conditionData,
                                              SkillPass& pass) {
    auto& owner = *context.skillOwningCharacter;
    auto signature = rule.skillSignature();
    // Each death is answered, also one that the answer to another brings; somebody may rise again meanwhile.
    constexpr int mostDeathsAtOnce = 5;
    auto depth = rule.triggerEvent == TriggerEvent::OnEnemyDeath ? mostDeathsAtOnce : 1;
    // The pass list stops a repeat within this pass. _firing stops a rule that is still at work
    // when its effect leads back into this controller with a fresh pass; a death rule may be
    // nested five deep, and the sixth is refused.
    if (std::ranges::count(pass.successTriggeredSkillSignatureList, signature) ||
        std::ranges::count(_firing, signature) >= depth)
        return;
    auto targets = getTarget(rule.targetFilterList, candidatesOf(rule.target, _inGameData), context);
    // Without targets the rule neither fires nor resets, and no random number is drawn.
    if (targets.empty()) return;

    bool passed = !conditionData || checkIfAllConditionsIsPassed(rule.conditionList, *conditionData);
    float chance = isPassiveSkill ? passiveChance(rule, owner) : rule.triggerChance;
    bool fires = chance > _inGameData.random.unit() && passed; // the draw comes whatever the conditions say
    SkillFiring firing{_battle, _inGameData, rule, isPassiveSkill, owner, std::move(targets), pass};
    auto effect = effectOf(rule.effect.type);
    if (fires) {
        if (conditionData) conditionData->successTriggeredSkillId.push_back(firing.skill_id);
        _firing.push_back(signature);
        effect.doSkillEffect(firing);
        _firing.pop_back();
        pass.successTriggeredSkillSignatureList.push_back(signature);
        // The count belongs to the owner, not the rule, so one passive skill firing also lowers
        // the later chance of the owner's other rules that decay.
        ++(isPassiveSkill ? owner.passiveSkillUsageCount : owner.activeSkillUsageCount);
    } else if (effect.resetSkillEffect) {
        effect.resetSkillEffect(firing);
    }
    // Runs after the signature has been recorded, so the rule cannot answer the events that it
    // caused itself. These events carry neither an attack nor a combo list.
    for (auto& followUp : firing.followUps)
        runPass({followUp.derivativeEvent, nullptr, nullptr, followUp.derivativeTriggerCharacter}, pass);
}
