#pragma once
#include "game/model/Reward.h"

#include <cstdint>

// What the server keeps for each day of a player

struct UserLuckyDrawInfo : DataModelBase {
    std::string draw_date; // sent back with each draw
    int max_draw_count = 0, today_draw_count = 0;
    int consecutive_day = 0;
    int require_credit = -1; // the next draw's price: 0 for a free one, -1 if there is none to buy
    std::vector<Reward> rewardList;
    std::vector<std::string> rewardSpriteNameList; // one for each reward
    FIELDS(UserLuckyDrawInfo, DataModelBase, draw_date, max_draw_count, today_draw_count, consecutive_day,
           require_credit, rewardList, rewardSpriteNameList)

    UserLuckyDrawInfo() = default;
    explicit UserLuckyDrawInfo(const Dict& source);
    bool canDraw() const { return today_draw_count < max_draw_count; }
};

struct UserLoginBonusInfo : DataModelBase {
    int last_claim_id = 0;
    std::int64_t last_claim_ts = 0;
    FIELDS(UserLoginBonusInfo, DataModelBase, last_claim_id, last_claim_ts)

    UserLoginBonusInfo() = default;
    explicit UserLoginBonusInfo(const Dict& source);
    int nextClaimId() const; // after the last one comes the first again
    std::int64_t nextClaimTime() const;
};

struct UserSpecialDailyBonusInfo : DataModelBase {
    std::string url; // of the bonus page, empty for none
    FIELDS(UserSpecialDailyBonusInfo, DataModelBase, url)

    UserSpecialDailyBonusInfo() = default;
    explicit UserSpecialDailyBonusInfo(const Dict& source);
};

// A card with some tasks
struct UserSideMissionInfo : DataModelBase {
    struct Task {
        int step = 0, progress = 0; // the goal, and how far the player is
        std::string description;    // a localisation key
        Dict description_replace;   // placeholder → localisation key
        std::string icon;
        FIELDS(Task, NoFields, step, progress, description, description_replace, icon)
    };
    std::int64_t assign_ts = 0; // when the card is dealt
    int count = 0, difficulty = 0;
    std::vector<Task> task_list;
    Reward reward;
    bool refresh = false;              // the next card may be paid for
    Dict immediate_assign_requirement; // {"credit": …}, if waiting can be cut short
    FIELDS(UserSideMissionInfo, DataModelBase, assign_ts, count, difficulty, task_list, reward, refresh,
           immediate_assign_requirement)

    UserSideMissionInfo() = default;
    explicit UserSideMissionInfo(const Dict& source);
};
