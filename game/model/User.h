#pragma once
#include "game/core/DataModelBase.h"
#include "game/model/Horoscrope.h"
#include "game/model/UserHeroTeam.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct StarData;

// A reward multiplier that runs for some time
struct RewardBuff {
    static constexpr std::string_view D1_REWARD_BUFF = "shop_1_day_double_reward_buff",
                                      D3_REWARD_BUFF = "shop_3_day_double_reward_buff";
    std::string name;
    std::int64_t end_ts = 0; // it runs until the second before
    int rate = 0;
    FIELDS(RewardBuff, NoFields, name, end_ts, rate)
};

// The player's account as the server last reported it. Time stamps are the server's.
class User : public DataModelBase {
public:
    int account_id = 0;
    std::string name;
    int credit = 0, coin = 0;
    int level = 0, exp = 0, level_up_exp = 0;
    int energy = 0, max_energy = 0; // refilling stops at the maximum; rewards may exceed it
    std::int64_t energy_refill_ts = 0;
    int power = 0, max_power = 0;
    std::int64_t power_refill_ts = 0;
    int gender = 0;
    Horoscrope horoscrope;
    int hero_limit = 0, friend_limit = 0;
    std::string language, referral_code;
    int referral_count = 0, referred = 0;
    int last_constellation_id = 0, last_star_id = 0; // of the running star extraction, 0 for none
    int last_map_id = 0;
    std::string facebook_id;
    int password = 0; // 1 if the account has one
    bool tutor_complete = false;
    int tutor_step = 0;
    float payment_amount = 0;
    int payment_count = 0;
    bool goddess_mission_complete = false;
    std::int64_t create_ts = 0;
    bool payment = false;
    std::int64_t hero_summon_free_ts = 0; // the last free summon
    int defaultHeroTeamId = 0;
    std::vector<RewardBuff> theme_reward_buff;
    FIELDS(User, DataModelBase, account_id, name, credit, coin, level, exp, level_up_exp, energy, max_energy,
           energy_refill_ts, power, max_power, power_refill_ts, gender, horoscrope, hero_limit, friend_limit, language,
           referral_code, referral_count, referred, last_constellation_id, last_star_id, last_map_id, facebook_id,
           password, tutor_complete, tutor_step, payment_amount, payment_count, goddess_mission_complete, create_ts,
           payment, hero_summon_free_ts, defaultHeroTeamId, theme_reward_buff)

    User() = default;
    explicit User(const Dict& source);            // from a reply; throws if something is missing or malformed
    static std::shared_ptr<const User> current(); // never null: an empty record if nobody is logged in

    UserHeroTeamPtr getDefaultUserHeroTeam() const; // null if there is none
    bool IsExtractingStar() const { return last_constellation_id != 0 && last_star_id != 0; }
    bool IsExtractingStar(const StarData& star) const;
    bool IsBinded() const { return IsBindedWithFacebook() || IsBindedWithPassword(); }
    bool IsBindedWithFacebook() const { return !facebook_id.empty() && facebook_id != "0"; }
    bool IsBindedWithPassword() const { return password == 1; }
    const RewardBuff* tryGetBuff(std::string_view key) const; // null unless it runs now
    bool hasBuff(std::string_view key) const { return tryGetBuff(key) != nullptr; }
    std::int64_t energyFullyRecoveredTime() const; // on the server's clock

    // Logs out: nothing that belongs to the player stays on the device.
    static void ClearAllUserData();
    // Remembers which features the player's finished stages have unlocked.
    static void checkIfFeatureUnlocked();
};

// Features that are locked until a stage is finished
constexpr std::string_view lockedFeatureList[] = {
    "special_mission",  "constellation", "locked_theme",  "hero_merge",  "hero_sell",     "hero_talent", "hero_swallow",
    "hero_summon_chip", "event_mission", "daily_mission", "hero_retire", "tower_mission", "hero_awake"};
