/*
 * Describes the task lists in one table and builds the requests that fetch them and claim their
 * gifts. A page finds its list by name, asks with ActionGetTaskList, and gets the entries of all
 * sections in one row. Each entry carries the index of its section, which leads back to the right
 * claim function.
 */
#include "game/features/events/TaskLists.h"

#include "game/model/Entries.h"
#include "game/net/ActionName.h"

#include <boost/json/serialize.hpp>

namespace {
Request<Claim> claimAchievement(int id) {
    return ActionClaimAchievementReward({id});
}

// Entries follow the order of the sections. In the daily list payment bonuses get section 0 and
// missions section 1, so this must be the same list that the index is later looked up in.
std::vector<ClaimEntry> readEntriesOf(const std::vector<TaskSection>& sections, const Dict& reply) {
    auto& info = objectAt(reply, "i");
    std::vector<ClaimEntry> entries;
    for (std::size_t i = 0; i < sections.size(); ++i)
        for (auto& source : listAt(info, sections[i].key)) {
            auto& entry = entries.emplace_back(source.as_object(), sections[i].idKey, sections[i].doneKey);
            entry.section = static_cast<int>(i);
            // The way is left empty because the section's own screen is opened instead; it is set
            // at all so that the entry counts as having one.
            if (!sections[i].opens.empty()) entry.go = Dict();
        }
    return entries;
}

const TaskSection paymentBonuses{"up", "payment_bonus_id", "completed", ActionClaimPaymentBonus, "Shop2Layer"};
// The keys and ids here have to match the sections that the JSON asks for: "um" is both requested
// and read.
const TaskList lists[] = {
    {"daily",
     ActionName::ACTION_GET_DAILYMISSION_LIST,
     R"({"up":{"type":1},"um":[]})",
     {paymentBonuses, {"um", "mission_id", "completed", ActionClaimDailyMissionReward}}},
    {"weekly",
     ActionName::ACTION_GET_WEEKLYMISSION_LIST,
     R"({"uw":[]})",
     {{"uw", "mission_weekly_id", "completed", ActionClaimWeeklyMissionReward}}},
    {"newbie",
     ActionName::ACTION_GET_NEWBIEMISSION_LIST,
     R"({"ua":{"n":1}})",
     {{"ua", "achievement_id", "unlocked", ActionClaimNewbieMissionReward}}},
    {"achievements",
     ActionName::ACTION_GET_ACHIEVEMENT_LIST,
     R"({"ua":{"s":1,"m":0}})",
     {{"ua", "achievement_id", "unlocked", claimAchievement}},
     true},
};
} // namespace

// Throws on an unknown name. The reference stays valid for the whole run, as the table is static.
const TaskList& TaskList::find(std::string_view name) {
    auto list = std::ranges::find(lists, name, &TaskList::name);
    if (list == std::end(lists)) throw std::out_of_range("no list of tasks is called " + std::string(name));
    return *list;
}

Request<std::vector<ClaimEntry>> ActionGetTaskList(const TaskList& list) {
    // The sections are held by reference until the reply comes, so the list has to outlive the
    // request; those from find do.
    return {list.ask, {{"i", list.wanted}}, [&sections = list.sections](const Dict& reply) {
                return readEntriesOf(sections, reply);
            }};
}

Request<std::vector<ClaimEntry>> ActionGetUserPaymentBonusList(int type) {
    return {ActionName::ACTION_GET_USER_PAYMENT_BONUS_LIST,
            {{"i", boost::json::serialize(Dict{{"up", {{"type", type}}}})}},
            [](const Dict& reply) { return readEntriesOf({paymentBonuses}, reply); }};
}

Request<Claim> ActionClaimDailyMissionReward(int mission_id) {
    return claimRequest(ActionName::ACTION_CLAIM_DAILYMISSION_REWARD, {mission_id},
                        {{"c", "q"}, {"a", "g"}, {"v", mission_id}});
}
Request<Claim> ActionClaimWeeklyMissionReward(int mission_weekly_id) {
    return claimRequest(ActionName::ACTION_CLAIM_WEEKLYMISSION_REWARD, {mission_weekly_id},
                        {{"c", "q"}, {"a", "w"}, {"v", mission_weekly_id}});
}
Request<Claim> ActionClaimNewbieMissionReward(int mission_id) {
    return claimRequest(ActionName::ACTION_CLAIM_NEWBIEMISSION_REWARD, {mission_id},
                        {{"c", "a"}, {"a", "g"}, {"v", mission_id}});
}
// The id goes under "k" here, not under "v" as in the three claims above.
Request<Claim> ActionClaimPaymentBonus(int payment_bonus_id) {
    return claimRequest(ActionName::ACTION_CLAIM_PAYMENT_BONUS, {payment_bonus_id},
                        {{"c", "p"}, {"a", "g"}, {"k", payment_bonus_id}});
}
