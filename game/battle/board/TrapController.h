#pragma once
#include "game/battle/board/DiceController.h"

// What traps of one kind did, to be shown.
struct TrapStrike {
    TrapType type = TrapType::None;
    std::int64_t damage = 0;             // to the team
    std::vector<Dice> destroyed;         // dice that left the board
    std::vector<int> changed;            // dice whose looks changed
    std::vector<IntVector2> newlyPoison; // cells from which poison has just reached the team
    bool relieve = false;                // an effect ended
};

// The traps under the dice. They go off when a die stands on their cell at the end of the player's move, and last a
// number of round ends. Poison also catches the die that the player holds.
class TrapController {
public:
    TrapController(InGameData& inGameData, DiceController& board) : _inGameData(inGameData), _board(board) {}

    // Does the die stand on traps other than those of one excepted kind?
    bool checkIfDiceOnTrap(const Dice& dice, std::span<const TrapType> exceptTypeList = {}) const;
    // The held die has come onto its cell: true if that poisoned the team. The damage follows at the turn's end.
    bool checkIfTrapEffectTrigger(const Dice& dice);
    // The board after the move: damage first, then poison, then what changes dice. All kinds but seals and poison
    // strike again at each turn's end as long as they last.
    std::vector<TrapStrike> checkIfTrapEffectTriggerAfterInput();
    // The dice that are about to be cleared, by their ids. Traps strike before, so blocks that they will break don't
    // count.
    std::vector<int> shakingDice() const;

    // Round end
    std::vector<TrapStrike> updateTrapEffectTurn(); // dice released from their seals
    void updateTeamTrapState();

private:
    using Effects = std::vector<TrapTriggeredEffect>;
    Effects dueEffects() const; // what is recorded, and what goes off under the dice as they stand
    TrapStrike strike(TrapType type, const Effects& effects);
    void poison(const TrapTriggeredEffect& effect);
    std::vector<TrapState>& teamStates() const { return _inGameData.leaderHero()->team->trapStateList; }

    InGameData& _inGameData;
    DiceController& _board;
    bool _struck = false; // in this round
};
