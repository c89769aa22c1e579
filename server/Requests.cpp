/*
 * Finds the function that answers a request or makes a section, and gives those functions the
 * helpers they share. Requests are matched by their controller and action, sections by name, both
 * in one table of topics. The helpers throw a Refusal when something is unknown, in use or too
 * expensive, so the code after such a call can count on its success.
 */
#include "server/Requests.h"

#include "game/core/JsonText.h"
#include "server/Replies.h"

namespace {
const auto& topics() {
    // Built at the first call and kept. The searches below stop at the first match, so the order
    // matters if two topics use the same letters or name.
    static const Topic all[] = {accountTopic(), heroTopic(),      talentTopic(),      missionTopic(),
                                taskTopic(),    luckyDrawTopic(), sideMissionTopic(), mailTopic(),
                                shopTopic(),    friendTopic(),    starTopic()};
    return all;
}
} // namespace

std::string RequestContext::text(std::string_view field) const {
    auto* value = fields.if_contains(field);
    return value ? std::string(value->as_string()) : std::string();
}
int RequestContext::number(std::string_view field) const {
    // A text that doesn't start with a number gives 0 as well, and "12x" gives 12.
    return std::atoi(text(field).c_str());
}
Value RequestContext::json(std::string_view field) const {
    return parseJson(text(field));
}
std::vector<int> RequestContext::ids(std::string_view field) const {
    return convertedList<int>(parseJsonArray(text(field)));
}

Account::Hero& RequestContext::hero(int id) const {
    auto hero = account->heroes.find(id);
    if (hero == account->heroes.end()) throw Refusal("[[error_unknown]]");
    return hero->second;
}

Account::Hero RequestContext::takeHero(int id) const {
    bool inTeam = std::ranges::any_of(account->teams, [id](auto& team) {
        return team.leader == id || team.member_1 == id || team.member_2 == id || team.member_3 == id;
    });
    // hero() refuses an unknown id here, so extract() below surely finds an entry to move out.
    if (hero(id).locked || inTeam) throw Refusal("[[error_hero_in_use]]");
    return std::move(account->heroes.extract(id).mapped());
}

void RequestContext::pay(const Dict& price, int times) const {
    // Rules::pay() takes nothing if anything is short, so the balances are untouched when this
    // refuses.
    if (!Rules::pay(*account, price, times)) throw Refusal("[[error_short]]");
}

const Dict& RequestContext::entry(std::string_view list, int id) const {
    auto* found = rules.entry(list, id);
    if (!found) throw Refusal("[[error_unknown]]");
    return *found;
}

Dict RequestContext::give(const Dict& bundle, int times) const {
    auto heroes = rules.grant(*account, bundle, times);
    return Replies::given(*account, bundle, heroes);
}

Dict RequestContext::givePlain(const Dict& bundle) const {
    // The bundle's own keys stay at the top level. A list of changes joins them only if the bundle
    // has the matching key.
    Dict given = give(bundle), plain = bundle;
    for (auto [kind, changed] : {std::pair("item", "user_item_list"), {"hero", "user_hero_list"}})
        if (bundle.contains(kind)) plain[changed] = given[changed];
    return plain;
}

void answerRequest(RequestContext& context) {
    std::string controller = context.text("c"), action = context.text("a");
    for (auto& topic : topics())
        for (auto& entry : topic.actions) {
            if (entry.controller != controller || entry.action != action) continue;
            // Checked before the answer runs, because me() and the helpers use the account without
            // asking whether there is one.
            if (entry.needsAccount && !context.account) throw Refusal("[[popup_login_again]]", "100000");
            return entry.answer(context);
        }
}

std::optional<Value> makeSection(std::string_view name, const Rules& rules, Account& account, const Value& parameters) {
    // Parameters that aren't an object count as none, so a maker can look up its keys without a
    // check of its own.
    const Dict& wanted = parameters.is_object() ? parameters.get_object() : Dict();
    // Topics come first: a fixed section with the same name as one of theirs is not reached.
    for (auto& topic : topics())
        for (auto& section : topic.sections)
            if (section.name == name) return section.make(rules, account, wanted);
    if (auto* fixed = objectAt(rules.world(), "sections").if_contains(name)) return *fixed; // the same for everybody
    return {};
}
