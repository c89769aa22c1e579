/*
 * Fills the daily records from the server's replies and works out the next login bonus from the
 * last claim. Each constructor copies entries from a JSON object, and an optional entry that is
 * absent leaves the member's default standing. The next claim's time joins the player's record
 * with the bonus table of the current settings.
 */
#include "game/model/DailyRecords.h"

#include "game/model/Entries.h"
#include "game/model/LocalSettingData.h"
#include "game/model/LoginBonusDay.h"

UserLuckyDrawInfo::UserLuckyDrawInfo(const Dict& source)
    : rewardList(convertedList<Reward>(listAt(source, "reward"))),
      rewardSpriteNameList(convertedList<std::string>(listAt(source, "asset"))) {
    readEntries(source, "draw_date", draw_date, "max_draw_count", max_draw_count, "today_draw_count", today_draw_count,
                "consecutive_day", consecutive_day);
    // The mere presence of the entry means that there is a next draw: without a credit in it the
    // price is 0, and without the entry it stays -1.
    if (source.contains("requirement")) {
        require_credit = 0;
        readOptional(objectAt(source, "requirement"), "credit", require_credit);
    }
}

UserLoginBonusInfo::UserLoginBonusInfo(const Dict& source) {
    readEntries(source, "last_claim_id", last_claim_id, "last_claim_ts", last_claim_ts);
}

int UserLoginBonusInfo::nextClaimId() const {
    return LoginBonusDay::after(last_claim_id);
}

// The interval belongs to the bonus that comes next, not to the one last claimed. If the table has
// none, the time is that of the last claim itself.
std::int64_t UserLoginBonusInfo::nextClaimTime() const {
    auto settings = LocalSettingData::current();
    std::int64_t interval = 0;
    readOptional(objectAt(settings->loginBonusRewardDict, std::to_string(nextClaimId())), "interval", interval);
    return last_claim_ts + interval;
}

UserSpecialDailyBonusInfo::UserSpecialDailyBonusInfo(const Dict& source) {
    readOptional(source, "url", url);
}

UserSideMissionInfo::UserSideMissionInfo(const Dict& source) {
    readEntries(source, "assign_ts", assign_ts, "count", count, "difficulty", difficulty);
    readOptional(source, "reward", reward, "refresh", refresh, "immediate_assign_requirement",
                 immediate_assign_requirement);
    for (auto& entry : listAt(source, "task_list")) {
        // Added before the type check, so an entry that isn't an object still takes its place as a
        // task with default values.
        auto& task = task_list.emplace_back();
        if (entry.is_object())
            readOptional(entry.get_object(), "step", task.step, "progress", task.progress, "description",
                         task.description, "description_replace", task.description_replace, "icon", task.icon);
    }
}
