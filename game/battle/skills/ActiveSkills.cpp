// The skills that act instead of answering an event: heroes' when the player fires them, enemies' when they act.
#include "engine/base/Log.h"
#include "game/battle/skills/SkillConditions.h"
#include "game/battle/skills/SkillFiring.h"
#include "game/battle/skills/SkillSys_Controller.h"

namespace {
using Rules = std::vector<const InGame_SkillData*>;

// A skill of a pool with those of its rules whose conditions hold
struct Candidate {
    CompleteEnemySkillData* skill = nullptr;
    Rules rules;
};
Candidate getPassedCompleteSkillData(CompleteEnemySkillData& skill, ISkillCondition_DataRequred& conditionData) {
    Candidate candidate{&skill, {}};
    conditionData.completeEnemySkillData = &skill;
    for (auto& rule : skill.enemySkillDataList)
        if (checkIfAllConditionsIsPassed(rule.conditionList, conditionData)) candidate.rules.push_back(&rule);
    return candidate;
}

// The pool that serves the enemy's action now; none if it has used up all.
EnemySkillPool* choosePool(InGame_Enemy& enemy, TriggerEvent event) {
    auto& pools = enemy.enemySkillPoolList;
    if (auto* pool = enemy.currentSkillPool()) {
        if (pool->isInfinityPool()) {
            if (pool->currentPhase >= std::ssize(pool->skillList)) pool->currentPhase = 0;
        } else if (pool->currentPhase >= pool->duration) {
            if (enemy.currentSkillPoolIdx + 1 >= std::ssize(pools)) return nullptr;
            ++enemy.currentSkillPoolIdx;
        }
    } else if (event == TriggerEvent::OnEnemyPreemptive) {
        auto first = std::ranges::find(pools, EnemySkillPool::PoolEvent::Preemptive, &EnemySkillPool::triggerEvent);
        if (first != pools.end()) enemy.currentSkillPoolIdx = static_cast<int>(first - pools.begin());
    } else {
        enemy.currentSkillPoolIdx = 0;
    }
    return enemy.currentSkillPool();
}

// Without rules if the pool has no skill for this action
Candidate chooseSkill(EnemySkillPool& pool, ISkillCondition_DataRequred& conditionData, Random& random) {
    int phase = pool.currentPhase++;
    if (pool.selectMethod == EnemySkillPool::SkillSelectMethod::In_Series)
        return phase < std::ssize(pool.skillList) ? getPassedCompleteSkillData(pool.skillList[phase], conditionData)
                                                  : Candidate();
    std::vector<Candidate> best; // of those that can act, all with the highest priority
    for (auto& skill : pool.skillList) {
        auto candidate = getPassedCompleteSkillData(skill, conditionData);
        if (candidate.rules.empty() || (!best.empty() && skill.priority < best.front().skill->priority)) continue;
        if (!best.empty() && skill.priority > best.front().skill->priority) best.clear();
        best.push_back(std::move(candidate));
    }
    return best.empty() ? Candidate() : random.pick(best);
}

// The enemy that the player has marked
InGame_Character* manualSelectedTarget(const InGameData& inGameData) {
    if (!inGameData.isInGameScene) return nullptr;
    auto enemies = inGameData.allAlivesInGameEnemyList();
    auto marked = std::ranges::find_if(enemies, &InGame_Enemy::isTargeted);
    return marked == enemies.end() ? nullptr : *marked;
}

// A skill that is bound to certain elements needs such a die.
bool diceAreReady(const Effect& effect, SkillController_CallBack& battle) {
    SkillArguments args(effect.args);
    std::vector<int> codes;
    std::string_view two = "twoOfElementType", three = "threeOfElementType";
    if (effect.type == Effect::EffectType::DiceDestroy && args.flag("elementOrNumOfElement")) {
        codes = {args.integer("element")};
    } else if (effect.type == Effect::EffectType::DiceChange && args.integer("fromNumOfElementType") > 0) {
        codes = args.integers("fromElementList");
        two = "fromTwoOfElementType", three = "fromThreeOfElementType";
    }
    std::erase(codes, -1); // a random one
    if (codes.empty()) return true;
    std::vector<Element::Type> elements;
    for (int code : codes) elements.push_back(Element::intCodeToElementType(code));
    return battle.activSkillReady_checkDiceCount(elements, 1, args.flag(two), args.flag(three));
}
} // namespace

bool SkillSys_Controller::checkIfHeroActiveSkillReady(InGame_Hero& hero) {
    auto& rules = hero.activeSkillDataList;
    bool allOnMarked = std::ranges::all_of(rules, [](auto& rule) {
        return std::ranges::count(rule.targetFilterList, TargetFilter::FilterType::Single_Target, &TargetFilter::type);
    });
    if (allOnMarked) return true; // also without any rule
    auto& rule = rules.front();   // it alone decides
    if (rule.target == Target::GameBoard) return diceAreReady(rule.effect, _battle);
    auto random = _inGameData.random; // the display asks at any time, and that must not change what comes
    auto targets = getTarget(rule.targetFilterList, candidatesOf(rule.target, _inGameData),
                             {_inGameData, &hero, nullptr, manualSelectedTarget(_inGameData)});
    _inGameData.random = random;
    return !targets.empty();
}

SkillEffectOutput SkillSys_Controller::checkIfHeroActiveSkillTrigger(InGame_Hero& hero) {
    SkillEffectOutput output;
    SkillPass pass{output};
    for (auto& rule : hero.activeSkillDataList)
        checkIfSkillTrigger(rule, false, {_inGameData, &hero, nullptr, manualSelectedTarget(_inGameData)}, nullptr,
                            pass);
    if (output.empty()) logInfo("Active Skill Direct End");
    return output;
}

std::optional<Routine> SkillSys_Controller::checkIfEnemyActiveSkillTrigger(TriggerEvent event, InGame_Enemy& enemy) {
    auto* pool = choosePool(enemy, event);
    if (!pool) return {};
    ISkillCondition_DataRequred conditionData{&enemy, nullptr, nullptr, _battle, _inGameData};
    auto [skill, rules] = chooseSkill(*pool, conditionData, _inGameData.random);
    if (rules.empty()) return {};

    SkillEffectOutput output;
    SkillPass pass{output};
    for (auto* rule : rules) checkIfSkillTrigger(*rule, false, {_inGameData, &enemy}, nullptr, pass);
    if (output.empty()) {
        logInfo("Enemy Skill Direct End");
        return {};
    }
    ++skill->totalTriggered;
    skill->lastTriggeredTurn = _inGameData.currentTurn;
    return _battle.display().enemySkillTrigger(enemy, std::move(output), *skill);
}
