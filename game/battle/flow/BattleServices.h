#pragma once
#include "engine/scene/Routine.h"
#include "game/battle/board/Zone.h"
#include "game/battle/flow/EndGameTempData.h"
#include "game/battle/flow/MissionReport.h"

#include <functional>

// Server settings that change a battle.
struct BattleSettings {
    int inputTime = 7;                  // seconds of a move
    float healingRadio = 0.05f;         // of the team's hit points, for each die of a heart block
    float healingDivision = 6;          // hearts in a block that heal everything in a fever; more than 2
    std::vector<int> elementDiceCDList; // what a cleared die with one, two and three elements charges; else each 1
    bool freeContinue = false;          // as long as the player hasn't won the tutorial's stage
};

// How a request went. One that failed may be sent again.
struct RequestOutcome {
    bool success = false, noNetwork = false;
    std::string error; // for the player
};
struct ContinueOutcome : RequestOutcome {
    int nextPrice = -1; // of another one; -1 for none
};

// What a battle needs from outside: static data, files, the server.
class BattleServices {
public:
    virtual ~BattleServices() = default;
    virtual std::shared_ptr<const BattleField> field(int zone_id) = 0; // none if the static data lacks it
    virtual BattleSettings settings() { return {}; }

    virtual void saveSnapshot(const InGameData&, bool /*backup*/) {}
    virtual double savedPlayTime() { return 0; }
    virtual void savePlayTime(double /*seconds*/) {}

    // The reply completes the record for the lobby.
    virtual Returning<RequestOutcome> endMission(MissionReport, EndGameTempData&) = 0;
    // Pays for the continue that the run offers, after a try before whose answer was lost, maybe. `refused` hears that
    // nothing was paid, also when the game starts anew.
    virtual Returning<ContinueOutcome> buyContinue(const InGameData&, bool /*lostBefore*/,
                                                   std::function<void()> /*refused*/) = 0;
    virtual int credit() { return 0; } // the player's balance

    virtual void missionStarted(const InGameData&) {} // its first battle is laid out
    enum class Event { StageComplete, StageFail, StageContinue, StageContinueWithPayment, StageExist };
    virtual void track(Event, const InGameData&) {}
};
