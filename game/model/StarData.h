#pragma once
#include "game/model/Reward.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

class User;

// A star of a constellation's sky. Its window's ends are included.
struct StarData : DataModelBase {
    enum class StarType { SYSTEM = 1, MANUAL };

    int starId = 0, constellationId = 0;
    StarType starType{};
    int rate = 0; // its grade
    int x = 0, y = 0;
    int power = 0; // needed to extract it
    int reward_chip_rate = 0;
    Reward starReward; // empty until it is determined
    int extract_count = 0, extract_limit = 0;
    std::string extra, valid_from, valid_to;
    std::int64_t validFrom = 0, validTo = 0;
    FIELDS(StarData, DataModelBase, starId, constellationId, starType, rate, x, y, power, reward_chip_rate, starReward,
           extract_count, extract_limit, extra, valid_from, valid_to, validFrom, validTo)

    StarData() = default;
    explicit StarData(const Dict& source);
    static StarData createStarDataForTutorial();

    bool isDetermined() const { return !starReward.rewardDict.empty(); }
    bool isTimeValid() const;
    bool isExpired() const;
    int GetRemainExtractCount() const { return extract_limit - extract_count; }
};
ENUMERATORS(StarData::StarType, SYSTEM, MANUAL)

using StarDataPtr = std::shared_ptr<const StarData>;
using StarDataList = std::vector<StarDataPtr>;

// The extraction of a star that the player takes part in
struct UserStarExtract : DataModelBase {
    struct UserExtractInfo {
        int accountId = 0;
        std::string userName;
        FIELDS(UserExtractInfo, NoFields, accountId, userName)
    };
    static constexpr int noPrice = -2147483648;

    int user_star_extract_id = 0;
    int user_count = 0; // 1 to 4
    std::vector<UserExtractInfo> user_list;
    std::int64_t start_ts = 0, end_ts = 0;
    Dict star_instant_extract_requirement; // {"self": {"credit": …}, "group": …}
    StarData star;
    FIELDS(UserStarExtract, DataModelBase, user_star_extract_id, user_count, user_list, start_ts, end_ts,
           star_instant_extract_requirement, star)

    UserStarExtract() = default;
    explicit UserStarExtract(const Dict& source);
    // For half the time if a scripted partner, named so, takes part
    static UserStarExtract createStarExtractForTutorial(const User& user, int reward_chip_rate, const Reward& reward,
                                                        const std::string* partner);

    bool isExtractingStar(const StarData& other) const {
        return star.constellationId == other.constellationId && star.starId == other.starId;
    }
    bool isDetermined() const { return star.isDetermined(); }
    bool isFinished() const;
    bool isFull() const { return user_count == 4; }
    bool CanInstantExtact() const { return !star_instant_extract_requirement.empty(); }
    int GetInstactExtractCost(bool group) const; // noPrice if it isn't offered
};

// A friend's extraction that the player may join
struct UserFriendExtractData : DataModelBase {
    int account_id = 0;
    std::string name;
    int user_star_extract_id = 0, user_count = 0, reward_chip_rate = 0;
    std::int64_t end_ts = 0, new_end_ts = 0; // and the end it would have with the player
    int power = 0;
    Reward starReward;
    FIELDS(UserFriendExtractData, DataModelBase, account_id, name, user_star_extract_id, user_count, reward_chip_rate,
           end_ts, new_end_ts, power, starReward)

    UserFriendExtractData() = default;
    explicit UserFriendExtractData(const Dict& source);
    bool isDetermined() const { return !starReward.rewardDict.empty(); }
    bool isFinished() const;
};

// A row of tbl_constellation
struct ConstellationData : DataModelBase {
    int constellation_id = 0;
    std::string name;
    int x = 0, y = 0; // of its node on the list
    std::string extra;
    FIELDS(ConstellationData, DataModelBase, constellation_id, name, x, y, extra)
};
