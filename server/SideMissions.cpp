/*
 * Deals an account one card of tasks at a time and measures progress as the difference between its
 * running totals and a copy of them taken at dealing. Claiming and replacing move on to the next
 * card with a fresh copy, while hurrying only brings the date of the present card forward. What
 * the client is told is the card from the rules with this progress filled in.
 */
#include "game/core/DatabaseZManager.h"
#include "game/core/DateTimeHelper.h"
#include "game/core/GameSetting.h"
#include "game/model/Entries.h"
#include "server/Requests.h"

// A card with three tasks, one after the other. The next one takes a while, or costs crystals.
namespace {
// Both told in the card and charged in atOnce, so the two can't differ.
constexpr int atOncePrice = 10;

// Cards come round in a circle: with 5 of them, a count of 7 gives index 2. The list must not be
// empty, since its size is the divisor.
const Dict& cardOf(const Rules& rules, const Account& account) {
    auto& cards = rules.list("side_missions");
    return cards[static_cast<std::size_t>(account.sideMission.count) % cards.size()].get_object();
}

// A kind that is missing from the copy counts from zero. With 12 now, 9 at dealing and a step of
// 2, the difference of 3 is cut to 2.
int progress(const Account& account, const Dict& task) {
    auto kind = textAt(task, "kind").value_or("");
    auto before = account.sideMission.before.find(kind);
    int done = account.total(kind) - (before == account.sideMission.before.end() ? 0 : before->second);
    int step = 0;
    readOptional(task, "step", step);
    return std::clamp(done, 0, step);
}

// The copy is taken now even if the card comes later, so what is done during the pause counts for
// it.
void deal(Account& account, std::int64_t when) {
    account.sideMission = {account.sideMission.count + 1, when, account.done};
}

Value card(const Rules& rules, Account& account, const Dict&) {
    Dict card = cardOf(rules, account);
    List tasks;
    for (auto& task : listAt(card, "task_list")) {
        Dict told = task.get_object();
        told["progress"] = progress(account, told);
        tasks.push_back(std::move(told));
    }
    card["task_list"] = std::move(tasks);
    card["count"] = account.sideMission.count + 1;
    card["assign_ts"] = account.sideMission.assign_ts;
    card["refresh"] = 1;
    card["immediate_assign_requirement"] = {{"credit", atOncePrice}};
    return card;
}

// One unfinished task refuses the claim before anything is given or dealt.
void claim(RequestContext& context) {
    auto& account = context.me();
    Dict card = cardOf(context.rules, account);
    for (auto& task : listAt(card, "task_list")) {
        int step = 0;
        readOptional(task.get_object(), "step", step);
        if (progress(account, task.get_object()) < step) throw Refusal("[[error_unknown]]");
    }
    context.reply["reward"] = context.give(objectAt(card, "reward"));
    deal(account, DateTimeHelper::getCurrentTimeStamp() + Rules::sideMissionPause);
}
void replace(RequestContext& context) {
    auto prices = DatabaseZManager::getDataFromDB<GameSetting>(QueryEnum::GetGameSettingByKey,
                                                               {"side_mission_refresh_requirement"});
    if (prices.empty()) throw Refusal("[[error_unknown]]");
    context.pay(prices.front()->valueDict);
    deal(context.me(), DateTimeHelper::getCurrentTimeStamp());
}
void atOnce(RequestContext& context) {
    auto now = DateTimeHelper::getCurrentTimeStamp();
    if (context.me().sideMission.assign_ts <= now) return; // it has come while the player was asked
    context.pay({{"credit", atOncePrice}});
    context.me().sideMission.assign_ts = now;
}

constexpr Topic::Action actions[] = {{"x", "g", claim}, {"x", "r", replace}, {"x", "i", atOnce}};
constexpr Topic::Section sections[] = {{"ux", card}};
} // namespace

Topic sideMissionTopic() {
    return {actions, sections};
}
