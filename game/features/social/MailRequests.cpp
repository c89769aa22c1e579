/*
 * Builds the requests that list, open, claim and delete letters, and turns the replies into typed
 * results. Paging keeps no state here: the caller passes the place where the last page ended and
 * gets the next one in page.end.
 */
#include "game/features/social/MailRequests.h"

#include "engine/base/Log.h"
#include "game/model/Entries.h"
#include "game/net/ActionName.h"

#include <boost/json/serialize.hpp>

using boost::json::serialize;

Request<MailPage> ActionGetMessageList(const MailPlace& after, int type, int limit) {
    Dict wanted{{"last_user_message_id", after.last_user_message_id},
                {"last_message_ts", static_cast<std::int32_t>(after.last_message_ts)}}; // so the server reads it
    if (type > 0) wanted["type"] = type;
    // A negative limit is sent as 0, and a type of 0 or less is left out above.
    wanted["limit"] = std::max(0, limit);
    return {ActionName::ACTION_GET_MESSAGE_LIST, {{"i", serialize(Dict{{"ml", wanted}})}}, [after](const Dict& reply) {
                auto& received = listAt(objectAt(reply, "i"), "ml");
                MailPage page{{}, after};
                for (auto& letter : received) try {
                        auto& source = letter.as_object();
                        // The place is read before the letter is built, so a letter that
                        // MessageData rejects still moves the end on. With ids 30, 29, 28 and an
                        // unknown type in 28, the page holds two letters but ends at 28.
                        readEntries(source, "user_message_id", page.end.last_user_message_id, "message_ts",
                                    page.end.last_message_ts);
                        page.letters.emplace_back(source);
                    } catch (const std::exception& error) {
                        logError("a letter is left out: {}", error.what());
                    }
                // Only an unmoved id ends the list. A page of 3 letters where 10 were asked for
                // still says more, and one further request finds nothing.
                page.end.more = page.end.last_user_message_id != after.last_user_message_id;
                return page;
            }};
}

Request<std::optional<MessageData>> ActionGetMessageInfo(int user_message_id) {
    return {ActionName::ACTION_GET_MESSAGE_INFO,
            {{"i", serialize(Dict{{"mi", {{"user_message_id", user_message_id}}}})}},
            [](const Dict& reply) {
                auto& letter = objectAt(objectAt(reply, "i"), "mi");
                // An empty object means that the letter is gone; a malformed one throws, as
                // nothing catches it here.
                return letter.empty() ? std::nullopt : std::optional(MessageData(letter));
            }};
}

Request<Claim> ActionClaimMessageReward(const std::vector<int>& ids) {
    return claimRequest(ActionName::ACTION_CLAIM_MESSAGE_REWARD, ids,
                        {{"c", "m"}, {"a", "g"}, {"u", serialize(List(ids.begin(), ids.end()))}});
}

Request<void> ActionDeleteMessage(const std::vector<int>& ids, bool several) {
    return {ActionName::ACTION_DELETE_MESSAGE,
            {{"c", "m"}, {"a", "r"}, {"u", serialize(List(ids.begin(), ids.end()))}, {"s", several ? 1 : 0}},
            [](const Dict&) {}};
}
