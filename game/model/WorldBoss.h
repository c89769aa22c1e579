#pragma once
#include "game/model/Reward.h"

// A world-boss event
struct WorldBoss : DataModelBase {
    int world_boss_id = 0;
    std::string title, description;
    int theme_id = 0;
    std::int64_t valid_from = 0, valid_to = 0; // 0 if there is no such end
    FIELDS(WorldBoss, DataModelBase, world_boss_id, title, description, theme_id, valid_from, valid_to)

    WorldBoss() = default;
    explicit WorldBoss(const Dict& source);
};

// All as the server writes it
struct RankProgress {
    std::string rank, name, progress;
    FIELDS(RankProgress, NoFields, rank, name, progress)
};
struct RankReward {
    std::string min, max; // the first and the last rank that get it
    Reward reward;
    FIELDS(RankReward, NoFields, min, max, reward)
};

// The player's state in an event
struct WorldBossInfo : WorldBoss {
    int game_limit_daily = 0, game_count_daily = 0;
    std::string rank, progress;
    std::vector<RankProgress> rankProgressList, friendRankProgressList;
    std::vector<RankReward> rankRewardList;
    FIELDS(WorldBossInfo, WorldBoss, game_limit_daily, game_count_daily, rank, progress, rankProgressList,
           friendRankProgressList, rankRewardList)

    WorldBossInfo() = default;
    explicit WorldBossInfo(const Dict& source); // all at its default if the player takes part in none
};
