/*
 * Turns the server's event list into records, and these into the rows that the task list displays.
 * ActionGetEventList parses the reply into UserEventData, whose constructor unpacks the tasks;
 * EventTaskData::entry then maps a task to a ClaimEntry according to the type of its event. The
 * remaining time is put into words here as well.
 */
#include "game/features/events/EventRecords.h"

#include "engine/base/Log.h"
#include "engine/text/TextStore.h"
#include "game/core/JsonText.h"
#include "game/core/Texts.h"
#include "game/model/Entries.h"
#include "game/model/LocalSettingData.h"
#include "game/net/ActionName.h"

namespace {
std::optional<std::string> dateAt(const Dict& source, std::string_view key) { // an empty one leaves its side open
    auto text = textAt(source, key);
    return text && text->empty() ? std::nullopt : text;
}

// Adds an "s" only where takesPluralS allows it for the localised word; otherwise the word stays
// as it is.
std::string unit(std::string_view key, bool several) {
    std::string word = localised(key);
    return several && takesPluralS(word) ? word + "s" : word;
}
} // namespace

// Both "extra" and "task" arrive as strings that hold JSON of their own, so they are read as text
// first and parsed afterwards. The banner key sits at banner.asset_key within extra and is empty
// if missing.
UserEventData::UserEventData(const Dict& source) : window(dateAt(source, "valid_from"), dateAt(source, "valid_to")) {
    std::string extra, tasks;
    readEntries(source, "event_id", id, "type", type, "name", name, "description", description, "extra", extra);
    readOptional(source, "order", order, "task", tasks);
    bannerAssetKey = textAt(objectAt(parseJsonObject(extra), "banner"), "asset_key").value_or("");
    // Tasks are keyed by their id. A value that is no object still yields a task, which has its
    // ids and otherwise default values.
    for (auto& [key, value] : parseJsonObject(tasks))
        eventTaskList.emplace_back(value.is_object() ? value.get_object() : Dict(), id,
                                   ObjectExtensions::ToInt(Value(key)));
}

EventTaskData* UserEventData::task(int id) {
    auto found = std::ranges::find(eventTaskList, id, &EventTaskData::event_task_id);
    return found == eventTaskList.end() ? nullptr : &*found;
}

EventTaskData::EventTaskData(const Dict& source, int event_id, int event_task_id)
    : event_id(event_id),
      event_task_id(event_task_id) {
    if (source.empty()) return;
    readEntries(source, "name", name, "description", description, "reward", reward);
    readOptional(source, "requirement", requirementDict, "claim_limit", claim_limit, "claim_count", claim_count, "step",
                 step, "progress", progress, "completed", completed);
    // Stays unset unless it is an object, and the row's go is then unset too.
    if (auto* redirect = source.if_contains("incomplete_redirect"); redirect && redirect->is_object())
        incompleteRedirectDict = redirect->get_object();
}

ClaimEntry EventTaskData::entry(EventType type) const {
    ClaimEntry entry;
    entry.id = event_task_id;
    entry.name = name;
    entry.description = description;
    entry.progress = progress;
    entry.step = step;
    entry.reward = reward;
    entry.done = completed;
    entry.claimed = IsClaimed();
    entry.go = incompleteRedirectDict;
    // After 2 of 5 possible trades the row reads progress 2 and step 5, in place of the task's own
    // figures.
    if (type == EventType::Collection) { // counts its trades
        entry.progress = claim_count;
        entry.step = claim_limit;
        auto settings = LocalSettingData::current();
        for (auto& [id, quantity] : objectAt(requirementDict, "item")) {
            auto item = settings->itemList.find(ObjectExtensions::ToInt(Value(id)));
            // An unknown item is logged but keeps its place in needed, as an empty entry that
            // showOwned tests for.
            if (!item) logError("Item {} not found", std::string_view(id));
            entry.needed.emplace_back(std::move(item), ObjectExtensions::ToInt(quantity));
        }
    } else if (type != EventType::Mission) {
        // Payment and Spend need both the server's flag and enough progress. Their name is built
        // from the step, replacing the one the server sent.
        entry.done = completed && progress >= step;
        entry.name = filled(localised(type == EventType::Payment ? "[[common_event_payment_node_description]]"
                                                                 : "[[common_spend_payment_node_description]]"),
                            {std::to_string(step)});
    }
    return entry;
}

Request<UserEventList> ActionGetEventList() {
    return {ActionName::ACTION_GET_EVENT_LIST,
            {{"i", R"({"ue":[]})"}},
            [](const Dict& reply) {
                UserEventList events;
                for (auto& event : listAt(objectAt(reply, "i"), "ue")) events.emplace_back(event.as_object());
                return events;
            },
            false};
}

Request<Claim> ActionClaimEventReward(int event_id, int task_id) {
    return claimRequest(ActionName::ACTION_CLAIM_EVENT_REWARD, {task_id},
                        {{"c", "e"}, {"a", "g"}, {"v", event_id}, {"s", task_id}});
}

// A month counts as 30 days and a year as 365. From a year on, or at 0 and below, the text is
// empty, which EventClock shows as a transparent label. With 65 days left it says 2 months, since
// the rest is dropped. With 104400 seconds it gives 1 day and "5:00" with the unit for hours,
// while under a day only the clock time follows.
std::string eventTimeText(std::int64_t left) {
    constexpr std::int64_t day = DateTimeHelper::day, month = 30 * day, year = 365 * day;
    if (left <= 0 || left >= year) return {};
    std::string remain = localised("[[common_remain]]");
    if (left >= month)
        return fmt::format("{} {} {}", remain, left / month, unit("[[common_month]]", left >= 2 * month));
    std::string time = DateTimeHelper::textFromTimeStamp(left % day, "H:mm");
    if (left < day) return fmt::format("{} {}", remain, time);
    // The hour's plural starts just above one hour, so 1:00 is singular and 1:30 plural.
    return fmt::format("{} {} {} {} {}", remain, left / day, unit("[[common_day]]", left >= 2 * day), time,
                       unit("[[common_hour]]", left % day > 3600));
}
