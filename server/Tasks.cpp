/*
 * Tells a player how far he is with tasks, achievements, missions, events and bonuses, and hands
 * out what they bring. Progress of tasks and events isn't stored with them: it is read from the
 * account's counters, over a day, a week, an event's period or the account's whole life. A claim
 * tests whether it is due, records itself in the account, then gives the reward; the sections show
 * those records. The functions of Tasks hold the shared tests and the time windows, which the
 * tables with turning dates use too.
 */
#include "server/Tasks.h"

#include "game/core/DateTimeHelper.h"
#include "game/model/LoginBonusDay.h"
#include "server/Replies.h"
#include "server/Requests.h"

#include <boost/json/serialize.hpp>

using boost::json::serialize;

namespace {
// Null stands for a list without a period, such as "achievements" or "newbie_tasks": it counts
// over the account's whole life and keeps its claims in claimedAchievements.
const Account::Period* periodOf(const Account& account, std::string_view list) {
    return list == "daily_tasks" ? &account.day : list == "weekly_tasks" ? &account.week : nullptr;
}

// Progress is shown capped but compared uncapped: with step 5 and 7 done it shows 5 and completed
// 1. The extra goes out as JSON text, which is "{}" without a redirect.
Dict common(const Account& account, std::string_view list, const Dict& task) {
    int step = numberAt(task, "step"), progress = Tasks::progress(account, list, task);
    Dict extra;
    if (auto* redirect = task.if_contains("redirect")) extra["incomplete_redirect"] = *redirect;
    return {{"name", task.at("name")},
            {"description", task.at("description")},
            {"step", step},
            {"progress", std::min(step, progress)},
            {"completed", progress >= step ? 1 : 0},
            {"reward", task.at("reward")},
            {"claimed", Tasks::claimed(account, list, numberAt(task, "id")) ? 1 : 0},
            {"extra", serialize(extra)}};
}

template <bool weekly> Value tasks(const Rules& rules, Account& account, const Dict&) {
    constexpr auto list = weekly ? "weekly_tasks" : "daily_tasks";
    List made;
    for (auto& task : rules.list(list)) {
        Dict entry = common(account, list, task.as_object());
        entry[weekly ? "mission_weekly_id" : "mission_id"] = task.at("id");
        if (!weekly) entry["difficulty"] = 1;
        made.push_back(std::move(entry));
    }
    return made;
}

// Serves the newcomers' tasks too. Passing "achievements" for them changes nothing, because
// neither list has a period.
Dict achievement(const Account& account, const Dict& task) {
    Dict entry = common(account, "achievements", task);
    entry["achievement_id"] = task.at("id");
    entry["unlocked"] = entry["completed"];
    return entry;
}

Value stageGoals(const Account& account) {
    Dict byTheme; // {theme: {stage: [goals]}}
    for (auto& map : Rules::tables().mapList) {
        List goals;
        for (int goal = 1; goal <= Tasks::goalsOfStage; ++goal) {
            // Map 12 and goal 3 give id 1203 and a reward of 15 credit. claimAchievements works
            // the amount out again from the id, so both must change together.
            int id = Tasks::goalOfStage(map->map_id, goal), reached = account.stageBonuses.contains(id) ? 1 : 0;
            auto key = "[[achievement_stage_" + std::to_string(goal) + "]]";
            goals.push_back({{"achievement_id", id},
                             {"name", "[[achievement_goal_" + std::to_string(goal) + "]]"},
                             {"description", key},
                             {"step", goal},
                             {"progress", reached},
                             {"unlocked", reached},
                             {"reward", {{"credit", 5 * goal}}},
                             {"claimed", account.claimedAchievements.contains(id) ? 1 : 0}});
        }
        // operator[] makes a null entry for a theme met for the first time; it becomes an object
        // once, and further stages of that theme join it.
        auto& theme = byTheme[std::to_string(map->theme_id)];
        if (!theme.is_object()) theme = Dict();
        theme.get_object()[std::to_string(map->map_id)] = std::move(goals);
    }
    return byTheme;
}

Value achievements(const Rules& rules, Account& account, const Dict& wanted) {
    if (numberAt(wanted, "m") == 1) return stageGoals(account);
    auto name = numberAt(wanted, "n") == 1 ? "newbie_tasks" : "achievements";
    List list;
    for (auto& task : rules.list(name))
        if (Tasks::isOpen(account, task.as_object())) list.push_back(achievement(account, task.as_object()));
    return list;
}

Value goddess(const Rules& rules, Account& account, const Dict&) {
    List completed;
    for (int id : rules.finishedGoddessMissions(account))
        completed.push_back({{"id", id}, {"claimed", account.claimedGoddessMissions.contains(id) ? 1 : 0}});
    return {{"current", rules.currentGoddessMission(account)}, {"completed", std::move(completed)}};
}

bool isBySum(int eventType) { // of what was bought or spent
    return eventType == 2 || eventType == 4;
}
std::string paymentBonus(int id) {
    return "payment_bonus_" + std::to_string(id);
}
// A key into account.done: event 7 and task "3" give "event_7_3". claimEvent counts it up and
// events reads it, so both must build it here.
std::string claimsOf(int event, const std::string& task) {
    return "event_" + std::to_string(event) + "_" + task;
}

int doneSince(const Account& account, int event, const Dict& task) {
    return account.since(account.events.at(event), textAt(task, "kind").value_or(""));
}

Value pageForNewcomers(const Rules& rules, Account& account, const Dict&) {
    auto& newcomers = objectAt(rules.world(), "newcomers");
    bool isOne =
        DateTimeHelper::getCurrentTimeStamp() < account.create_ts + numberAt(newcomers, "days") * DateTimeHelper::day;
    return {{"url", isOne ? rules.addressOf(textAt(newcomers, "page").value_or("")) : ""}};
}

Value events(const Rules& rules, Account& account, const Dict&) {
    List list;
    for (auto& source : rules.list("events")) {
        Dict event = source.as_object(), tasks;
        int id = numberAt(event, "event_id"), type = numberAt(event, "type");
        for (auto& [key, value] : event.at("task").as_object()) {
            Dict task = value.as_object();
            int step = numberAt(task, "step"), progress = doneSince(account, id, task);
            task["claim_count"] = account.since(account.events.at(id), claimsOf(id, key));
            // Sums go on growing past the step, others stop at it: with step 10 and 25 done, a sum
            // shows 25 and the others 10.
            task["progress"] = isBySum(type) ? progress : std::min(step, progress);
            task["completed"] = progress >= step ? 1 : 0;
            tasks[key] = std::move(task);
        }
        // The dates of the current round replace those in the list, so an event that starts anew
        // shows when this round runs.
        auto window = Tasks::windowOf(event, DateTimeHelper::getCurrentTimeStamp());
        event["valid_from"] = DateTimeHelper::textFromTimeStamp(window.from);
        event["valid_to"] = DateTimeHelper::textFromTimeStamp(window.to);
        event["task"] = serialize(tasks);
        event["extra"] = serialize(event["extra"]);
        list.push_back(std::move(event));
    }
    return list;
}

bool isReached(const Account& account, const Dict& paymentBonus) {
    return account.since(account.day, "payments") >= numberAt(paymentBonus, "step");
}
// Counted from the start of the day like the payments, so a bonus can be earned and claimed again
// the next day.
int claims(const Account& account, const Dict& bonus) {
    return account.since(account.day, paymentBonus(numberAt(bonus, "id")));
}

Value paymentBonuses(const Rules& rules, Account& account, const Dict&) {
    List made;
    for (auto& source : rules.list("payment_bonuses")) {
        auto& bonus = source.as_object();
        made.push_back({{"payment_bonus_id", bonus.at("id")},
                        {"name", bonus.at("name")},
                        {"description", bonus.at("description")},
                        {"completed", isReached(account, bonus) ? 1 : 0},
                        {"claimed", claims(account, bonus)},
                        {"reward", bonus.at("reward")}});
    }
    return made;
}

// --- Claims

void claimTask(RequestContext& context, std::string_view list, std::set<int>& claimed) {
    // `claimed` has to be the set that Tasks::claimed reads for this list; otherwise the task
    // would still show as unclaimed.
    int id = context.number("v");
    auto& task = context.entry(list, id);
    // insert runs only once the step is reached, so a claim refused as too early leaves no mark; a
    // second claim finds the id there and is refused.
    if (Tasks::progress(context.me(), list, task) < numberAt(task, "step") || !claimed.insert(id).second)
        throw Refusal("[[error_claimed]]");
    context.reply["reward"] = context.give(objectAt(task, "reward"));
}
void claimDaily(RequestContext& context) {
    claimTask(context, "daily_tasks", context.me().day.claimed);
}
void claimWeekly(RequestContext& context) {
    claimTask(context, "weekly_tasks", context.me().week.claimed);
}

// Every id that was asked for has an entry; one that can't be claimed brings nothing.
void claimAchievements(RequestContext& context) {
    auto& account = context.me();
    if (context.fields.contains("v")) return claimTask(context, "newbie_tasks", account.claimedAchievements);
    Dict results;
    for (int id : context.ids("l")) {
        Dict bundle, result;
        // No entry in the list means the id may be a goal of a stage, which counts as reached once
        // it is in stageBonuses.
        auto* task = context.rules.entry("achievements", id);
        bool reached = task ? Tasks::progress(account, "achievements", *task) >= numberAt(*task, "step")
                            : account.stageBonuses.contains(id);
        // For id 1203, 1203 % 100 = 3 and 5 * 3 = 15 credit, as stageGoals shows. The bundle stays
        // empty if the id isn't reached or was claimed before.
        if (reached && account.claimedAchievements.insert(id).second)
            bundle = task ? objectAt(*task, "reward") : Dict{{"credit", 5 * (id % 100)}};
        result["reward"] = context.give(bundle);
        // The achievement that names this one as its "after" goes along, whether or not anything
        // was given. A goal of a stage has no task here and so no successor.
        for (auto& next : context.rules.list("achievements"))
            if (task && numberAt(next.as_object(), "after") == id)
                result["next"] = achievement(account, next.as_object());
        results[std::to_string(id)] = std::move(result);
    }
    context.reply["claim_result_list"] = std::move(results);
}

void claimGoddess(RequestContext& context) {
    auto finished = context.rules.finishedGoddessMissions(context.me());
    Reward all;
    // Ids that are unknown, unfinished or already claimed are passed over without a refusal.
    // insert has to be the last test, so that only a finished mission is marked. A repeated id
    // adds its reward once.
    for (int id : context.ids("v")) {
        auto mission = Rules::tables().goddessMissionDataList.find(id);
        if (mission && std::ranges::count(finished, id) && context.me().claimedGoddessMissions.insert(id).second)
            all.addReward(mission->rewardGained);
    }
    context.reply["reward"] = context.give(all.rewardDict);
}

void claimEvent(RequestContext& context) {
    for (auto& event : context.rules.list("events")) {
        auto id = context.text("s");
        auto& task = objectAt(objectAt(event.as_object(), "task"), id);
        if (numberAt(event.as_object(), "event_id") != context.number("v") || task.empty()) continue;
        auto& account = context.me();
        int number = context.number("v");
        // With a claim_limit of 3, claims pass while 0, 1 or 2 are counted, and the fourth is
        // refused. Claims and progress are both counted over the event's own period.
        if (!Tasks::windowOf(event.as_object(), DateTimeHelper::getCurrentTimeStamp()).isOpenNow() ||
            account.since(account.events.at(number), claimsOf(number, id)) >= numberAt(task, "claim_limit") ||
            doneSince(account, number, task) < numberAt(task, "step"))
            throw Refusal("[[error_claimed]]");
        context.pay(objectAt(task, "requirement"));
        ++account.done[claimsOf(number, id)];
        context.reply["reward"] = context.give(objectAt(task, "reward"));
        return;
    }
    throw Refusal("[[error_unknown]]");
}

void claimPaymentBonus(RequestContext& context) {
    auto& account = context.me();
    auto& bonus = context.entry("payment_bonuses", context.number("k"));
    if (!isReached(account, bonus) || claims(account, bonus) > 0) throw Refusal("[[error_claimed]]");
    ++account.done[paymentBonus(context.number("k"))];
    context.reply["reward"] = context.give(objectAt(bonus, "reward"));
}

void claimLoginBonus(RequestContext& context) {
    auto& account = context.me();
    int next = LoginBonusDay::after(account.last_bonus_id);
    auto day = LoginBonusDay::find(next, account.hero_limit, account.friend_limit);
    if (!day) throw Refusal("[[error_unknown]]");
    std::int64_t now = DateTimeHelper::getCurrentTimeStamp();
    // The wait runs from the last claim, not from a calendar day. Writing both id and time below
    // is what moves the series on.
    if (now < account.last_bonus_ts + day->interval) throw Refusal("[[error_claimed]]");
    account.last_bonus_id = next;
    account.last_bonus_ts = now;
    context.reply["reward"] = context.give(day->reward.rewardDict);
}

constexpr Topic::Action actions[] = {
    {"q", "g", claimDaily}, {"q", "w", claimWeekly},     {"a", "g", claimAchievements}, {"gm", "g", claimGoddess},
    {"e", "g", claimEvent}, {"u", "g", claimLoginBonus}, {"p", "g", claimPaymentBonus},
};
constexpr Topic::Section sections[] = {{"um", tasks<false>},
                                       {"uw", tasks<true>},
                                       {"up", paymentBonuses},
                                       {"ua", achievements},
                                       {"ugm", goddess},
                                       {"ue", events},
                                       {"usb", pageForNewcomers},
                                       {"ub", [](const Rules&, Account& account, const Dict&) -> Value {
                                            return {{"last_claim_id", account.last_bonus_id},
                                                    {"last_claim_ts", account.last_bonus_ts}};
                                        }}};
} // namespace

Topic taskTopic() {
    return {actions, sections};
}

TimeWindow Tasks::roundOf(const Dict& event, std::int64_t now) {
    TimeWindow window(textAt(event, "valid_from"), textAt(event, "valid_to"));
    std::int64_t length = numberAt(event, "days") * DateTimeHelper::day;
    if (length == 0) return window;
    constexpr std::int64_t aMonday = 4 * DateTimeHelper::day; // in 1970
    // Rounds are counted from a Monday and shifted to the server's day. With 7 days, no offset and
    // now at day 20.5 after 1970 began, (20.5 - 4) % 7 = 2.5, so the round began on day 18, again
    // a Monday.
    window.from = now - (now + Rules::tables().timestampOffsetDailyReset - aMonday) % length;
    window.to = window.from + length - 1;
    return window;
}

TimeWindow Tasks::windowOf(const Dict& event, std::int64_t now) {
    TimeWindow window = roundOf(event, now);
    // Days 14, after 7 and open 3 give the eighth to the tenth day of the round. Without open it
    // lasts to the round's end. The result can lie ahead of now or behind it while the round still
    // runs.
    window.from += numberAt(event, "after") * DateTimeHelper::day;
    if (int open = numberAt(event, "open")) window.to = window.from + open * DateTimeHelper::day - 1;
    return window;
}

int Tasks::progress(const Account& account, std::string_view list, const Dict& task) {
    auto kind = textAt(task, "kind").value_or("");
    auto* period = periodOf(account, list);
    return period ? account.since(*period, kind) : account.total(kind);
}

bool Tasks::claimed(const Account& account, std::string_view list, int id) {
    auto* period = periodOf(account, list);
    return (period ? period->claimed : account.claimedAchievements).contains(id);
}

bool Tasks::isOpen(const Account& account, const Dict& achievement) {
    int before = numberAt(achievement, "after");
    // An "after" of 0 begins a chain; another, say 5, waits until id 5 is in claimedAchievements.
    return before == 0 || account.claimedAchievements.contains(before);
}

bool Tasks::anyReward(const Rules& rules, const Account& account, std::string_view list) {
    return std::ranges::any_of(rules.list(list), [&](auto& entry) {
        auto& task = entry.as_object();
        // The test that claimTask makes, and isOpen besides, so an achievement still hidden
        // doesn't count. Only entries of the list are looked at, not the goals that stageGoals
        // makes.
        return isOpen(account, task) && progress(account, list, task) >= numberAt(task, "step") &&
               !claimed(account, list, numberAt(task, "id"));
    });
}

bool Tasks::anyPaymentBonus(const Rules& rules, const Account& account) {
    // The same conditions as in claimPaymentBonus, so that what is announced can be claimed.
    return std::ranges::any_of(rules.list("payment_bonuses"), [&](auto& bonus) {
        return isReached(account, bonus.as_object()) && claims(account, bonus.as_object()) == 0;
    });
}
