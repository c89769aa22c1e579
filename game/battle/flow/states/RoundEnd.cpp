/*
 * Runs the end of a round as one chain of awaited steps: state damage, skill effects, traps, the
 * check for defeat or victory, then the new turn. Each step changes the run data first and shows
 * it after.
 */
#include "game/battle/flow/EffectCountdown.h"
#include "game/battle/flow/GameStates.h"

Routine RoundEnd_GameState::play() {
    co_await beforeRoundEnded();
    // A return from the defeat state skips countdowns, traps and checks, and goes straight to the
    // new turn.
    if (!_returnFromGameLose) {
        co_await stateSystemEndCount();
        co_await skillEffectEndCount();
        for (auto& release : game.traps().updateTrapEffectTurn()) co_await display.trapStrike(std::move(release));
        game.traps().updateTeamTrapState();
        display.trapStatesChanged();
        // Defeat is asked first, so it wins when both sides fall in the same round.
        if (game.checkIfGameLose()) co_return goTo<GameLose_GameState>(InGameData::AfterDefeat::NextRound);
        if (game.checkIfGameWin()) co_return goTo<GameWin_GameState>();
    }
    co_await resetTurn();
    goTo<TurnStart_GameState>();
}

Routine RoundEnd_GameState::stateSystemEndCount() {
    auto damage = game.damage.calculateStateDamage_With_UpdateStateCD();
    updateStateShieldCD(run);
    if (!damage.onEnemies.attacks.empty()) co_await display.stateDamage(std::move(damage.onEnemies), false);
    if (!damage.onHeroes.attacks.empty()) co_await display.stateDamage(std::move(damage.onHeroes), true);
}

Routine RoundEnd_GameState::skillEffectEndCount() {
    co_await game.trigger({TriggerEvent::onRoundEnd});
    if (updateSkillEffectCD(run)) {
        run.leaderHero()->updateHpMaxAndCurrent(false);
        for (auto* enemy : run.allAlivesInGameEnemyList()) enemy->updateHpMaxAndCurrent(false);
    }
    co_await display.effectsCountedDown();
}

Routine RoundEnd_GameState::resetTurn() {
    ++run.currentTurn;
    --run.turnRewardCount;
    run.updateDamageRecords();
    co_await display.turnReset();
    // Saved last, so that the save holds the raised turn number.
    game.save();
}
