#pragma once
#include "engine/base/AtEnd.h"
#include "game/net/RequestSender.h"
#include "game/rewards/UI_MessageIconNode.h"

#include <map>

// What a claim has brought. The account, the bag and the heroes have it already.
struct Claim {
    Reward reward;                   // all of it
    std::map<int, Reward> rewards;   // of each id that was granted
    std::vector<HeroDataPtr> heroes; // that came with it
    Dict next;                       // the achievement that follows the last one; empty if there is none
};

// A request that claims gifts, by its letters and further fields. Whether the reply tells of one gift ("reward") or of
// several ("claim_result_list", "reward_list"), it reads them.
Request<Claim> claimRequest(ActionName name, std::vector<int> ids, Dict fields);

// Stages' bonuses and achievements
Request<Claim> ActionClaimAchievementReward(std::vector<int> achievement_id_list);

// Claims, and lets each gift open and fly to the lobby's bars, which count up when it arrives; heroes are presented
// then. After a refusal the player is asked whether to try again. All this belongs to the lobby: whoever asked may go.
//
//     receiveButton->setTouchable(false);
//     if (co_await claimAndFly(ActionClaimAchievementReward({id}), {{id, {iconNode}}})) Claimed();
//     else receiveButton->setTouchable(true);
using ClaimIcons = std::map<int, std::vector<Ref<UI_MessageIconNode>>>; // of the ids that are shown
Asked<Claim> claimAndFly(Request<Claim> request, ClaimIcons icons);

// Only the flight, such as from a letter. The bars show the old amounts until all that keep a hold are over.
using BarHold = std::shared_ptr<AtEnd>;
BarHold holdBars();
void flyReward(UI_MessageIconNode& icon, const Reward& reward, BarHold hold = {});
float flightTime(const Reward& reward); // until it is counted
