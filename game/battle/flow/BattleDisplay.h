#pragma once
#include "game/battle/board/TrapController.h"
#include "game/battle/board/Zone.h"
#include "game/battle/flow/EndGameTempData.h"
#include "game/battle/skills/SkillDisplay.h"

class GameController;

// What the heroes or the enemies do with their normal attacks, or statuses to their victims. The damage has been dealt;
// the answers of skills belong around the hits of their signature.
struct AttackRound {
    std::vector<InGameAttackData> attacks;
    SkillAnswers beforeAtk_skillEffectDict, afterAtk_skillEffectDict;
    bool isFullStrike = false;
};
using AttackValues = std::vector<std::pair<InGame_Hero*, std::int64_t>>; // to be shown above the heroes

// A reward as the battle shows it: all that looks alike as one icon.
struct ShownReward {
    std::optional<Item::ItemType> itemType; // none for heroes
    int display = 0;                        // 0 normal, 1 silver, 2 gold
    int display_priority = 0;               // of an item
    int quantity = 0;
};

// How a battle is shown. The flow decides everything first and asks for the pictures afterwards: it awaits each routine
// before it goes on, and nothing that a display does or leaves out changes the battle, except for the answers that it
// brings back from the player. As it stands it is silent: no time passes, and whoever is asked gives up.
class BattleDisplay : public SkillDisplay {
public:
    // --- The battle opens
    struct Opening {
        std::shared_ptr<const BattleField> field;
        IntVector2 keyCoor; // (-1, -1) for none
        const char* music;  // goes on if it plays already
        bool storyMode;     // a story comes first
    };
    virtual Routine openBattle(Opening) { return {}; } // under the loading overlay: the field, the fighters, the HUD
    virtual Returning<bool> showDialog(std::vector<int> /*dialogIds*/) { return {}; } // whether it was skipped
    virtual Routine announceMission() { return {}; }                                  // first turn of the first battle
    virtual Routine announceChest() { return {}; }
    virtual Routine announceBoss() { return {}; }

    // --- Input and time
    virtual void enableInput(bool /*board*/, bool /*widgets*/) {}
    virtual void startTimer(float /*seconds*/, bool /*hurries*/) {} // the flow itself ends the turn when they are over
    virtual void stopTimer() {}
    virtual void resumeTimer() {}
    virtual void startSkillTimer(float /*seconds*/) {} // while a skill lets dice roll freely
    virtual void resetSkillTimer() {}

    // --- The board. The dice have changed already.
    virtual Routine diceRest() { return {}; }                                           // what is shown has caught up
    virtual Routine diceFall(std::vector<int> /*ids*/, bool /*initial*/) { return {}; } // one after the other
    virtual Routine diceChange(std::vector<int> /*ids*/) { return {}; }                 // by a skill
    virtual Routine diceDestroyed(std::vector<Dice>) { return {}; }                     // by a skill
    virtual Routine trapStrike(TrapStrike) { return {}; }
    virtual void trapStatesChanged() {}
    struct ClearedBlock {
        std::vector<Dice> dice;
        ComboBlock block;
        bool inFever = false;         // then the next one doesn't wait
        std::int64_t heal = 0;        // of a heart block
        std::vector<Routine> answers; // of skills to the healing, beside everything else
        AttackValues attackValues;    // so far, of the heroes that this block charges
    };
    virtual Routine blockCleared(ClearedBlock) { return {}; } // ends when the next block may go
    virtual Routine blocksCleared() { return {}; }            // and this when new dice may fall
    virtual Routine chestOpened(Dice, std::vector<ShownReward>) { return {}; }

    // --- The fight
    virtual Routine showAttackValues(AttackValues) { return {}; }
    virtual Routine heroesAttack(AttackRound) { return {}; } // nobody may: then the dice sink all the same
    virtual Routine enemiesTurn() { return {}; }             // their count-downs have moved on
    // The routine shows the skill itself; this frames it. Before the first turn the dice come back afterwards.
    virtual Routine enemySkill(Routine, bool /*beforeFirstTurn*/) { return {}; }
    virtual Routine enemiesAttack(AttackRound) { return {}; } // once a round, even if nobody does
    virtual void heroActiveSkillStart(InGame_Hero&) {}        // its count-down starts anew
    virtual void heroActiveSkillDone() {}

    // --- The round ends
    virtual Routine stateDamage(AttackRound, bool /*onHeroes*/) { return {}; }
    virtual Routine effectsCountedDown() { return {}; } // states, shields, seals and hit points as they are now
    virtual Routine turnReset() { return {}; }          // all values as they are now; the dice are back

    // --- The battle is over
    virtual Routine battleWon(std::vector<ShownReward>) { return {}; }
    virtual Routine missionWon() { return {}; }
    virtual Routine heroesDefeated() { return {}; }
    // Until the player wants to continue or gives up. A price of 0: the tutorial's, which can't be refused.
    virtual Returning<bool> offerContinue(int /*credits*/, Reward /*atStake*/) { return {}; }
    virtual Returning<bool> offerCredits(int /*price*/) { return {}; } // he has too few; whether he has bought some
    virtual Routine revived() { return {}; }
    virtual Returning<LoseAdviceChoice> adviseAfterDefeat() { return {}; }
    virtual Routine showError(std::string /*text*/, bool /*noNetwork*/) { return {}; } // until the player wants a retry
    virtual std::shared_ptr<void> coverScreen() { return {}; } // as long as it is held: the server takes its time

    enum class Next { Battle, Lobby };
    virtual void leaveBattle(Next) {}
};
