/*
 * Takes one round off whatever counts rounds on the characters and on the team, and drops what has
 * run out. One template does the work for lists of different types: a predicate picks the entries
 * that count, the chosen field goes down, and ended entries are erased in the same pass. The
 * shields against statuses have a pass of their own, so that a caller can do other work between it
 * and the rest. Two more functions erase without counting, by leader skill for a hero and by
 * duration for the team.
 */
#include "game/battle/flow/EffectCountdown.h"

namespace {
// One round less for all that counts rounds; true if any of them ended.
template <class Effect, class Rounds, class Counts>
bool countDown(std::vector<Effect>& effects, Rounds rounds, Counts&& counts) {
    // The predicate is asked first, so an entry that doesn't count keeps its number. A duration of
    // 2 becomes 1 and stays; 1 becomes 0 and goes.
    return std::erase_if(effects, [&](Effect& effect) { return counts(effect) && --(effect.*rounds) < 1; }) > 0;
}
template <class Effect> bool countDownByRound(std::vector<Effect>& effects) {
    return countDown(effects, &Effect::duration,
                     [](auto& effect) { return effect.resetType() == SkillEffectBase::ResetType::By_Round; });
}
constexpr auto always = [](auto&) { return true; };
constexpr auto endsByRound = [](auto& shield) { return !shield.isInfinity; };
template <class Shield> void countDownShields(std::vector<Shield>& shields) {
    countDown(shields, &Shield::duration, endsByRound);
}
// Living enemies first, then the heroes
template <class Visit> void forEachCharacter(InGameData& run, Visit&& visit) {
    for (auto* enemy : run.allAlivesInGameEnemyList()) visit(*enemy);
    for (auto& hero : run.inGameHeroList) visit(*hero);
}

template <class Visit> void forEachFixList(InGameGlobalSkillEffectData& effects, Visit&& visit) {
    for (auto* list : {&effects.inputTimeFixList, &effects.healRatioFixList, &effects.heartDropFixList,
                       &effects.fullStrikeTriggerList})
        visit(*list);
    visit(effects.elementRegenPoolFixList);
}
} // namespace

void updateStateShieldCD(InGameData& run) {
    forEachCharacter(run, [](InGame_Character& character) {
        countDown(character.stateShieldList, &StateShield::remainTurn, endsByRound);
    });
}

bool updateSkillEffectCD(InGameData& run) {
    bool anyEffectIsReset = false;
    forEachCharacter(run, [&](InGame_Character& character) {
        // The operator doesn't short-circuit, so the lists of later characters count down even
        // after one has reported an end. Ended shields don't enter the result.
        anyEffectIsReset |= countDownByRound(character.skillEffectData.skillEffectDataList);
        countDownShields(character.diceCountDamageShieldList);
        countDownShields(character.blockCountDamageShieldList);
        countDownShields(character.criticalDamageShieldList);
    });
    for (auto& hero : run.inGameHeroList) countDown(hero->skillSealList, &SkillSeal::remainTurn, always);
    forEachFixList(run.globalSkillEffectData, [](auto& list) { countDownByRound(list); });
    countDown(run.globalSkillEffectData.diceComboSealList, &InGameGlobalSkillEffectData::DiceComboSeal::duration,
              always);
    run.globalAuraEffectData.updateDuration(-1);
    return anyEffectIsReset;
}

void clearHeroEffects(InGame_Hero& hero) {
    hero.stateList.clear();
    hero.skillSealList.clear();
    std::erase_if(hero.stateShieldList, [](auto& shield) { return !shield.isLeaderSkill(); });
    std::erase_if(hero.skillEffectData.skillEffectDataList, [](auto& effect) { return !effect.isLeaderSkill(); });
}

void clearGlobalEffects(InGameGlobalSkillEffectData& effects) {
    forEachFixList(effects, [](auto& list) {
        // Both conditions must hold to stay: an entry that lasts forever with duration 0 stays,
        // one with duration 3 goes.
        std::erase_if(list, [](auto& effect) { return !effect.lastForever || effect.duration > 0; });
    });
    std::erase_if(effects.diceComboSealList, [](auto& seal) { return seal.duration > 0; });
}
