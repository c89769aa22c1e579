/*
 * Copies into a fresh record the figures that the run has gathered, while reward, team, friend and
 * achievement count keep their defaults until GameServices::endMission gets a reply that fills
 * them.
 */
#include "game/battle/flow/EndGameTempData.h"

EndGameTempData EndGameTempData::of(const InGameData& run) {
    EndGameTempData record;
    record.completedGameId = run.userGameId;
    record.completedMap = run.map;
    record.usedEnergy = run.energy;
    record.bestComboBlockList = run.bestComboBlockList;
    record.best_oneElement_DiceCleared = run.best_oneElement_DiceCleared;
    record.best_twoElement_DiceCleared = run.best_twoElement_DiceCleared;
    record.best_threeElement_DiceCleared = run.best_threeElement_DiceCleared;
    record.highest_totalDamageInOneTurn = run.highest_totalDamageInOneTurn;
    record.cumulative_Damage = run.cumulativeDamage;
    record.total_DiceCleared = run.totalDiceCleared;
    record.play_time = run.statistics.play_time;
    return record;
}
