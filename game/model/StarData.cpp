/*
 * Loads stars and their extractions from dictionaries, builds the scripted ones for the tutorial,
 * and answers questions of time and price. A star's window arrives as text and is kept as time
 * stamps too, which the comparisons use. An extraction contains its star and reads it from the
 * same dictionary as its own fields. The time checks ask the clock on each call, so their answers
 * change by themselves.
 */
#include "game/model/StarData.h"

#include "game/core/DateTimeHelper.h"
#include "game/model/Entries.h"
#include "game/model/LocalSettingData.h"
#include "game/model/User.h"

namespace {
constexpr int tutorialGrade = 1;

void setLifeOfADay(StarData& star) {
    // The clock is read once, and both texts are made from the stamps, so the window is exactly
    // one day long and its two forms agree.
    star.validFrom = DateTimeHelper::getCurrentTimeStamp();
    star.validTo = star.validFrom + DateTimeHelper::day;
    star.valid_from = DateTimeHelper::textFromTimeStamp(star.validFrom);
    star.valid_to = DateTimeHelper::textFromTimeStamp(star.validTo);
}
} // namespace

StarData::StarData(const Dict& source) {
    readEntries(source, "star_id", starId, "constellation_id", constellationId, "type", starType, "rate", rate, "x", x,
                "y", y, "reward_chip_rate", reward_chip_rate, "extract_count", extract_count, "extract_limit",
                extract_limit, "valid_from", valid_from, "valid_to", valid_to);
    readOptional(source, "extra", extra, "reward", starReward);
    // The power lies one level deeper, in the "requirement" object, and stays 0 if it isn't given.
    readOptional(objectAt(source, "requirement"), "power", power);
    // The stamps are derived from the texts just read, so this must come after them; an empty text
    // leaves its stamp at 0.
    if (!valid_from.empty()) validFrom = DateTimeHelper::timeStampFromText(valid_from);
    if (!valid_to.empty()) validTo = DateTimeHelper::timeStampFromText(valid_to);
}

StarData StarData::createStarDataForTutorial() {
    StarData star;
    star.starType = StarType::MANUAL;
    star.rate = star.reward_chip_rate = tutorialGrade;
    star.x = star.y = 50;
    star.power = 10;
    star.extract_limit = 9999;
    setLifeOfADay(star);
    return star;
}

bool StarData::isTimeValid() const {
    auto now = DateTimeHelper::getCurrentTimeStamp();
    // A star whose window hasn't begun is neither valid nor expired: from 200 to 300, a clock at
    // 100 fails both this test and isExpired.
    return validFrom <= now && now <= validTo;
}

bool StarData::isExpired() const {
    return DateTimeHelper::getCurrentTimeStamp() > validTo;
}

UserStarExtract::UserStarExtract(const Dict& source) : star(source) {
    readEntries(source, "user_star_extract_id", user_star_extract_id, "user_count", user_count, "start_ts", start_ts,
                "end_ts", end_ts);
    readOptional(source, "star_instant_extract_requirement", star_instant_extract_requirement);
    for (auto& entry : listAt(source, "user_list")) {
        // The user is added before the entry is looked at, so one that is no object still takes a
        // place, with id 0 and no name.
        auto& user = user_list.emplace_back();
        if (entry.is_object()) readOptional(entry.get_object(), "account_id", user.accountId, "name", user.userName);
    }
}

UserStarExtract UserStarExtract::createStarExtractForTutorial(const User& user, int reward_chip_rate,
                                                              const Reward& reward, const std::string* partner) {
    // Used when the local settings have no time under "1".
    std::int64_t duration = 1800;
    readOptional(LocalSettingData::current()->starExtractTimeDict, "1", duration);
    UserStarExtract extract;
    // A null partner means that the player extracts alone. The partner is no real account, so its
    // id is 0, and it comes first in the list.
    if (partner) extract.user_list.push_back({0, *partner});
    extract.user_list.push_back({user.account_id, user.name});
    extract.user_count = static_cast<int>(extract.user_list.size());
    extract.start_ts = DateTimeHelper::getCurrentTimeStamp();
    // The time is shared among the users: 1800 gives 1800 alone and 900 with a partner. The player
    // is always in the list, so the divisor is at least 1.
    extract.end_ts = extract.start_ts + duration / extract.user_count;
    // Explicit prices of 0 make instant extraction available for nothing; with an empty dictionary
    // CanInstantExtact would be false.
    extract.star_instant_extract_requirement = {{"self", {{"credit", 0}}}, {"group", {{"credit", 0}}}};
    extract.star.starType = StarData::StarType::MANUAL;
    extract.star.rate = tutorialGrade;
    extract.star.x = extract.star.y = partner ? 75 : 50;
    extract.star.reward_chip_rate = reward_chip_rate;
    extract.star.starReward = reward;
    setLifeOfADay(extract.star);
    return extract;
}

bool UserStarExtract::isFinished() const {
    // At end_ts itself the extraction is already finished, unlike a star's window, which still
    // includes its end.
    return DateTimeHelper::getCurrentTimeStamp() >= end_ts;
}

int UserStarExtract::GetInstactExtractCost(bool group) const {
    // Starting from noPrice keeps a missing price apart from a real price of 0: with only {"self":
    // {"credit": 5}}, self costs 5 and group gives noPrice.
    int credit = noPrice;
    readOptional(objectAt(star_instant_extract_requirement, group ? "group" : "self"), "credit", credit);
    return credit;
}

UserFriendExtractData::UserFriendExtractData(const Dict& source) {
    readEntries(source, "name", name, "user_star_extract_id", user_star_extract_id, "user_count", user_count,
                "reward_chip_rate", reward_chip_rate, "end_ts", end_ts, "new_end_ts", new_end_ts);
    // The reward is optional, and isDetermined stays false as long as its dictionary is empty.
    readOptional(source, "account_id", account_id, "reward", starReward);
    readOptional(objectAt(source, "requirement"), "power", power);
}

bool UserFriendExtractData::isFinished() const {
    return DateTimeHelper::getCurrentTimeStamp() >= end_ts;
}
