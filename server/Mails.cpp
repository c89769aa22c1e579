/*
 * Serves the player's letters: list() pages through them, open() shows one and marks it read,
 * claim() hands out their gifts and remove() deletes them. All work on account.mails, and entry()
 * gives a letter the shape that list() and open() send.
 */
#include "game/core/DateTimeHelper.h"
#include "server/Replies.h"
#include "server/Requests.h"

#include <boost/json/serialize.hpp>

namespace {
Value entry(const Account::Mail& mail) {
    // A letter with a reward goes out as type 2 whatever its own type, and has status 2 until the
    // gift is taken, then 1.
    bool gift = !mail.reward.empty();
    auto sent = std::min(mail.sent, DateTimeHelper::getCurrentTimeStamp()); // the device's clock may have been ahead
    return {{"user_message_id", mail.id},
            {"type", gift ? 2 : mail.type},
            {"status", gift && !mail.claimed ? 2 : 1},
            {"title", mail.title},
            {"content", mail.content},
            {"extra", gift ? Value(boost::json::serialize(Dict{{"reward", mail.reward}})) : Value()},
            {"valid_to", nullptr},
            {"read", mail.read ? 1 : 0},
            {"message_ts", sent}};
}

// Pages, newest first; a page begins below the last message that the client has.
Value list(const Rules&, Account& account, const Dict& wanted) {
    int last = numberAt(wanted, "last_user_message_id"), type = numberAt(wanted, "type");
    auto limit = static_cast<std::size_t>(std::max(0, numberAt(wanted, "limit")));
    List page;
    // Goes from the back, where the newest are. With ids 1 to 5 and a limit of 2 the first page is
    // 5, 4; asking again with 4 as the last brings 3, 2.
    for (auto mail = account.mails.rbegin(); mail != account.mails.rend() && page.size() < limit; ++mail)
        if ((last == 0 || mail->id < last) && (type == 0 || mail->type == type)) page.push_back(entry(*mail));
    return page;
}

Value open(const Rules&, Account& account, const Dict& wanted) {
    auto mail = std::ranges::find(account.mails, numberAt(wanted, "user_message_id"), &Account::Mail::id);
    if (mail == account.mails.end()) return nullptr;
    mail->read = true;
    return entry(*mail);
}

// Every id that was asked for has an entry; a gift that was taken brings nothing more.
void claim(RequestContext& context) {
    auto& account = context.me();
    Dict results;
    for (int id : context.ids("u")) {
        Dict bundle;
        auto mail = std::ranges::find(account.mails, id, &Account::Mail::id);
        if (mail != account.mails.end()) {
            mail->read = true;
            // exchange() sets the mark and tells what it was, so the reward is taken the first
            // time only. An unknown id leaves the bundle empty too.
            if (!std::exchange(mail->claimed, true)) bundle = mail->reward;
        }
        results[std::to_string(id)] = context.give(bundle);
    }
    context.reply["reward_list"] = std::move(results);
}

void remove(RequestContext& context) {
    auto ids = context.ids("u");
    std::erase_if(context.me().mails, [&](auto& mail) { return std::ranges::count(ids, mail.id) > 0; });
}

constexpr Topic::Action actions[] = {{"m", "g", claim}, {"m", "r", remove}};
constexpr Topic::Section sections[] = {{"ml", list}, {"mi", open}};
} // namespace

Topic mailTopic() {
    return {actions, sections};
}
