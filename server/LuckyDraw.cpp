/*
 * Lets the player throw for one of the gifts in the rules, at a price that goes by the day's
 * throws so far. state() shows the gifts, the streak and the next price; draw() checks, charges,
 * picks and pays out. Both rest on luckyDay, luckyStreak and the counter in done.
 */
#include "game/core/DateTimeHelper.h"
#include "server/Requests.h"

// A die with six gifts: the first throw of a day is free, the next ones cost more and more.

namespace {
constexpr const char* drawn = "lucky_draw"; // in Account::done
constexpr int longestStreak = 7;            // after that it begins anew

const Dict& game(const Rules& rules) {
    return objectAt(rules.world(), "lucky_draw");
}
std::string today(const Account& account) {
    return DateTimeHelper::textFromTimeStamp(account.day.number * DateTimeHelper::day, "yyyy-MM-dd");
}
// luckyStreak is as old as luckyDay, so it holds if that is today, or yesterday with fewer than
// seven days reached. On the day after the seventh this gives 0, and draw() makes it 1.
int streak(const Account& account) {
    auto since = account.day.number - account.luckyDay;
    return since == 0 || (since == 1 && account.luckyStreak < longestStreak) ? account.luckyStreak : 0;
}
int timesOn(int day) { // of the streak: how often its gifts count
    auto& bonus = objectAt(Rules::tables().dailyLuckyDrawRewardMultipleDict, std::to_string(day));
    return std::max(1, numberAt(bonus, "multiple"));
}
// The day's throws so far are the index, so the length of the list is the day's limit: with prices
// 0, 10, 20 the third throw costs 20 and a fourth has no price.
std::optional<int> price(const Rules& rules, const Account& account) { // none if the day's throws are over
    auto& prices = listAt(game(rules), "prices");
    auto count = static_cast<std::size_t>(account.since(account.day, drawn));
    return count < prices.size() ? std::optional(ObjectExtensions::ToInt(prices[count])) : std::nullopt;
}

Value state(const Rules& rules, Account& account, const Dict&) {
    List rewards, pictures;
    for (auto& gift : listAt(game(rules), "gifts")) {
        rewards.push_back(gift.at("reward"));
        pictures.push_back(gift.at("asset"));
    }
    Dict state{{"draw_date", today(account)},
               {"max_draw_count", listAt(game(rules), "prices").size()},
               {"today_draw_count", account.since(account.day, drawn)},
               {"consecutive_day", streak(account)},
               {"reward", std::move(rewards)},
               {"asset", std::move(pictures)}};
    if (auto next = price(rules, account)) state["requirement"] = *next ? Value{{"credit", *next}} : Value(List());
    return state;
}

void draw(RequestContext& context) {
    auto& account = context.me();
    auto cost = price(context.rules, account);
    // Compared with the same text that state() sends as draw_date, so a client that still shows
    // yesterday is refused before it pays.
    if (context.text("k") != today(account)) throw Refusal("[[popup_force_refresh]]");
    if (!cost) throw Refusal("[[error_claimed]]");
    context.pay({{"credit", *cost}});
    // streak() reads luckyDay, so this has to come before luckyDay is set. Only the first throw of
    // a day adds one.
    account.luckyStreak = streak(account) + (account.luckyDay == account.day.number ? 0 : 1);
    account.luckyDay = account.day.number;
    ++account.done[drawn];

    auto& gifts = listAt(game(context.rules), "gifts");
    auto index = context.rules.pick(gifts.size());
    auto& gift = gifts.at(index).as_object();
    Reward won;
    for (int times = timesOn(account.luckyStreak); times > 0; --times) won.addReward(Reward(objectAt(gift, "reward")));
    context.give(won.rewardDict);
    context.reply = {{"today_draw_count", account.since(account.day, drawn)},
                     {"reward_index", index},
                     {"reward", won.rewardDict},
                     {"reward_asset", gift.at("asset")}};
    if (auto next = price(context.rules, account)) context.reply["next_requirement"] = {{"credit", *next}};
}

constexpr Topic::Action actions[] = {{"u", "d", draw}};
constexpr Topic::Section sections[] = {{"ul", state}};
} // namespace

Topic luckyDrawTopic() {
    return {actions, sections};
}
