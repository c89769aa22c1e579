/*
 * Follows one finger at a time: startTouching sets the indicator on a cell and may catch a die,
 * touchMoving breaks the path into single steps, and stopTouching lets go and may end the move
 * phase. A step rolls the held die, tells the listeners and asks the traps about the new cell. The
 * match hint and the delayed end are routines that are each started only after stopRoutines, so
 * they don't run side by side. init has to come before any touch.
 */
#include "game/battle/board/InputController.h"

#include "game/battle/board/DiceHelper.h"

#include <glm/geometric.hpp>

#include <algorithm>

void InputController::init(DiceController& board, TrapController& traps) {
    _board = &board;
    _traps = &traps;
    enableInput(false);
}

// Routines stop before the phase is replaced: forceInputEnd uses _movePhase unchecked and would
// otherwise end the new phase or follow a null pointer.
void InputController::enableInput(bool enabled, IGameStateInput* movePhase) {
    stopRoutines();
    _acceptInput = enabled;
    _movePhase = movePhase;
    if (!enabled) _touching = false;
    _endsSoon = false;
    _match = 0;
}

// The nearest centre decides the cell, so the point (2.6, 3.4) starts on x 3, z 3.
bool InputController::startTouching(glm::vec2 point) {
    IntVector2 cell(static_cast<int>(std::lround(point.x)), static_cast<int>(std::lround(point.y)));
    if (!_acceptInput || _touching || !_board->isOnBoard(cell)) return false;
    if (fence && !std::ranges::count(fence->from, cell)) return false;
    _touching = true;
    _endsSoon = false;
    _point = point;
    _indicator = {};
    _indicator.coordinate = cell;
    checkIfCatchDice();
    startHesitating();
    return true;
}

// Follows the finger's whole way since the last frame, so that a quick drag rolls through every cell that it crossed.
void InputController::touchMoving(glm::vec2 point) {
    constexpr float sample = 0.2f;
    glm::vec2 from = _point;
    // A drag of 1.1 cells gives five samples, 0.22 apart. _touching is asked again after each
    // step, because listeners and the move phase are called inside it and may end the touch.
    int samples = std::max(1, static_cast<int>(glm::distance(from, point) / sample));
    for (int i = 1; i <= samples && _touching; ++i) {
        _point = glm::mix(from, point, static_cast<float>(i) / static_cast<float>(samples));
        while (_touching) {
            auto direction = _indicator.nextStep(_point, [this](IntVector2 cell) {
                if (fence && !std::ranges::count(fence->over, cell)) return false;
                return _indicator.catchingDice ? _board->checkIfGridFree(cell) : _board->isOnBoard(cell);
            });
            if (direction == Direction()) break;
            step(direction);
        }
    }
}

void InputController::hold(const Dice& dice) {
    _touching = true;
    _indicator = {};
    _indicator.coordinate = dice.coordinate;
    _indicator.catchingDice = dice.id;
}

void InputController::roll(Direction direction) {
    _indicator.move(direction);
    if (_board->moveDice(_indicator.catchingDice, direction))
        diceRolled(*_board->find(_indicator.catchingDice), direction);
}

void InputController::step(Direction direction) {
    startHesitating();
    if (!_indicator.catchingDice) {
        _indicator.move(direction);
        checkIfCatchDice();
        if (!_indicator.catchingDice) return;
    } else {
        // A sealed die stays behind. It starts the move phase only if no other die could.
        bool rolls = !_board->find(_indicator.catchingDice)->isInSeal();
        // The phase starts before the die moves, so the first roll already belongs to it.
        if (_movePhase && !_movePhase->inputStarted() && (rolls || !_board->canAnyDiceRoll())) _movePhase->inputStart();
        _indicator.move(direction);
        if (!rolls) return;
        if (_board->moveDice(_indicator.catchingDice, direction))
            diceRolled(*_board->find(_indicator.catchingDice), direction);
    }
    auto& dice = *_board->find(_indicator.catchingDice);
    if (!dice.isInSeal() && _traps->checkIfTrapEffectTrigger(dice)) dicePoisoned(dice);
}

void InputController::checkIfCatchDice() {
    if (auto* dice = _board->getTakenDice(_indicator.coordinate)) _indicator.catchingDice = dice->id;
}

void InputController::stopTouching() {
    if (!_touching) return;
    stopRoutines();
    _touching = false;
    _match = 0;
    // Drags count down only once the phase has started: with drags at 2, the first release leaves
    // 1 and the second ends the move.
    _endsSoon = _movePhase && _movePhase->inputStarted() && (!fence || --fence->drags == 0);
    if (_endsSoon) start(forceInputEnd());
}

// A new touch during the wait cancels this through startHesitating. Under a fence there is no
// wait.
Routine InputController::forceInputEnd() {
    if (!fence) co_await unscaledSeconds(idleTime);
    _movePhase->inputEnd();
}

void InputController::startHesitating() {
    stopRoutines();
    _match = 0;
    if (matchDiceHelp) start(showMatch());
}

Routine InputController::showMatch() {
    co_await unscaledSeconds(hesitation);
    auto* held = _board->find(_indicator.catchingDice);
    if (auto match = held ? DiceHelper::findMatch(*_board, *held) : std::nullopt) _match = match->dice->id;
}
