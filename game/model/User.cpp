/*
 * Builds the account record from a server reply, answers questions about it, and manages what the
 * device stores for the player. The current record is held by InfoController; without one, readers
 * share a single static empty record. Energy recovery and feature unlocking combine the record or
 * stored stage completions with LocalSettingData, and logging out clears both the memory and the
 * player's files.
 */
#include "game/model/User.h"

#include "game/core/DateTimeHelper.h"
#include "game/core/InfoController.h"
#include "game/core/UserDefaultZManager.h"
#include "game/model/Entries.h"
#include "game/model/LocalSettingData.h"
#include "game/model/StarData.h"

#include <algorithm>

User::User(const Dict& source) {
    int zodiac = 0;
    readEntries(source, "account_id", account_id, "name", name, "credit", credit, "coin", coin, "level", level, "exp",
                exp, "level_up_exp", level_up_exp, "energy", energy, "max_energy", max_energy, "energy_refill_ts",
                energy_refill_ts, "power", power, "max_power", max_power, "power_refill_ts", power_refill_ts, "gender",
                gender, "zodiac", zodiac, "hero_limit", hero_limit, "friend_limit", friend_limit);
    readEntries(source, "language", language, "referral_code", referral_code, "referral_count", referral_count,
                "referred", referred, "last_constellation_id", last_constellation_id, "last_star_id", last_star_id,
                "last_map_id", last_map_id, "facebook_id", facebook_id, "password", password, "tutor_complete",
                tutor_complete, "tutor_step", tutor_step, "payment_amount", payment_amount, "payment_count",
                payment_count, "goddess_mission_complete", goddess_mission_complete, "create_ts", create_ts, "payment",
                payment, "hero_summon_free_ts", hero_summon_free_ts);
    // Read apart from the required entries, so a reply without a default team is accepted and the
    // id stays 0.
    readOptional(source, "default_hero_team_id", defaultHeroTeamId);
    horoscrope = Horoscrope(zodiac);
    // The reply holds the buffs as an object keyed by name; here they become a list with the key
    // stored in each buff.
    for (auto& [key, buff] : objectAt(source, "theme_reward_buff")) {
        auto& added = theme_reward_buff.emplace_back();
        added.name = key;
        if (!buff.is_object()) throw std::invalid_argument("theme_reward_buff: a buff is no object");
        readEntries(buff.get_object(), "end_ts", added.end_ts, "rate", added.rate);
    }
}

std::shared_ptr<const User> User::current() {
    static const auto nobody = std::make_shared<const User>();
    auto user = InfoController::GetInstance().getInstanceInfo<User>();
    return user ? user : nobody;
}

UserHeroTeamPtr User::getDefaultUserHeroTeam() const {
    auto teams = UserHeroTeam::list();
    auto found = std::ranges::find(teams, defaultHeroTeamId, &UserHeroTeam::team_id);
    return found == teams.end() ? nullptr : *found;
}

// Star ids are compared together with their constellation, so an equal star id in another
// constellation doesn't match.
bool User::IsExtractingStar(const StarData& star) const {
    return last_constellation_id == star.constellationId && last_star_id == star.starId;
}

// The result points into this record's own list, so the caller must keep the record alive while
// using it.
const RewardBuff* User::tryGetBuff(std::string_view key) const {
    auto buff = std::ranges::find(theme_reward_buff, key, &RewardBuff::name);
    return buff != theme_reward_buff.end() && DateTimeHelper::getCurrentTimeStamp() < buff->end_ts ? &*buff : nullptr;
}

std::int64_t User::energyFullyRecoveredTime() const {
    auto settings = LocalSettingData::current();
    int step = std::max(1, settings->autoRefillAmount);
    // Rounds up to whole refills: 7 missing energy at 3 a refill is (7 + 2) / 3 = 3 steps. The
    // lower bound of 1 on the refill amount also prevents a division by zero.
    int steps = std::max(1, (max_energy - energy + step - 1) / step); // one even if the energy is full already
    return energy_refill_ts + std::int64_t{steps} * settings->autoRefillTime;
}

void User::ClearAllUserData() {
    InfoController::GetInstance().resetInfoController();
    auto& files = UserDefaultZManager::GetInstance();
    std::map<std::string, float> volumes; // they suit the room, whoever plays
    // Must be read before the player's files are cleared and written back afterwards; a volume
    // that was never saved becomes 1.
    for (auto* volume : {"music", "sound"}) volumes[volume] = files.Load(volume, FileType::UserDefault, 1.f);
    files.ClearPlayerData();
    for (auto& [key, volume] : volumes) files.Save(volume, key, FileType::UserDefault);
    // Written after the clearing, and to the global file type rather than the player's.
    files.Save(true, "global_logout_flag", FileType::GlobalDefault);
}

// Saves the unlocked features as one text joined by bars, such as "hero_sell|hero_awake". Features
// with no stage configured are left out, and when none is unlocked the earlier text stays as it
// was.
void User::checkIfFeatureUnlocked() {
    auto settings = LocalSettingData::current();
    auto& files = UserDefaultZManager::GetInstance();
    std::string unlocked;
    for (auto feature : lockedFeatureList) {
        auto stage = textAt(settings->gameFeatureUnlockedDict, feature).value_or("");
        if (!stage.empty() && files.Load<bool>(stage, FileType::MapCompletion))
            unlocked += (unlocked.empty() ? "" : "|") + std::string(feature);
    }
    if (!unlocked.empty()) files.Save(unlocked, "FeatureUnLock", FileType::UserDefault);
}
