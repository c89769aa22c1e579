#pragma once
#include "engine/scene/Component.h"
#include "game/battle/board/InputController.h"
#include "game/battle/flow/BattleDamage.h"
#include "game/battle/flow/BattleServices.h"
#include "game/battle/flow/MissionControl.h"
#include "game/battle/flow/PlayClock.h"

#include <functional>
#include <typeindex>

class GameState;

// Drives one battle of a mission, from page to page (GameState). What the pages share stands here: the run, its board,
// and the few things that all of them do.
class GameController : public Component, public SkillController_CallBack, public MissionControl {
public:
    // All of them must outlive the battle.
    GameController(InGameData& inGameData, BattleServices& services, BattleDisplay& display);
    ~GameController() override;

    InGameData& inGameData;
    BattleServices& services;
    BattleDisplay& battleDisplay;
    const BattleSettings settings;
    SkillSys_Controller skills;
    BattleDamage damage;
    PlayClock playClock;
    DiceController& board() { return *_board; }
    TrapController& traps() { return *_traps; }
    InputController& input() { return *_input; }

    // --- Pages
    template <class State, class... Arguments> void setNextState(Arguments&&... arguments) {
        setNextState(std::make_unique<State>(*this, std::forward<Arguments>(arguments)...));
    }
    void setNextState(std::unique_ptr<GameState> state);
    template <class State> bool isInGameState() const { return dynamic_cast<const State*>(_gameState.get()); }
    GameState* gameState() const { return _gameState.get(); }
    void startBattle(); // with the first page
    // The tutorial puts its own pages in the place of others. They are made from the page that they replace.
    template <class State, class Replacement> void replaceState() {
        _replacements[typeid(State)] = [](GameState&& state) -> std::unique_ptr<GameState> {
            return std::make_unique<Replacement>(static_cast<State&&>(state));
        };
    }

    // --- What the pages do
    void layBoard(const BattleField& field);     // of the current district
    Routine trigger(SkillEvent event);           // the skills that answer it, and what shows them
    Routine play(std::vector<Routine> routines); // one after the other
    void enableInput(bool board, bool widgets, IGameStateInput* movePhase = nullptr);
    void save(); // the mission's snapshot, with the board as it is
    // Sends it while something is shown, and then waits until the server has taken it; the player is told of each
    // failure. The reply completes the record for the lobby.
    Routine sendReport(MissionReport report, std::shared_ptr<EndGameTempData> record, Routine meanwhile = {});

    bool checkIfGameWin() const { return inGameData.allAlivesInGameEnemyList().empty(); }
    bool checkIfGameLose() const { return inGameData.leaderHero()->currentHp() <= 0; }
    float inputTime() const; // seconds of a move
    float freeMove = 0;      // seconds that the skill in use grants to roll dice freely

    // --- What the player does beside moving dice
    virtual void onActiveSkillTrigger(InGame_Hero& hero); // ignored unless it may be used now
    bool canPause() const override;
    void setPaused(bool paused) override;
    void quitMission() override;
    float inGameSpeed() const override { return _inGameSpeed; }
    void setInGameSpeed(float speed) override;
    void runAtRealSpeed(bool realSpeed);
    void setAutoMode(bool automatic); // the game moves the dice, at once or from the next turn on

    // --- What skills ask of the battle
    SkillDisplay& display() override { return battleDisplay; }
    bool checkIfFullStrike(const ComboBlock::List& list) override { return damage.checkIfFullStrike(list); }
    MakeDamageData calculateActiveSkillDamage(const SkillDamage& skill) override {
        return damage.calculateActiveSkillDamage(skill);
    }
    bool activSkillReady_checkDiceCount(const std::vector<Element::Type>& elementList, int count, bool two,
                                        bool three) override;
    int activeSkill_getDestroyDicesCount(const DiceDestroy& destroy, bool two, bool three) override;
    Routine activeSkill_changeDices(const DiceChange& change) override;
    Routine activeSkill_destroyDices(const DiceDestroy& destroy) override;
    Routine activeSkill_resetAllDices() override;
    void enableDicesFreeMove(float seconds) override;

protected:
    void onCreated() override;
    virtual std::unique_ptr<DiceController> makeBoard(const IntRect& zone, const DiceController::DiceSettings& dice);

private:
    Routine playStates();
    Routine refillAfter(std::vector<Dice> destroyed);

    std::unique_ptr<DiceController> _board;
    std::unique_ptr<TrapController> _traps;
    Ref<InputController> _input;
    std::unique_ptr<GameState> _gameState, _nextState;
    std::map<std::type_index, std::function<std::unique_ptr<GameState>(GameState&&)>> _replacements;
    float _inGameSpeed = 1; // each battle begins so
    bool _atRealSpeed = false;
};
