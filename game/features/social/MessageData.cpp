/*
 * Builds a letter from the server's JSON and puts its age into words. The constructor throws on a
 * missing entry or an unknown kind, so no half-read letter comes out of it.
 */
#include "game/features/social/MessageData.h"

#include "engine/text/TextStore.h"
#include "game/core/DateTimeHelper.h"
#include "game/core/JsonText.h"
#include "game/core/Texts.h"
#include "game/model/Entries.h"

#include <fmt/format.h>

namespace {
// By name, however it is written, or by number
template <Enumerated E> E kindOf(const std::string& text) {
    // "gift" and "2" both give Gift. Numbers are compared as text, so "02" is unknown.
    if (auto named = enumFromAnyCase<E>(text)) return *named;
    for (auto& [name, value] : enumerators(E{}))
        if (text == std::to_string(static_cast<int>(value))) return value;
    throw std::invalid_argument("an unknown kind of letter: " + text);
}
} // namespace

MessageData::MessageData(const Dict& source) {
    std::string kind, state;
    readEntries(source, "user_message_id", messageID, "type", kind, "status", state, "title", title, "content", content,
                "message_ts", message_ts);
    type = kindOf<MessageType>(kind);
    status = kindOf<MessageStatus>(state);
    readOptional(source, "extra", extra, "valid_to", valid_to, "read", read);
    if (!valid_to.empty()) validTo = DateTimeHelper::timeStampFromText(valid_to);
    // The extra entry is JSON within a string. ContainReward() only asks whether that string is
    // filled, so it can be true while reward is empty; test reward itself before using it.
    Value more = parseJson(extra);
    if (auto* given = more.is_object() ? more.get_object().if_contains("reward") : nullptr) reward.emplace(*given);
}

std::string MessageData::getMailTimeString(std::int64_t age) {
    // Minutes and hours are rounded up, days down: 61 seconds count as 2 minutes, 3601 as 2 hours,
    // a day and a half as 1 day.
    auto [count, unit] = age < 3600 ? std::pair((age + 59) / 60, "[[common_last_login_minute]]")
                         : age < DateTimeHelper::day
                             ? std::pair((age + 3599) / 3600, "[[common_last_login_time]]")
                             : std::pair(age / DateTimeHelper::day, "[[common_last_login_date]]");
    return fmt::format("{} {}", count, filled(localised(unit), {count > 1 ? "s" : ""}));
}
