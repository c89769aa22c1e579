#pragma once
#include "game/features/talents/TalentQuote.h"
#include "game/net/Request.h"

#include <map>

// Places count from 1. What the replies don't bring is changed in the roster by the requests themselves.
Request<void> ActionTalentUpgrade(int userHeroId, int place, int level, TalentPayment payment);
// The slots: the giver's place → the receiver's. The giver leaves.
Request<void> ActionTalentInherit(int receiver, int giver, std::map<int, int> slots, TalentPayment payment);
Request<void> ActionTalentRemove(int userHeroId, int place);

// What the server adds to the chance of the next attempt, as fractions
struct AwakeBonus {
    double failure = 0, bought = 0;
};
struct AwakeResult {
    bool success = false;
    AwakeBonus bonus;
};
Request<AwakeResult> ActionTalentAwake(int userHeroId);
Request<AwakeBonus> ActionGetTalentAwakeBonus();
