#pragma once
#include "game/battle/board/TrapController.h"
#include "game/battle/board/Zone.h"
#include "game/battle/skills/SkillDisplay.h"

class GameController;
struct Item;

// What the heroes or the enemies do with their normal attacks, or statuses with their victims. The damage has been
// dealt; the answers of skills belong around the hits of their signature.
struct AttackRound {
    std::vector<InGameAttackData> attacks; // in the order in which they were decided
    SkillAnswers beforeAtk_skillEffectDict, afterAtk_skillEffectDict;
    bool isFullStrike = false;
};

// A reward as the battle shows it: all that looks alike as one icon.
struct ShownReward {
    enum class Kind { Chip, Stone, OtherItem, Hero };
    Kind kind{};
    int display = 0;          // 0 normal, 1 silver, 2 gold
    int display_priority = 0; // of an item
    int quantity = 0;
};

// What the player picked after a defeat, for the lobby to open.
enum class LoseAdviceChoice { None, Upgrade, Team, Summon, Inventory };

// How a battle is shown. The flow decides everything first and asks for the pictures afterwards: it awaits each routine
// before it goes on, and nothing that a display does or leaves out changes the battle, except for the answers that it
// brings back from the player. As it stands it is silent: no time passes, and whoever is asked gives up.
//
// Records that a routine gets by reference live until the battle is over; what belongs to the moment comes by value.
class BattleDisplay : public SkillDisplay {
public:
    // --- The battle opens
    struct Opening {
        const Zone& zone;
        const ZoneLayout& layout;
        const std::vector<ZoneTrap>& zoneTrapList; // all kinds of traps; the layout says which lie where
        IntVector2 keyCoor;                        // (-1, -1) for none
        const char* music;                         // goes on if it plays already
        bool storyMode;                            // a story comes first
    };
    // Under the loading overlay: the field, the fighters, the HUD
    virtual Routine openBattle(GameController&, Opening) { return {}; }
    virtual Routine showDialog(std::vector<int> /*dialogIds*/, bool& /*skipped*/) { return {}; }
    virtual Routine announceMission() { return {}; } // first turn of the first battle
    virtual Routine announceChest() { return {}; }
    virtual Routine announceBoss() { return {}; }

    // --- Input and time
    virtual void enableInput(bool /*board*/, bool /*widgets*/) {}
    virtual void startTimer(float /*seconds*/) {} // the flow itself ends the turn when they are over
    virtual void stopTimer() {}
    virtual void resetTimer() {}
    virtual Routine freeMove(float /*seconds*/) { return {}; } // the HUD's skill timer, while dice roll freely

    // --- The board. The dice have changed already; their ids stay.
    virtual Routine diceRest() { return {}; }                                           // the shown dice have caught up
    virtual Routine diceFall(std::vector<int> /*ids*/, bool /*initial*/) { return {}; } // one after the other
    virtual Routine diceChange(std::vector<int> /*ids*/) { return {}; }                 // by a skill
    virtual Routine diceDestroyed(std::vector<Dice>) { return {}; }                     // by a skill
    virtual Routine trapStrike(TrapStrike) { return {}; }
    virtual void diePoisoned(const Dice&) {} // held by the player
    struct ClearedBlock {
        std::vector<Dice> dice;
        ComboBlock block;
        std::int64_t heal = 0;                                       // of a heart block
        std::vector<std::pair<InGame_Hero*, std::int64_t>> previews; // new attack values above heroes
        std::vector<Routine> answers;                                // of skills to the healing, beside everything else
    };
    virtual Routine blockCleared(ClearedBlock) { return {}; } // ends when the next block may go
    virtual Routine chestOpened(Dice, std::vector<ShownReward>) { return {}; }

    // --- The fight
    virtual Routine showAttackValues(std::vector<std::pair<InGame_Hero*, std::int64_t>>) { return {}; }
    virtual Routine heroesAttack(AttackRound) { return {}; } // none attacks: the dice sink all the same
    // Each enemy skill shows itself; this puts camera and light back after it.
    virtual Routine enemySkillsBegin() { return {}; }
    virtual Routine enemySkillDone() { return {}; }
    virtual Routine preemptiveSkillsEnd() { return {}; } // the dice come back before the first turn
    virtual Routine enemiesAttack(AttackRound) { return {}; }
    virtual void heroActiveSkillStart(InGame_Hero&) {} // its count-down starts anew
    virtual void heroActiveSkillDone() {}

    // --- The round ends
    virtual Routine stateDamage(AttackRound, bool /*heroes*/) { return {}; }
    virtual Routine effectsCountedDown(bool /*hitPointsChanged*/, bool /*sealsChanged*/) { return {}; }
    virtual Routine turnReset() { return {}; } // everything shows its current values, the dice are back

    // --- The battle is over
    virtual Routine battleWon(std::vector<ShownReward>) { return {}; }
    virtual Routine missionWon() { return {}; }
    virtual Routine heroesDefeated() { return {}; }
    struct ContinueOffer {
        int credits;          // its price; 0 in the tutorial, where there is no refusing
        const Reward& reward; // what would be lost
    };
    virtual Routine offerContinue(ContinueOffer, bool& /*accepted*/) { return {}; }
    virtual Routine offerCredits(int /*price*/, bool& /*bought*/) { return {}; } // too little for the continue
    virtual Routine revived() { return {}; }
    virtual Routine adviseAfterDefeat(const Map&, LoseAdviceChoice&) { return {}; }
    virtual Routine showError(std::string /*text*/, bool /*noNetwork*/) { return {}; } // until the player wants a retry

    enum class Next { Battle, Lobby };
    virtual void leaveBattle(Next) {} // the scene makes way
};
