#pragma once
#include "game/rewards/Claim.h"
#include "game/rewards/ClaimEntry.h"

#include <vector>

// The server's lists of tasks: where each stands in a reply, and how its gifts are claimed

struct TaskSection {
    std::string_view key, idKey, doneKey; // "um", "mission_id", "completed"
    Request<Claim> (*claim)(int id);
    std::string_view opens = {}; // the screen where it all gets done; else its entries say so themselves
};

struct TaskList {
    std::string_view name; // in templates and texts
    ActionName ask;
    std::string_view wanted; // the sections, as JSON
    std::vector<TaskSection> sections;
    bool followed = false; // a claimed one makes room for the next

    static const TaskList& find(std::string_view name);
};

Request<std::vector<ClaimEntry>> ActionGetTaskList(const TaskList& list);

Request<Claim> ActionClaimDailyMissionReward(int mission_id);
Request<Claim> ActionClaimWeeklyMissionReward(int mission_weekly_id);
Request<Claim> ActionClaimNewbieMissionReward(int mission_id);
Request<Claim> ActionClaimPaymentBonus(int payment_bonus_id);
// Those of one kind alone. The daily list has those of kind 1.
Request<std::vector<ClaimEntry>> ActionGetUserPaymentBonusList(int type);
