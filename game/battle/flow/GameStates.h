#pragma once
#include "game/battle/flow/GameState.h"

// The pages of a battle. A turn goes from TurnStart to RoundEnd and back:
//
//   StartGame → StartupStory → BeforeFirstTimeStartTurn → TurnStart → TurnEnd → ChainReactionDone → HeroAttack →
//   EnemyAttack → RoundEnd → TurnStart …
//
// until GameWin, GameQuit, or GameLose, from which a continue leads back.
//
// The tutorial derives from them and fills in the hooks.

struct StartGame_GameState : GameState {
    using GameState::GameState;
    Routine play() override;

protected:
    virtual void prepareMission(); // before the first battle: the route
    virtual Routine beforeInitialDices() { return {}; }
    virtual Routine afterInitialDices() { return {}; }
};

struct StartupStory_GameState : GameState {
    using GameState::GameState;
    Routine play() override;
    static bool shouldPresentStory(const InGameData& inGameData);
};

struct BeforeFirstTimeStartTurn_GameState : GameState {
    using GameState::GameState;
    Routine play() override;

private:
    Routine firstTurnSkills();
};

// The player's turn: active skills, then moves against the clock.
struct TurnStart_GameState : GameState, IGameStateInput {
    using GameState::GameState;
    Routine play() override;

    void inputStart() override; // the first die rolls
    void inputEnd() override;   // let go, or time is up
    bool inputStarted() const override { return _inputStarted; }
    bool waitsForPlayer() const { return _open && !_inputStarted; }
    void useActiveSkill(InGame_Hero& hero) { _skill = game.start(activeSkill(hero), "active skill"); }
    void quit();

protected:
    virtual Routine afterTurnStart() { return {}; }
    virtual Routine afterActiveSkill() { return {}; }
    virtual bool hasClock() const { return true; } // else a move takes as long as it takes

private:
    void openInput();
    Routine activeSkill(InGame_Hero& hero);
    Routine freeMove(float seconds);
    Routine timer(float seconds);

    bool _open = false, _inputStarted = false, _inputEnded = false, _quit = false;
    RoutineHandle _timer, _skill;
    WaitList _playerDone;
};

// What the player has laid clears, new dice fall, and so on in a chain.
struct TurnEnd_GameState : GameState {
    using GameState::GameState;
    Routine play() override;

protected:
    virtual bool checkMoveValid() { return true; } // if not, the page ends there and its owner goes on

private:
    Routine clear(std::vector<int> dice);
    Routine refill(int comboQuota);
    Routine openChest(const Dice& chest);
    std::int64_t heal(const ComboBlock& block);
    void chargeActiveSkills(const ComboBlock& block);

    ComboBlock::List _comboBlockList; // of this turn, in the order of clearing
};

struct ChainReactionDone_GameState : GameState {
    ChainReactionDone_GameState(GameController& game, ComboBlock::List comboBlockList)
        : GameState(game),
          _comboBlockList(std::move(comboBlockList)) {}
    Routine play() override;

private:
    void recordBlocks();

    ComboBlock::List _comboBlockList;
};

struct HeroAttack_GameState : GameState {
    HeroAttack_GameState(GameController& game, ComboBlock::List comboBlockList)
        : GameState(game),
          _comboBlockList(std::move(comboBlockList)) {}
    Routine play() override;

protected:
    virtual void afterCalculation(AttackRound&) {} // may change what is shown

private:
    ComboBlock::List _comboBlockList;
};

struct EnemyAttack_GameState : GameState {
    using GameState::GameState;
    Routine play() override;

protected:
    virtual Routine afterCalculation(AttackRound&) { return {}; }
};

// Everything that lasts a number of rounds counts down; then a new turn begins.
struct RoundEnd_GameState : GameState {
    explicit RoundEnd_GameState(GameController& game, bool returnFromGameLose = false)
        : GameState(game),
          _returnFromGameLose(returnFromGameLose) {}
    Routine play() override;

protected:
    virtual Routine beforeRoundEnded() { return {}; }

private:
    Routine stateSystemEndCount();
    Routine skillEffectEndCount();
    Routine resetTurn();

    bool _returnFromGameLose; // this round has been counted already
};

struct GameWin_GameState : GameState {
    using GameState::GameState;
    Routine play() override;

private:
    void settleBossZone();
    Routine gainRewards();
    Routine farewell();
    Routine endMission();
};

// The player gives up.
struct GameQuit_GameState : GameState {
    using GameState::GameState;
    Routine play() override;
};

struct GameLose_GameState : GameState {
    GameLose_GameState(GameController& game, std::unique_ptr<GameState> nextGameState)
        : GameState(game),
          _nextGameState(std::move(nextGameState)) {}
    Routine play() override;

private:
    Routine offerContinue(bool& continued);
    Routine buyContinue(bool& continued);
    Routine revive();
    Routine endMission();

    std::unique_ptr<GameState> _nextGameState; // after a continue
};
