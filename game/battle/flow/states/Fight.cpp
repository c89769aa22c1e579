/*
 * Plays the blows of a round, the heroes' first and then the enemies'. Damage is calculated before
 * it is shown, and the result of the battle is checked only after the display is done.
 */
#include "game/battle/flow/GameStates.h"

Routine HeroAttack_GameState::play() {
    auto round = game.damage.calculateHeroDamage_Final(_comboBlockList);
    afterCalculation(round);
    // Read now, because the round is moved into the display.
    bool anybody = !round.attacks.empty();
    co_await display.heroesAttack(std::move(round));
    if (anybody && game.checkIfGameWin())
        goTo<GameWin_GameState>();
    else
        goTo<EnemyAttack_GameState>();
}

Routine EnemyAttack_GameState::play() {
    auto round = game.damage.calculateEnemyDamage_Final();
    co_await display.enemiesTurn();
    co_await afterCalculation(round.attacks);
    for (auto& skill : round.skills) co_await display.enemySkill(std::move(skill), false);
    co_await display.enemiesAttack(std::move(round.attacks));
    if (game.checkIfGameLose())
        goTo<GameLose_GameState>(InGameData::AfterDefeat::RoundEnd);
    else
        goTo<RoundEnd_GameState>();
}
