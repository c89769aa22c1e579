#include "game/core/DateTimeHelper.h"
#include "server/Replies.h"
#include "server/Requests.h"

namespace {
constexpr int mostTogether = 4; // players on one star

std::string countOf(int star) {
    return "star_" + std::to_string(star);
}

Dict star(const Account& account, const Dict& settings) {
    int id = numberAt(settings, "id");
    std::int64_t end = Rules::nextDay(DateTimeHelper::getCurrentTimeStamp());
    Dict made{{"star_id", id},
              {"constellation_id", settings.at("constellation_id")},
              {"type", settings.at("type")},
              {"rate", settings.at("rate")},
              {"x", settings.at("x")},
              {"y", settings.at("y")},
              {"requirement", {{"power", settings.at("power")}}},
              {"reward_chip_rate", settings.at("tier")},
              {"extract_count", account.since(account.day, countOf(id))},
              {"extract_limit", settings.at("limit")},
              {"extra", nullptr},
              {"valid_from", DateTimeHelper::textFromTimeStamp(end - DateTimeHelper::day)},
              {"valid_to", DateTimeHelper::textFromTimeStamp(end)}};
    if (account.determinedStars.contains(id)) made["reward"] = settings.at("reward");
    return made;
}

Value stars(const Rules& rules, Account& account, const Dict& wanted) {
    int constellation = numberAt(wanted, "constellation_id"), id = numberAt(wanted, "star_id"),
        type = numberAt(wanted, "type");
    List list;
    for (auto& entry : rules.list("stars")) {
        auto& settings = entry.as_object();
        if ((!type || numberAt(settings, "type") == type) &&
            (!constellation || numberAt(settings, "constellation_id") == constellation) &&
            (!id || numberAt(settings, "id") == id))
            list.push_back(star(account, settings));
    }
    return list;
}

Value extraction(const Rules& rules, Account& account, const Dict&) {
    auto* settings = account.extraction ? rules.entry("stars", account.extraction->star) : nullptr;
    if (!settings) return nullptr;
    Dict made = star(account, *settings);
    List players{{{"account_id", account.id}, {"name", account.name}}};
    for (auto& helper : rules.list("helpers"))
        if (std::ranges::count(account.extraction->partners, numberAt(helper.as_object(), "account_id")))
            players.push_back({{"account_id", helper.at("account_id")}, {"name", helper.at("name")}});
    made["user_star_extract_id"] = account.extraction->id;
    made["user_count"] = players.size();
    made["user_list"] = std::move(players);
    made["start_ts"] = account.extraction->start;
    made["end_ts"] = account.extraction->end;
    made["star_instant_extract_requirement"] = objectAt(rules.world(), "instant_extraction");
    return made;
}

Value summary(const Rules& rules, Account& account, const Dict&) {
    List stocks;
    for (auto& constellation : Rules::tables().constellationList) {
        int left = 0, all = 0;
        for (auto& entry : rules.list("stars")) {
            auto& settings = entry.as_object();
            if (numberAt(settings, "constellation_id") != constellation->constellation_id) continue;
            all += numberAt(settings, "limit");
            left += std::max(0, numberAt(settings, "limit") -
                                    account.since(account.day, countOf(numberAt(settings, "id"))));
        }
        stocks.push_back(
            {{"constellation_id", constellation->constellation_id}, {"stock", all ? 100 * left / all : 0}});
    }
    Dict made{{"list", std::move(stocks)}, {"total_extract", account.total("star")}};
    auto mail = std::ranges::find(account.mails, std::exchange(account.extractionMail, 0), &Account::Mail::id);
    if (mail != account.mails.end()) made["reward_notice"] = {{"user_message_id", mail->id}, {"reward", mail->reward}};
    return made;
}

// Friends who dig for a star of their own, and whom the player may join
Value friendExtractions(const Rules& rules, Account& account, const Dict& wanted) {
    std::int64_t now = DateTimeHelper::getCurrentTimeStamp(), hour = 3600;
    List list;
    if (numberAt(wanted, "offset") == 0)
        for (auto& helper : rules.list("helpers")) {
            auto friendship = account.friends.find(numberAt(helper.as_object(), "account_id"));
            if (friendship == account.friends.end() || friendship->second.status != 1) continue;
            list.push_back({{"account_id", friendship->first},
                            {"name", helper.at("name")},
                            {"user_star_extract_id", friendship->first},
                            {"user_count", 1},
                            {"reward_chip_rate", 1},
                            {"end_ts", now + hour},
                            {"new_end_ts", now + hour / 2}});
        }
    auto count = list.size();
    return {{"list", std::move(list)}, {"next_offset", count}, {"total_count", count}};
}

void determine(RequestContext& context) {
    int id = context.number("s");
    auto& settings = context.entry("stars", id);
    if (auto prices = TryGetValidGameSetting(Rules::tables().starDetermineRequirementDictList))
        context.pay(objectAt(prices->valueDict, std::to_string(numberAt(settings, "rate"))));
    context.me().determinedStars.insert(id);
    context.reply["reward_chip_rate"] = settings.at("tier");
    context.reply["reward"] = settings.at("reward");
}

// Together it goes faster: the time is shared among all who dig.
void begin(RequestContext& context, int id, std::vector<int> partners) {
    auto& account = context.me();
    auto* settings = context.rules.entry("stars", id);
    if (!settings || account.since(account.day, countOf(id)) >= numberAt(*settings, "limit"))
        throw Refusal("[[error_star_gone]]", "150006");
    if (account.extraction) throw Refusal("[[error_unknown]]");
    context.pay({{"power", numberAt(*settings, "power")}});
    std::int64_t now = DateTimeHelper::getCurrentTimeStamp();
    auto time = numberAt(Rules::tables().starExtractTimeDict, std::to_string(numberAt(*settings, "tier")));
    account.extraction = {
        account.newId(), numberAt(*settings, "constellation_id"), id, now, now + time / (std::ssize(partners) + 1),
        partners};
    account.done[countOf(id)] += 1;
    account.done["star"] += 1;
    context.reply["user_star_extract_id"] = account.extraction->id;
    context.reply["end_ts"] = account.extraction->end;
}

Account::Extraction& running(RequestContext& context) {
    auto& extraction = context.me().extraction;
    if (!extraction || extraction->id != context.number("u")) throw Refusal("[[error_unknown]]");
    return *extraction;
}

void finish(RequestContext& context) {
    auto& settings = context.entry("stars", running(context).star);
    auto& prices = objectAt(context.rules.world(), "instant_extraction");
    context.pay(objectAt(prices, context.number("g") == 1 ? "group" : "self"));
    context.me().extraction.reset();
    context.reply["reward"] = context.givePlain(objectAt(settings, "reward"));
}

void invite(RequestContext& context) {
    auto& extraction = running(context);
    std::int64_t now = DateTimeHelper::getCurrentTimeStamp();
    for (int id : context.ids("f")) {
        if (std::ssize(extraction.partners) + 1 >= mostTogether || std::ranges::count(extraction.partners, id))
            continue;
        auto before = std::ssize(extraction.partners) + 1;
        extraction.partners.push_back(id);
        extraction.end = now + (extraction.end - now) * before / (before + 1);
    }
}

void join(RequestContext& context) {
    auto& stars = context.rules.list("stars");
    if (stars.empty()) throw Refusal("[[error_star_gone]]", "150006");
    begin(context, numberAt(stars.front().as_object(), "id"), {context.number("f")});
}

void finishTutorial(RequestContext& context) {
    auto* which = context.number("g") == 1 ? "group" : "self";
    auto& rewards = objectAt(objectAt(objectAt(context.rules.world(), "sections"), "ct"), which);
    context.reply["reward"] = context.givePlain(objectAt(rewards, "reward"));
}

constexpr Topic::Action actions[] = {
    {"s", "d", determine},
    {"s", "e", [](RequestContext& context) { begin(context, context.number("s"), {}); }},
    {"s", "i", finish},
    {"s", "v", invite},
    {"s", "j", join},
    {"s", "s",
     [](RequestContext& context) {
         running(context);
         context.me().extraction.reset();
     }},
    {"u", "e", finishTutorial}};
constexpr Topic::Section sections[] = {{"st", stars},
                                       {"se", extraction},
                                       {"es", summary},
                                       {"fe", friendExtractions},
                                       {"fi", [](const Rules& rules, Account& account, const Dict&) -> Value {
                                            auto friends = friendExtractions(rules, account, {});
                                            return {{"user_friend_extract_count", friends.at("total_count")},
                                                    {"user_friend_invite_extract_count", 0}};
                                        }}};
} // namespace

Topic starTopic() {
    return {actions, sections};
}
