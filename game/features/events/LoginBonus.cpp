#include "game/features/events/LoginBonus.h"

#include "game/model/Entries.h"
#include "game/model/User.h"

namespace {
bool passesLimit(std::optional<int> more, int has, int most) {
    return more && has + *more > most;
}
} // namespace

std::optional<LoginBonusDay> loginBonusDay(int id) {
    auto settings = LocalSettingData::current();
    auto& source = objectAt(settings->loginBonusRewardDict, std::to_string(id));
    if (source.empty()) return {};
    LoginBonusDay day;
    readOptional(source, "interval", day.interval, "reward", day.reward);
    auto user = User::current();
    for (auto [kind, has, most] : {std::tuple(Reward::kFriendLimit, user->friend_limit, settings->maxFriendLimit),
                                   std::tuple(Reward::kHeroLimit, user->hero_limit, settings->maxHeroLimit)}) {
        auto more = kind == Reward::kHeroLimit ? day.reward.TryGetHeroLimit() : day.reward.TryGetFriendLimit();
        if (passesLimit(more, has, most))
            day.reward = Reward(objectAt(objectAt(settings->loginBonusRewardReplaceDict, kind), "reward"));
    }
    return day;
}

Request<std::optional<ResponseParserHelper::GivenReward>> ActionClaimLoginBonus() {
    return {
        ActionName::ACTION_CLAIM_LOGIN_BONUS, {{"c", "u"}, {"a", "g"}, {"i", R"({"ub":[]})"}}, [](const Dict& reply) {
            auto given = ResponseParserHelper::updateReward(reply);
            ResponseParserHelper::updateUserLoginBonusInfo(objectAt(reply, "i"));
            return given;
        }};
}

std::string withOneDecimal(double number) {
    std::string text = fmt::format("{:.1f}", number);
    return text.ends_with(".0") ? text.substr(0, text.size() - 2) : text;
}
