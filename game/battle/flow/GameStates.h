#pragma once
#include "game/battle/flow/GameState.h"

// The pages of a battle. A turn goes from TurnStart to RoundEnd and back:
//
//   StartGame → StartupStory → BeforeFirstTimeStartTurn → TurnStart → TurnEnd → ChainReactionDone → HeroAttack →
//   EnemyAttack → RoundEnd → TurnStart …
//
// until GameWin, GameQuit, or GameLose, from which a continue leads back. Automatic play puts TurnAutoStart between
// TurnStart and TurnEnd. A fever lets the same turn go on after TurnEnd, with TurnFeverStart, or TurnAutoFeverStart,
// and TurnFeverEnd.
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
    bool canPause() const override { return waitsForPlayer(); }
    void quit() override;
    void automaticPlayChanged() { _playerDone.wakeAll(); }
    void useActiveSkill(InGame_Hero& hero) { _skills.push_back(game.start(activeSkill(hero), "active skill")); }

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
    RoutineHandle _timer;
    std::vector<RoutineHandle> _skills; // of this turn
    WaitList _playerDone;
};

// The game moves the dice in place of the player: it rolls single ones beside others of their element. It uses no
// skill.
struct TurnAutoStart_GameState : GameState {
    using GameState::GameState;
    Routine play() override;
    bool canPause() const override { return _moving && !_quit; }
    void setPaused(bool paused) override;
    void quit() override { _quit = true; }

protected:
    Routine moveDice(float seconds);
    bool _quit = false;

private:
    bool mayGoOn() const { return _timeLeft > 0 && !_quit; }
    using Move = std::pair<int, std::vector<Direction>>; // of a die by its id
    std::optional<Move> findMove();
    std::optional<Move> findBlock();
    std::optional<Move> findWayOut();
    Routine step(); // takes its time, and waits for the end of a pause

    float _timeLeft = 0; // infinite without a clock
    bool _moving = false, _paused = false;
};

// What the player has laid clears, new dice fall, and so on in a chain.
struct TurnEnd_GameState : GameState {
    using GameState::GameState;
    Routine play() override;

protected:
    virtual bool checkMoveValid() { return true; } // if not, the page ends there and its owner goes on
    Routine clear(std::vector<int> dice);
    Routine refill(int comboQuota);
    virtual float healedShare(int hearts) const; // of the team's hit points
    virtual int chargeOf(const ComboBlock& block) const;
    virtual bool inFever() const { return run.feverMode; }

    ComboBlock::List _comboBlockList; // of this turn, in the order of clearing

private:
    Routine openChest(const Dice& chest);
    std::int64_t heal(const ComboBlock& block);
};

// As long as a fever lasts, the player goes on in the same turn without a clock.
struct TurnFeverStart_GameState : GameState, IGameStateInput {
    TurnFeverStart_GameState(GameController& game, ComboBlock::List comboBlockList)
        : GameState(game),
          _comboBlockList(std::move(comboBlockList)) {}
    Routine play() override;

    void inputStart() override;
    void inputEnd() override { _inputEnded = true; }
    bool inputStarted() const override { return _inputStarted; }
    bool canPause() const override { return !_inputStarted && !_inputEnded && !_quit; }
    void quit() override { _quit = true; }

private:
    ComboBlock::List _comboBlockList; // of this turn so far
    bool _inputStarted = false, _inputEnded = false, _quit = false;
};

struct TurnAutoFeverStart_GameState : TurnAutoStart_GameState {
    TurnAutoFeverStart_GameState(GameController& game, ComboBlock::List comboBlockList)
        : TurnAutoStart_GameState(game),
          _comboBlockList(std::move(comboBlockList)) {}
    Routine play() override;

private:
    ComboBlock::List _comboBlockList;
};

// Clears what the fever has brought, without pauses and with few chains. Large heart blocks heal much more.
struct TurnFeverEnd_GameState : TurnEnd_GameState {
    TurnFeverEnd_GameState(GameController& game, ComboBlock::List comboBlockList) : TurnEnd_GameState(game) {
        _comboBlockList = std::move(comboBlockList);
    }
    Routine play() override;

protected:
    float healedShare(int hearts) const override;
    int chargeOf(const ComboBlock& block) const override { return block.blockSize; }
    bool inFever() const override { return true; }

private:
    int drawChains();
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
    GameLose_GameState(GameController& game, InGameData::AfterDefeat next) : GameState(game), _next(next) {}
    Routine play() override;

private:
    Returning<bool> offerContinue(); // whether the battle goes on
    Returning<bool> buyContinue();
    Routine revive();
    Routine endMission();

    InGameData::AfterDefeat _next;
};
