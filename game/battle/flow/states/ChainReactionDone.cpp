/*
 * Turns the cleared blocks into the heroes' attack values in two passes, first by talents, then by
 * criticals. After each pass skills get their chance to react and the values are shown as they
 * then stand. The blocks are then recorded and handed to the heroes' attack.
 */
#include "game/battle/flow/GameStates.h"

Routine ChainReactionDone_GameState::play() {
    game.enableInput(false, true);
    auto& damage = game.damage;
    damage.initEachHeroAttackByTalentResult(_comboBlockList);
    co_await game.trigger({TriggerEvent::OnChainReactionDone, nullptr, &_comboBlockList});
    co_await display.showAttackValues(damage.attackValues(_comboBlockList));

    int criticalCount = damage.initEachHeroCriticalResult(_comboBlockList);
    run.statistics.critical_trigger += criticalCount;
    // Stored before the trigger, so that the skills it sets off find values with the criticals in
    // them, and again below, since those skills may change them.
    for (auto& [hero, value] : damage.attackValues(_comboBlockList)) hero->lastNormalAttackValue = value;
    co_await game.trigger({TriggerEvent::OnCriticalCountEnd, nullptr, &_comboBlockList});
    auto attackValues = damage.attackValues(_comboBlockList);
    for (auto& [hero, value] : attackValues) hero->lastNormalAttackValue = value;
    co_await display.showAttackValues(std::move(attackValues));

    // Without blocks the heroes have no turn to attack, and there is nothing to record.
    if (_comboBlockList.empty()) co_return goTo<EnemyAttack_GameState>();
    // Has to read the list before it is moved into the next state.
    recordBlocks();
    goTo<HeroAttack_GameState>(std::move(_comboBlockList));
}

void ChainReactionDone_GameState::recordBlocks() {
    run.bestComboBlockList = ComboBlock::compareComboBlockList(run.bestComboBlockList, _comboBlockList);
    auto counts = ComboBlock::getDiceClearedCount(_comboBlockList);
    auto& [ones, twos, threes] = counts;
    // The three counts are replaced together, judged by their sum: 5, 2 and 0 beat 6, 0 and 0. On
    // a tie the older record stays.
    if (ones + twos + threes >
        run.best_oneElement_DiceCleared + run.best_twoElement_DiceCleared + run.best_threeElement_DiceCleared) {
        run.best_oneElement_DiceCleared = ones;
        run.best_twoElement_DiceCleared = twos;
        run.best_threeElement_DiceCleared = threes;
    }
    auto& statistics = run.statistics;
    for (auto& block : _comboBlockList) {
        run.totalDiceCleared += block.blockSize;
        statistics.diceClear(block.type, block.blockSize);
    }
    statistics.multiElementDiceClear(2, twos);
    statistics.multiElementDiceClear(3, threes);
    // Here count is the number of alike blocks, not of dice; the dice are in blockSize.
    for (auto& [block, count] : ComboBlock::getComboBlockDict(_comboBlockList)) {
        statistics.connectDiceClear(block.type, block.blockSize, count);
        statistics.max_connect_block_clear = std::max(statistics.max_connect_block_clear, count);
    }
}
