#pragma once
#include "engine/base/Signal.h"
#include "engine/scene/Component.h"
#include "game/battle/board/Indicator.h"
#include "game/battle/board/TrapController.h"

#include <optional>
#include <vector>

// The part of a turn in which the player moves dice against the clock. It begins with the first die that rolls.
class IGameStateInput {
public:
    virtual void inputStart() = 0;
    virtual void inputEnd() = 0;
    virtual bool inputStarted() const = 0;

protected:
    ~IGameStateInput() = default;
};

// Turns the finger on the board into moves of dice. Points lie on the board plane, in cells.
class InputController : public Component {
public:
    static constexpr double idleTime = 2;   // real seconds without a finger that end the move phase
    static constexpr double hesitation = 3; // real seconds without a step after which a match is shown

    void init(DiceController& board, TrapController& traps);
    // Takes touches on the board; without a move phase dice roll freely.
    void enableInput(bool enabled, IGameStateInput* movePhase = nullptr);
    bool acceptsInput() const { return _acceptInput; }
    bool touching() const { return _touching; }
    bool endsSoon() const { return _endsSoon; } // nobody holds a die, and the move phase waits no longer than idleTime
    const Indicator& indicator() const { return _indicator; }

    bool matchDiceHelp = false; // for lessons
    struct Fence {
        std::vector<IntVector2> from, over; // where a drag may begin, and where it may lead
        int drags = 1;                      // a move ends as soon as the finger has let go so often
    };
    std::optional<Fence> fence;          // for lessons too
    int match() const { return _match; } // a die to which the player might bring the held one, when he hesitates

    bool startTouching(glm::vec2 point); // false if it means nothing
    void touchMoving(glm::vec2 point);
    void stopTouching();

    // Automatic play holds a die without a finger, while touches aren't taken. No trap catches it.
    void hold(const Dice& dice);
    void roll(Direction direction);
    void letGo() { _touching = false; }

    Signal<const Dice&, Direction> diceRolled; // one cell; the die stands there already
    Signal<const Dice&> dicePoisoned;          // the held one came onto a poison cell

private:
    void step(Direction direction);
    void checkIfCatchDice();
    Routine forceInputEnd();
    void startHesitating();
    Routine showMatch();

    DiceController* _board = nullptr;
    TrapController* _traps = nullptr;
    IGameStateInput* _movePhase = nullptr;
    Indicator _indicator;
    glm::vec2 _point{};
    bool _acceptInput = false, _touching = false, _endsSoon = false;
    int _match = 0;
};
