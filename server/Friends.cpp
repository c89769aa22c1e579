/*
 * Lists the helpers that the rules provide, searches them by id and moves a friendship from one
 * status to another. The state lives in the player's own account: friends holds a status for each
 * id, and no entry means NotFriend. The section and the search build their replies from the same
 * helper settings.
 */
#include "game/core/DateTimeHelper.h"
#include "server/Replies.h"
#include "server/Requests.h"

namespace {
// The numbers are stored in accounts and compared with what clients send in "s", so their order
// must stay.
enum Status { NotFriend, Friend, Invited, BeingInvited };

Status statusOf(const Account& account, int id) {
    auto friendship = account.friends.find(id);
    return friendship == account.friends.end() ? NotFriend : static_cast<Status>(friendship->second.status);
}

// Friends, those who have asked or were asked, and with "r" others who lend their heroes
Value list(const Rules& rules, Account& account, const Dict& wanted) {
    // An id of 0 asks for nobody in particular; for the status -1 means that, as 0 is NotFriend.
    int only = numberAt(wanted, "account_id"), status = wanted.contains("s") ? numberAt(wanted, "s") : -1;
    auto* others = wanted.if_contains("r");
    // A missing "r" counts as yes. If it says no, strangers are left out even when "s" asks for
    // them.
    bool everybody = !others || *others == true || *others == 1;
    List made;
    for (auto& settings : rules.list("helpers")) {
        int id = numberAt(settings.as_object(), "account_id");
        auto known = statusOf(account, id);
        if ((only && id != only) || (status >= 0 && known != status) || (!everybody && known == NotFriend)) continue;
        made.push_back(Replies::helper(account, settings.as_object()));
    }
    return made;
}

void search(RequestContext& context) {
    List found;
    for (auto& settings : context.rules.list("helpers"))
        if (numberAt(settings.as_object(), "account_id") == context.number("u"))
            found.push_back(Replies::helper(context.me(), settings.as_object()));
    context.reply["search_list"] = std::move(found);
}

// The request needs the status from and leaves the status to. As template arguments they give the
// table below a plain function for each change.
template <Status from, Status to> void change(RequestContext& context) {
    auto& account = context.me();
    int id = context.number("u");
    auto isHelper = [&](auto& helper) { return numberAt(helper.as_object(), "account_id") == id; };
    auto known = statusOf(account, id);
    if (known != from && known == Friend) throw Refusal("[[message_already_friends]]"); // he has said yes meanwhile
    if (known != from || !std::ranges::any_of(context.rules.list("helpers"), isHelper))
        throw Refusal("[[error_unknown]]");
    auto isFriend = [](auto& entry) { return entry.second.status == Friend; };
    // Invitations are refused at the limit too, though they don't count towards it: with a limit
    // of 30 and 30 friends, neither inviting nor accepting works.
    if ((to == Friend || to == Invited) && std::ranges::count_if(account.friends, isFriend) >= account.friend_limit)
        throw Refusal(account.friend_limit < Rules::tables().maxFriendLimit ? "[[error_friends_full]]"
                                                                            : "[[popup_reach_fd_limit]]");
    // Ending a friendship or an invitation stops at the erased entry; other changes get a new one
    // with the present time.
    account.friends.erase(id);
    if (to != NotFriend) account.friends[id] = {to, DateTimeHelper::getCurrentTimeStamp()};
}

// Who invites somebody that has asked him already has said yes.
void invite(RequestContext& context) {
    if (statusOf(context.me(), context.number("u")) == BeingInvited)
        change<BeingInvited, Friend>(context);
    else
        change<NotFriend, Invited>(context);
}

constexpr Topic::Action actions[] = {{"f", "s", search},
                                     {"f", "v", invite},
                                     {"f", "y", change<BeingInvited, Friend>},
                                     {"f", "n", change<BeingInvited, NotFriend>},
                                     {"f", "r", change<Friend, NotFriend>},
                                     {"f", "b", change<Invited, NotFriend>}};
constexpr Topic::Section sections[] = {{"uf", list}};
} // namespace

Topic friendTopic() {
    return {actions, sections};
}
