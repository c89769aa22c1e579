#include "engine/scene/World.h"
#include "game/battle/board/DiceHelper.h"
#include "game/battle/flow/GameStates.h"

#include <cmath>
#include <limits>

Routine TurnAutoStart_GameState::play() {
    game.enableInput(false, true);
    float seconds = game.inputTime();
    display.startTimer(seconds, false); // the game needs no alarm
    co_await moveDice(seconds);
    display.stopTimer();
    if (_quit)
        goTo<GameQuit_GameState>();
    else
        goTo<TurnEnd_GameState>();
}

Routine TurnAutoStart_GameState::moveDice(float seconds) {
    constexpr int enough = 40; // steps, after which no further die is taken
    _timeLeft = seconds;
    _moving = true;
    auto& input = game.input();
    co_await step(); // also when nothing can be moved: then the player can pause at least
    for (int steps = 0; steps < enough && mayGoOn();) {
        auto move = findMove();
        if (!move && steps == 0) move = findBlock(); // no turn passes standing still
        if (!move && steps == 0) move = findWayOut();
        if (!move) break;
        auto& [dice, path] = *move;
        input.hold(*game.board().find(dice));
        co_await step();
        for (std::size_t i = 0; i < path.size() && mayGoOn(); ++i, ++steps) {
            input.roll(path[i]);
            co_await step();
        }
        input.letGo();
    }
    _moving = false;
}

// Any die will do that can be rolled beside another of its element.
std::optional<TurnAutoStart_GameState::Move> TurnAutoStart_GameState::findMove() {
    std::vector<const Dice*> dice;
    for (auto& die : game.board().activeDices())
        if (!die.isInSeal()) dice.push_back(&die);
    while (!dice.empty()) {
        auto chosen = dice.begin() + run.random.below(static_cast<int>(dice.size()));
        if (auto match = DiceHelper::findMatch(game.board(), **chosen)) return Move((*chosen)->id, match->path);
        dice.erase(chosen);
    }
    return {};
}

// Where each die has a neighbour already, pairs still become threes.
std::optional<TurnAutoStart_GameState::Move> TurnAutoStart_GameState::findBlock() {
    for (auto& die : game.board().activeDices())
        if (auto path = DiceHelper::findBlock(game.board(), die)) return Move(die.id, std::move(*path));
    return {};
}

// On a board without either. What is marked already may go as well: a trap can keep it from ever clearing.
std::optional<TurnAutoStart_GameState::Move> TurnAutoStart_GameState::findWayOut() {
    std::vector<Move> moves;
    for (auto& die : game.board().activeDices())
        for (Direction side : Direction::sides)
            if (!die.isInSeal() && game.board().checkIfGridFree(die.coordinate + side.vector()))
                moves.push_back({die.id, {side}});
    return moves.empty() ? std::nullopt : std::optional(run.random.pick(moves));
}

Routine TurnAutoStart_GameState::step() {
    constexpr float length = 0.1f;
    co_await seconds(length);
    _timeLeft -= length;
    while (_paused && !_quit) co_await nextFrame();
}

void TurnAutoStart_GameState::setPaused(bool paused) {
    _paused = paused;
    if (std::isinf(_timeLeft)) return;
    if (paused)
        display.stopTimer();
    else
        display.resumeTimer();
}

// --- A fever

void TurnFeverStart_GameState::inputStart() {
    _inputStarted = true;
    game.runAtRealSpeed(true);
}

Routine TurnFeverStart_GameState::play() {
    display.resetSkillTimer(); // it has no clock
    game.enableInput(true, true, this);
    while (run.feverMode && !_inputEnded && !_quit && (_inputStarted || !run.autoMode)) co_await nextFrame();
    game.runAtRealSpeed(false);
    game.enableInput(false, true);
    if (_quit)
        goTo<GameQuit_GameState>();
    else if (run.autoMode && !_inputStarted)
        goTo<TurnAutoFeverStart_GameState>(std::move(_comboBlockList));
    else
        goTo<TurnFeverEnd_GameState>(std::move(_comboBlockList));
}

Routine TurnAutoFeverStart_GameState::play() {
    co_await moveDice(std::numeric_limits<float>::infinity());
    if (_quit)
        goTo<GameQuit_GameState>();
    else
        goTo<TurnFeverEnd_GameState>(std::move(_comboBlockList));
}
