/*
 * Looks up a day of the login bonus in the current settings and swaps its gift when the gift would
 * raise a limit past its maximum.
 */
#include "game/model/LoginBonusDay.h"

#include "game/model/Entries.h"
#include "game/model/LocalSettingData.h"

// Counts the days by the size of the table, so their ids must run from 1 without gaps. With 7
// days, 6 leads to 7 and 7 back to 1.
int LoginBonusDay::after(int id) {
    int days = static_cast<int>(LocalSettingData::current()->loginBonusRewardDict.size());
    return id < days ? id + 1 : 1;
}

std::optional<LoginBonusDay> LoginBonusDay::find(int id, int hero_limit, int friend_limit) {
    // Held in a local because source refers into these settings.
    auto settings = LocalSettingData::current();
    auto& source = objectAt(settings->loginBonusRewardDict, std::to_string(id));
    if (source.empty()) return {};
    LoginBonusDay day;
    readOptional(source, "interval", day.interval, "reward", day.reward);
    // With 48 places, a gift of 5 and a maximum of 50, 53 is too many and the gift is replaced.
    // The amounts are taken from the first gift before the loop starts, so if both limits
    // overflow, the hero replacement wins. Without a replacement the gift stays.
    for (auto [kind, more, has, most] :
         {std::tuple(Reward::kFriendLimit, day.reward.TryGetFriendLimit(), friend_limit, settings->maxFriendLimit),
          std::tuple(Reward::kHeroLimit, day.reward.TryGetHeroLimit(), hero_limit, settings->maxHeroLimit)}) {
        auto& other = objectAt(objectAt(settings->loginBonusRewardReplaceDict, kind), "reward");
        if (more && has + *more > most && !other.empty()) day.reward = Reward(other);
    }
    return day;
}
