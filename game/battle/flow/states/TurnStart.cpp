/*
 * Opens a turn and waits while the player moves dice or fires skills. play() sleeps on
 * _playerDone; the input, quit and skill methods set their flags first and wake it after, and it
 * then checks every reason to leave again. Skills still running are awaited before the next state
 * is chosen.
 */
#include "engine/base/Log.h"
#include "engine/scene/World.h"
#include "game/battle/flow/GameStates.h"

Routine TurnStart_GameState::play() {
    game.enableInput(false, false);
    // Whoever closed the game after a skill finds his turn begun.
    int turn = run.totalTurn + run.currentTurn;
    // The sum changes with each new turn, so the trigger fires once per turn: a save with
    // begunTurn 13 that resumes at 10 + 3 stays silent.
    if (std::exchange(run.begunTurn, turn) != turn) co_await game.trigger({TriggerEvent::OnTurnReset});
    if (game.checkIfGameWin()) co_return goTo<GameWin_GameState>();
    game.board().checkIfCreatedAnyBlocks();
    logInfo("Turn {}: the team has {} of {} hit points, {} enemies stand", run.currentTurn,
            run.leaderHero()->currentHp(), run.leaderHero()->maxHp(), run.allAlivesInGameEnemyList().size());
    openInput();
    co_await afterTurnStart();
    auto takenOver = [this] { return run.autoMode && waitsForPlayer(); };
    while (!_inputEnded && !_quit && !takenOver() && !game.checkIfGameWin()) co_await _playerDone;
    // What fells the last enemy is shown to its end, and a lesson may go on after any of them.
    for (std::size_t i = 0; i < _skills.size(); ++i) co_await _skills[i];
    // The order ranks the reasons: quitting beats a finished move, and a finished move goes to
    // TurnEnd even if no enemy is left.
    if (_quit)
        goTo<GameQuit_GameState>();
    else if (_inputEnded)
        goTo<TurnEnd_GameState>();
    else if (game.checkIfGameWin())
        goTo<GameWin_GameState>();
    else
        goTo<TurnAutoStart_GameState>();
}

void TurnStart_GameState::openInput() {
    _open = true;
    game.enableInput(true, true, this);
    // After a skill, play() may be asleep here and must look again whether auto mode takes over.
    if (run.autoMode) _playerDone.wakeAll();
}

// --- The move phase

void TurnStart_GameState::inputStart() {
    _inputStarted = true;
    game.runAtRealSpeed(true);
    // Without a clock the move lasts until something else calls inputEnd().
    if (!hasClock()) return;
    float seconds = game.inputTime();
    display.startTimer(seconds, true);
    _timer = game.start(timer(seconds), "turn timer");
}

Routine TurnStart_GameState::timer(float length) {
    co_await seconds(length);
    inputEnd();
}

void TurnStart_GameState::inputEnd() {
    // Only the first call counts, since both the clock and the end of the move may arrive here.
    if (std::exchange(_inputEnded, true)) return;
    _timer.stop();
    display.stopTimer();
    game.runAtRealSpeed(false);
    game.enableInput(false, true);
    _playerDone.wakeAll();
}

void TurnStart_GameState::quit() {
    _open = false;
    _quit = true;
    _playerDone.wakeAll();
}

// --- Active skills

Routine TurnStart_GameState::activeSkill(InGame_Hero& hero) {
    _open = false;
    game.enableInput(false, false);
    // Reset before the skill acts, so that a cooldown change by the skill itself is not
    // overwritten.
    hero.updateActiveSkillCD(hero.activeSkill_Max_CD);
    if (hero.pos != InGame_Character::Hero_Pos::Friend) ++run.heroActiveSkillUsedCountDict[hero.userHeroId];
    display.heroActiveSkillStart(hero);
    // Cleared first, because a value left from an earlier skill would grant another free move
    // below.
    game.freeMove = 0;
    auto output = game.skills.checkIfHeroActiveSkillTrigger(hero);
    if (!output.empty()) co_await display.heroActiveSkillTrigger(hero, std::move(output));
    if (game.freeMove > 0) co_await freeMove(game.freeMove);

    ++run.statistics.active_skill_use;
    game.board().checkIfCreatedAnyBlocks();
    display.heroActiveSkillDone();
    game.save();
    // After a victory the input stays closed, and play() is woken to leave.
    if (game.checkIfGameWin())
        _playerDone.wakeAll();
    else
        openInput();
    co_await afterActiveSkill();
}

// Lends the player the board for a fixed time in the middle of a skill. It leaves _inputEnded
// alone, so the turn's own move is still to come.
Routine TurnStart_GameState::freeMove(float length) {
    game.runAtRealSpeed(true);
    game.enableInput(true, false);
    display.startSkillTimer(length);
    co_await seconds(length);
    game.enableInput(false, false);
    display.resetSkillTimer();
    game.runAtRealSpeed(false);
}
