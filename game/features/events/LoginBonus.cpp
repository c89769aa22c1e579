/*
 * Looks up a login bonus day with the current user's hero and friend limits, claims the bonus, and
 * shortens numbers for display. A claim applies the reward first and then the records under "i".
 */
#include "game/features/events/LoginBonus.h"

#include "game/model/Entries.h"
#include "game/model/User.h"
#include "game/net/ActionName.h"

std::optional<LoginBonusDay> loginBonusDay(int id) {
    auto user = User::current();
    return LoginBonusDay::find(id, user->hero_limit, user->friend_limit);
}

Request<std::optional<ResponseParserHelper::GivenReward>> ActionClaimLoginBonus() {
    return {
        ActionName::ACTION_CLAIM_LOGIN_BONUS, {{"c", "u"}, {"a", "g"}, {"i", R"({"ub":[]})"}}, [](const Dict& reply) {
            auto given = ResponseParserHelper::updateReward(reply);
            ResponseParserHelper::update(objectAt(reply, "i"));
            return given;
        }};
}

// Rounding comes first: 1.96 turns into "2.0" and so into "2".
std::string withOneDecimal(double number) {
    std::string text = fmt::format("{:.1f}", number);
    return text.ends_with(".0") ? text.substr(0, text.size() - 2) : text;
}
