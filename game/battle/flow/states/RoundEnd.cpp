#include "game/battle/flow/EffectCountdown.h"
#include "game/battle/flow/GameStates.h"

Routine RoundEnd_GameState::play() {
    co_await beforeRoundEnded();
    if (!_returnFromGameLose) {
        co_await stateSystemEndCount();
        co_await skillEffectEndCount();
        for (auto& release : game.traps().updateTrapEffectTurn()) co_await display.trapStrike(std::move(release));
        game.traps().updateTeamTrapState();
        display.trapStatesChanged();
        if (game.checkIfGameLose())
            co_return goTo<GameLose_GameState>(std::make_unique<RoundEnd_GameState>(game, true));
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
    SkillEffectOutput output;
    game.skills.checkIfPassiveSkillTrigger({TriggerEvent::onRoundEnd}, output);
    co_await game.play(output.takeAllSkillEffectFunc());

    // The damage that these skills have dealt, summed up for each victim
    AttackRound onHeroes, onEnemies;
    for (auto& skill : output.makeDamageDataList)
        for (auto& [target, detail] : skill.inGameAttackData.attackDetailDict) {
            auto& attacks = (target->asHero() ? onHeroes : onEnemies).attacks;
            auto known = std::ranges::find_if(attacks, [&](auto& attack) { return attack.detail(target); });
            if (known != attacks.end())
                known->detail(target)->attackValue += detail.attackValue;
            else
                attacks.push_back(InGameAttackData::createStateAttackData(*target, {}, detail.attackValue,
                                                                          detail.isDeadlyAtk, detail.afterDeadlyAtk));
        }
    if (!onEnemies.attacks.empty()) co_await display.stateDamage(std::move(onEnemies), false);
    if (!onHeroes.attacks.empty()) co_await display.stateDamage(std::move(onHeroes), true);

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
    game.save();
}
