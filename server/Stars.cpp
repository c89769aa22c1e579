/*
 * Answers what the client asks about stars and carries out what a player does with them. The sky
 * supplies the stars themselves, while the account holds what the player knows of each one, how
 * often it was gathered and the single extraction that may be running. Gathering alone and helping
 * a friend both start that extraction through the same step; later steps must name its id. It ends
 * by payment, by being stopped, or when Sky::pass finds its time over.
 */
#include "game/core/DateTimeHelper.h"
#include "server/Replies.h"
#include "server/Requests.h"
#include "server/Sky.h"

#include <span>

namespace {
std::int64_t now() {
    return DateTimeHelper::getCurrentTimeStamp();
}

// Looks without adding an entry, which the index operator would do for every star that is merely
// listed.
Account::KnownStar known(const Account& account, int star) {
    auto found = account.stars.find(star);
    return found == account.stars.end() ? Account::KnownStar() : found->second;
}

// The reward is left out until the player has determined the star, so the client can't show it
// earlier.
Dict entryOf(const Account& account, const Star& star) {
    auto memory = known(account, star.id);
    Dict made{{"star_id", star.id},
              {"constellation_id", star.constellation},
              {"type", star.type},
              {"rate", star.of("rate")},
              {"x", star.x},
              {"y", star.y},
              {"requirement", {{"power", star.of("power")}}},
              {"reward_chip_rate", star.of("tier")},
              {"extract_count", memory.gathered},
              {"extract_limit", star.of("limit")},
              {"extra", nullptr},
              {"valid_from", DateTimeHelper::textFromTimeStamp(star.from)},
              {"valid_to", DateTimeHelper::textFromTimeStamp(star.to)}};
    if (memory.determined) made["reward"] = star.kind->at("reward");
    return made;
}

// A filter of zero lets everything through. Stars that will only be born within the next three
// hours are told as well, each with its own dates.
Value stars(const Rules& rules, Account& account, const Dict& wanted) {
    constexpr std::int64_t untilAskedAgain = 3 * 3600; // as long as the client keeps system stars
    int constellation = numberAt(wanted, "constellation_id"), id = numberAt(wanted, "star_id"),
        type = numberAt(wanted, "type");
    List list;
    for (auto& star : Sky(rules).stars(now(), now() + untilAskedAgain))
        if ((!type || star.type == type) && (!constellation || star.constellation == constellation) &&
            (!id || star.id == id))
            list.push_back(entryOf(account, star));
    return list;
}

Value extraction(const Rules& rules, Account& account, const Dict&) {
    // Looked up by id alone, so an extraction is still told after its star has faded.
    auto star = account.extraction ? Sky(rules).star(account.extraction->star) : std::nullopt;
    if (!star) return nullptr;
    Dict made = entryOf(account, *star);
    List players;
    for (int partner : account.extraction->partners)
        for (auto& helper : rules.list("helpers"))
            if (numberAt(helper.as_object(), "account_id") == partner)
                players.push_back({{"account_id", partner}, {"name", helper.at("name")}});
    Value player{{"account_id", account.id}, {"name", account.name}};
    // Puts the player behind those who were there first: with two before and one who came later,
    // the player is third of four. Partners without a row in the helpers are left out of the list,
    // hence the minimum.
    auto place = std::min(players.size(), static_cast<std::size_t>(account.extraction->before));
    players.insert(players.begin() + place, std::move(player));
    made["user_star_extract_id"] = account.extraction->id;
    made["user_count"] = players.size();
    made["user_list"] = std::move(players);
    made["start_ts"] = account.extraction->start;
    made["end_ts"] = account.extraction->end;
    made["star_instant_extract_requirement"] = objectAt(rules.world(), "instant_extraction");
    return made;
}

// The latest result is told with each summary until its letter was opened: a reply may get lost, and the client knows
// what it has told.
Value summary(const Rules& rules, Account& account, const Dict&) {
    std::map<int, std::pair<int, int>> stocks; // what is left, of all
    // Equal limits give just the one star that shines at each place.
    for (auto& star : Sky(rules).stars(now(), now())) {
        auto& [left, all] = stocks[star.constellation];
        all += star.of("limit");
        // Never below zero, even if the limit in the rules has become smaller than what was
        // gathered. With limits of 3 and 2 and one gathered, the stock is 100 * 4 / 5 = 80.
        left += std::max(0, star.of("limit") - known(account, star.id).gathered);
    }
    List list;
    for (auto& [constellation, stock] : stocks)
        list.push_back({{"constellation_id", constellation}, {"stock", 100. * stock.first / stock.second}});
    Dict made{{"list", std::move(list)}, {"total_extract", account.total("star")}};
    auto mail = std::ranges::find(account.mails, account.extractionMail, &Account::Mail::id);
    if (mail != account.mails.end() && !mail->claimed)
        made["reward_notice"] = {{"user_message_id", mail->id}, {"reward", mail->reward}};
    return made;
}

// One page of the friends' stars, either those with an invitation or those without. The offset is
// kept between zero and the size, so one beyond the end gives an empty page.
template <bool invites> Value friendsStars(const Rules& rules, Account& account, const Dict& wanted) {
    constexpr std::size_t pageSize = 8;
    auto all = Sky(rules).friendsStars(account, invites, now());
    auto first = std::min(all.size(), static_cast<std::size_t>(std::max(0, numberAt(wanted, "offset"))));
    auto end = std::min(all.size(), first + pageSize);
    List list;
    for (auto& found : std::span(all).subspan(first, end - first)) {
        Dict entry{{"account_id", found.account},
                   {"user_star_extract_id", found.id},
                   {"user_count", found.count},
                   {"reward_chip_rate", found.star.of("tier")},
                   {"requirement", {{"power", found.star.of("power")}}},
                   {"end_ts", found.end},
                   {"new_end_ts", found.newEnd}};
        for (auto& helper : rules.list("helpers"))
            if (numberAt(helper.as_object(), "account_id") == found.account) entry["name"] = helper.at("name");
        if (found.known) entry["reward"] = found.star.kind->at("reward");
        list.push_back(std::move(entry));
    }
    // With 20 found, offset 8 tells entries 8 to 15 and a next offset of 16; from there the last
    // four follow with a next offset of 0, which means the end.
    return {{"list", std::move(list)}, {"next_offset", end < all.size() ? end : 0}, {"total_count", all.size()}};
}

// Counts with the same function as the lists, so these numbers match their total counts at the
// same moment.
Value friendCounts(const Rules& rules, Account& account, const Dict&) {
    Sky sky(rules);
    return {{"user_friend_extract_count", sky.friendsStars(account, false, now()).size()},
            {"user_friend_invite_extract_count", sky.friendsStars(account, true, now()).size()}};
}

// For steps that need the star to be there now: the id alone would also find one that is gone or
// not yet born. Both ends of its time still count.
Star shining(RequestContext& context, int id) {
    auto star = Sky(context.rules).star(id);
    if (!star || star->from > now() || star->to < now()) throw Refusal("[[error_star_gone]]", "150006");
    return *star;
}

void determine(RequestContext& context) {
    Star star = shining(context, context.number("s"));
    auto& memory = context.me().stars[star.id];
    // The exchange returns the old flag, so only the first time costs something; asking again
    // repeats the answer for nothing. Without a valid setting there is no price.
    if (!std::exchange(memory.determined, true))
        if (auto prices = TryGetValidGameSetting(Rules::tables().starDetermineRequirementDictList))
            context.pay(objectAt(prices->valueDict, std::to_string(star.of("rate"))));
    context.reply["reward_chip_rate"] = star.of("tier");
    context.reply["reward"] = star.kind->at("reward");
}

// Shared by extract and join, which differ in the end they pass. The check for a running
// extraction comes before the payment, so that a refusal takes no power.
void begin(RequestContext& context, const Star& star, std::int64_t end) {
    auto& account = context.me();
    if (account.extraction) throw Refusal("[[error_one_star]]");
    context.pay({{"power", star.of("power")}});
    Account::Extraction extraction;
    extraction.id = account.newId();
    extraction.constellation = star.constellation;
    extraction.star = star.id;
    extraction.start = now();
    extraction.end = end;
    context.reply["user_star_extract_id"] = extraction.id;
    account.extraction = std::move(extraction);
    context.reply["end_ts"] = end;
}

// Friends who hear of a public one come by after a while.
void extract(RequestContext& context) {
    Star star = shining(context, context.number("s"));
    auto& account = context.me();
    if (known(account, star.id).gathered >= star.of("limit")) throw Refusal("[[error_star_gone]]", "150006");
    begin(context, star, now() + star.duration());
    // Counted only once begin has succeeded, so a refused start doesn't use up the limit.
    account.stars[star.id].gathered += 1;
    if (context.number("p") != 1) return;
    std::vector<int> friends;
    for (auto& [id, friendship] : account.friends)
        if (friendship.status == 1) friends.push_back(id);
    // Three helpers and the player make a full star. If a lone player needs 3600 seconds and all
    // three join, the end moves from 3600 to 1830, then 1320, then 1215 seconds after the start.
    for (int seconds : {60, 300, 900}) {
        if (friends.empty()) break;
        auto chosen = friends.begin() + static_cast<std::ptrdiff_t>(context.rules.pick(friends.size()));
        account.extraction->coming.push_back({*chosen, now() + seconds});
        // Removed so that the three are different friends; with fewer than three the loop ends
        // early.
        friends.erase(chosen);
    }
}

void join(RequestContext& context) {
    int friendId = context.number("f");
    // Works the friend's extraction out anew instead of relying on what the client says of it. If
    // another round has begun since the list was told, the ids differ and the player is refused.
    auto found = Sky(context.rules).starOf(context.me(), friendId, now());
    if (!found || found->id != context.number("u")) throw Refusal("[[error_star_gone]]");
    if (found->count >= static_cast<int>(Sky::mostTogether)) throw Refusal("[[popup_constell_ppl_full]]");
    begin(context, found->star, found->newEnd);
    if (found->known) context.me().stars[found->star.id].determined = true;
    // From now on starOf hides this extraction. It is set after begin, so a refusal there leaves
    // the friend's star open to another try.
    context.me().friends[friendId].helped = found->id;
    auto& extraction = *context.me().extraction;
    extraction.partners.push_back(friendId);
    for (auto& helper : context.rules.list("helpers")) { // who has come before
        int id = numberAt(helper.as_object(), "account_id");
        // The friend is already among the partners and in the count, so a count of 3 adds two
        // helpers. They are taken from the front of the list.
        if (std::ssize(extraction.partners) < found->count && id != friendId) extraction.partners.push_back(id);
    }
    // Marks where the player stands in the list; those who arrive later are put behind.
    extraction.before = static_cast<int>(extraction.partners.size());
}

// The id must match, so a late request about an earlier extraction can't touch the present one.
Account::Extraction& running(RequestContext& context) {
    auto& extraction = context.me().extraction;
    if (!extraction || extraction->id != context.number("u")) throw Refusal("[[error_unknown]]");
    return *extraction;
}

// Ends the extraction against payment and gives the reward in the reply, where pass would send a
// letter. The payment comes before the reset, so an exception from it leaves the extraction
// running.
void finish(RequestContext& context) {
    auto star = Sky(context.rules).star(running(context).star);
    if (!star) throw Refusal("[[error_unknown]]");
    context.pay(
        objectAt(objectAt(context.rules.world(), "instant_extraction"), context.number("g") == 1 ? "group" : "self"));
    context.me().extraction.reset();
    ++context.me().done["star"];
    context.reply["reward"] = context.givePlain(objectAt(*star->kind, "reward"));
}

// Only notes when they would come. Whether they join is decided in pass, which skips those who are
// already there, are no friends or find the star full.
void invite(RequestContext& context) {
    constexpr int thinksAboutIt = 40; // seconds
    for (int id : context.ids("f")) running(context).coming.push_back({id, now() + thinksAboutIt});
}

// Called for its check alone. The power isn't given back, the star keeps its count of gatherings,
// and nothing is added to the total.
void stop(RequestContext& context) {
    running(context);
    context.me().extraction.reset();
}

// Whoever lost the answer does the step again; its gift comes once.
void finishTutorial(RequestContext& context) {
    std::string which = context.number("g") == 1 ? "group" : "self";
    Dict reward = objectAt(objectAt(objectAt(objectAt(context.rules.world(), "sections"), "ct"), which), "reward");
    auto& done = context.me().done;
    // Each of the two lessons has its own counter, which is zero only the first time. A repetition
    // tells the same reward without giving it or counting another star.
    bool first = done["tutorial_star_" + which]++ == 0;
    if (first) ++done["star"];
    context.reply["reward"] = first ? context.givePlain(reward) : reward;
}

constexpr Topic::Action actions[] = {{"s", "d", determine},     {"s", "e", extract}, {"s", "i", finish},
                                     {"s", "v", invite},        {"s", "j", join},    {"s", "s", stop},
                                     {"u", "e", finishTutorial}};
constexpr Topic::Section sections[] = {
    {"st", stars},       {"se", extraction}, {"es", summary}, {"fe", friendsStars<false>}, {"ie", friendsStars<true>},
    {"fi", friendCounts}};
} // namespace

Topic starTopic() {
    return {actions, sections};
}
