#pragma once
#include "game/core/TimeWindow.h"
#include "server/Rules.h"

// Daily and weekly tasks, those of newcomers, and achievements: lists in server.json whose entries say what must happen
// how often ("kind", "step") and what that is worth.
namespace Tasks {
int progress(const Account& account, std::string_view list, const Dict& task);
bool claimed(const Account& account, std::string_view list, int id);
bool anyReward(const Rules& rules, const Account& account, std::string_view list); // that waits to be claimed
bool anyPaymentBonus(const Rules& rules, const Account& account);                  // for what was paid today
// An achievement shows once the one before it has been claimed.
bool isOpen(const Account& account, const Dict& achievement);

// An event runs from one date to another, or starts anew every so many "days". If it doesn't run for all of them, it
// waits "after" so many and is "open" for some.
TimeWindow windowOf(const Dict& event, std::int64_t now);
TimeWindow roundOf(const Dict& event, std::int64_t now); // with the days on which it rests

// The goals of a stage: finish it, within its turn limit, without a continue
constexpr int goalsOfStage = 3;
inline int goalOfStage(int map_id, int goal) {
    return map_id * 100 + goal;
}
} // namespace Tasks
