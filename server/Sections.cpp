/*
 * Builds the JSON sections that a client asks for by short names, out of the account, the static
 * tables and the server's own world. make finds the name in a table of small functions, which
 * answer with a fixed value, with a few lines of their own or through one of the builders above
 * it. Own heroes and lent ones share bareHero, so their strength is worked out in one place. An
 * achievement's number is 100 plus its map's, and achievements and notice must agree on that. The
 * builders only read the account, except user, which refills it before it reports.
 */
#include "server/Sections.h"

#include "game/model/Entries.h"
#include "game/model/UserHeroHelper.h"

#include <boost/json/serialize.hpp>

#include <ctime>

using boost::json::serialize;

namespace {
// What a hero is worth in battle, without anything that concerns its owner; hero and helpers add
// the rest. A hero_id that the tables don't have gives an empty Dict.
Dict bareHero(const Account::Hero& hero) {
    auto& tables = Rules::tables();
    auto definition = tables.heroDataList.find(hero.hero_id);
    if (!definition) return {};
    auto attributes = UserHeroHelper::CalculateAttribute(*definition, hero.level);
    // The bonus depends on the element as well as on the count of swallowed heroes. Its attack and
    // hp are cast to int before they are added, so a fraction is cut off and not rounded.
    auto swallowed = tables.swallowBonus(definition->element, hero.swallow_count);
    auto skill = tables.skillDataList.find(definition->active_skill_id);
    auto leader = tables.skillDataList.find(definition->leader_skill_id);
    // Each skill level takes one turn off the countdown, down to min_countdown. With a maximum of
    // 12 and a minimum of 8, level 1 gives 12, level 3 gives 10, and level 5 and all above give 8.
    // Without an active skill it is 0.
    Dict made{{"hero_id", hero.hero_id},
              {"level", hero.level},
              {"attack", attributes.atk + static_cast<int>(swallowed.attack)},
              {"hp", attributes.hp + static_cast<int>(swallowed.hp)},
              {"critical", definition->base_critical},
              {"critical_chance", definition->base_critical_chance + swallowed.criticalRate},
              {"active_skill_level", hero.active_skill_level},
              {"active_skill_countdown",
               skill ? std::max(skill->min_countdown, skill->max_countdown + 1 - hero.active_skill_level) : 0},
              {"swallow_count", hero.swallow_count},
              {"damage_rate", 1},
              {"defense_rate", 1}};
    // A hero without a leader skill or an active skill lacks the key altogether; it isn't sent as
    // null.
    if (leader) made["leader_skill"] = {{"extra", leader->extra}};
    if (skill)
        made["active_skill"] = {{"name", skill->name}, {"description", skill->description}, {"extra", skill->extra}};
    return made;
}

// Teams have no number of their own: the id is the place in the vector plus 1, so the order of
// account.teams must stay as it is for ids to keep their meaning.
Value teams(const Account& account) {
    List list;
    for (std::size_t i = 0; i < account.teams.size(); ++i) {
        Dict team{{"user_hero_team_id", i + 1}};
        Account::Team::fields([&](std::string_view role, auto member) {
            // The role becomes the key and the member pointer reads that role's hero from this
            // team. 0 marks a free place and goes out as null.
            int hero = account.teams[i].*member;
            team[role] = hero ? Value(hero) : Value();
        });
        list.push_back(std::move(team));
    }
    return list;
}

// Walks the mails from the last to the first, so the reply has them in the reverse of the stored
// order.
Value mails(const Account& account) {
    List list;
    for (auto mail = account.mails.rbegin(); mail != account.mails.rend(); ++mail) {
        // Status 2 means that a reward still waits; a mail without one counts as settled from the
        // start. The reward travels as JSON text within the JSON, so "extra" is a string like
        // {"reward":{"coin":100}}, or null.
        Dict entry{{"user_message_id", mail->id},
                   {"type", 1},
                   {"status", mail->reward.empty() || mail->claimed ? 1 : 2},
                   {"title", mail->title},
                   {"content", mail->content},
                   {"extra", mail->reward.empty() ? Value() : Value(serialize(Dict{{"reward", mail->reward}}))},
                   {"valid_to", nullptr},
                   {"read", mail->read ? 1 : 0},
                   {"message_ts", mail->sent}};
        list.push_back(std::move(entry));
    }
    return list;
}

// The whole shop list, with what this account has bought. Prices and rewards are serialized to
// text, and so are the empty ones: "{}" is a string here, not an object.
Value products(const Rules& rules, const Account& account) {
    List list;
    // The next midnight in UTC. The division drops the part of the day that has passed: 100000 /
    // 86400 is 1, plus 1 is 2, and that gives 172800. At midnight itself it is a full day ahead.
    std::int64_t tomorrow = (std::time(nullptr) / 86400 + 1) * 86400;
    for (auto& entry : rules.world().at("products").as_array()) {
        auto& product = entry.as_object();
        int id = ObjectExtensions::ToInt(product.at("id")), limit = 0;
        readOptional(product, "limit", limit);
        auto bought = account.purchases.find(id);
        Dict made{{"shop_product_id", id}, {"type", product.at("type")}, {"popup_type", product.at("popup_type")}};
        for (auto* name : {"name", "description", "popup_description"}) made[name] = product.at("name");
        made["popup_info"] = "";
        made["hidden"] = 0;
        made["order"] = id;
        // All periods get zeros first, so that no key is missing; the two lines after the loop
        // then overwrite those of "overall", the one period that is counted here.
        for (auto* period : {"overall", "daily", "refresh"}) {
            made["purchase_limit_" + std::string(period)] = 0;
            made["purchase_count_" + std::string(period)] = 0;
        }
        made["purchase_limit_overall"] = limit;
        made["purchase_count_overall"] = bought == account.purchases.end() ? 0 : bought->second;
        made["refresh_ts"] = tomorrow;
        made["requirement"] = serialize(product.at("requirement"));
        made["reward"] = serialize(product.at("reward"));
        made["sale_reward"] = "{}";
        made["extra"] = "{}";
        list.push_back(std::move(made));
    }
    return list;
}

// One achievement for each map of the tables, reached by finishing the map. The client gets a flat
// list, or the same entries nested by theme and map if its parameter is an object with the key
// "m".
Value achievements(const Account& account, const Value& parameter) {
    List flat;
    for (auto& map : Rules::tables().mapList) {
        bool done = account.finishedMaps.contains(map->map_id);
        // Map 7 has achievement 107. Claims are stored under this number, so changing the 100
        // would detach the ones already in accounts.
        int id = 100 + map->map_id;
        flat.push_back({{"achievement_id", id},
                        {"map_id", map->map_id},
                        {"name", map->name},
                        {"description", map->name},
                        {"step", 1},
                        {"progress", done ? 1 : 0},
                        {"unlocked", done ? 1 : 0},
                        {"reward", {{"credit", 10}}},
                        {"claimed", account.claimedAchievements.contains(id) ? 1 : 0}});
    }
    if (!parameter.is_object() || !parameter.get_object().contains("m")) return flat;
    Dict byTheme; // {theme: {map: [...]}}
    for (auto& entry : flat) {
        // Can't fail: the entry was made from this same mapList a moment ago. An int is kept as
        // int64 in a JSON value, hence as_int64.
        auto map = Rules::tables().mapList.find(static_cast<int>(entry.at("map_id").as_int64()));
        // The first map of a theme finds a fresh null here, which has to become a Dict before
        // as_object may be called. Map 7 of theme 2 ends up as {"2": {"7": [entry]}}.
        auto& theme = byTheme[std::to_string(map->theme_id)];
        if (!theme.is_object()) theme = Dict();
        theme.as_object()[std::to_string(map->map_id)] = List{entry};
    }
    return byTheme;
}
} // namespace

// The refill comes first, so that the energy and the refill time below are those of this moment;
// that is why the account isn't const. Of the password the client learns just whether one is set.
// The referral code is text: account 42 has "100042".
Dict Sections::user(Account& account) {
    Rules::refill(account, std::time(nullptr));
    return {{"account_id", account.id},
            {"name", account.name},
            {"credit", account.credit},
            {"coin", account.coin},
            {"level", account.level},
            {"exp", account.exp},
            {"level_up_exp", Rules::levelUpExp(account)},
            {"energy", account.energy},
            {"max_energy", Rules::maxEnergy(account)},
            {"energy_refill_ts", account.energy_refill_ts},
            {"power", account.power},
            {"max_power", 10},
            {"power_refill_ts", account.energy_refill_ts},
            {"gender", account.gender},
            {"zodiac", account.zodiac},
            {"hero_limit", account.hero_limit},
            {"friend_limit", account.friend_limit},
            {"language", account.language},
            {"referral_code", std::to_string(100000 + account.id)},
            {"referral_count", 0},
            {"referred", 0},
            {"last_constellation_id", 0},
            {"last_star_id", 0},
            {"last_map_id", account.last_map_id},
            {"facebook_id", account.facebookId},
            {"password", account.passwordHash.empty() ? 0 : 1},
            {"tutor_complete", account.tutor_complete ? 1 : 0},
            {"tutor_step", account.tutor_step},
            {"payment_amount", 0},
            {"payment_count", 0},
            {"goddess_mission_complete", 0},
            {"create_ts", account.create_ts},
            {"payment", 0},
            {"hero_summon_free_ts", account.hero_summon_free_ts},
            {"default_hero_team_id", account.defaultTeam}};
}

// An item is stored as an id with a quantity, so the id serves as user_item_id too. Items that the
// tables don't know are left out.
List Sections::items(const Account& account) {
    List list;
    for (auto [id, quantity] : account.items)
        if (auto item = Rules::tables().itemList.find(id))
            list.push_back(
                {{"user_item_id", id}, {"item_id", id}, {"item_type", item->type}, {"qty", quantity}, {"extra", "{}"}});
    return list;
}

// Empty if the account has no hero of that id, which heroes relies on to skip it. Otherwise
// bareHero's values and what belongs to the owner: experience and lock.
Dict Sections::hero(const Account& account, int id) {
    auto found = account.heroes.find(id);
    if (found == account.heroes.end()) return {};
    Dict made = bareHero(found->second);
    made["user_hero_id"] = id;
    made["exp"] = found->second.exp;
    made["active_skill_exp"] = found->second.active_skill_exp;
    made["lock"] = found->second.locked ? 1 : 0;
    return made;
}

// Keeps the order of the ids, and repeats a hero whose id is given twice.
List Sections::heroes(const Account& account, const std::vector<int>& ids) {
    List list;
    for (int id : ids)
        if (auto made = hero(account, id); !made.empty()) list.push_back(std::move(made));
    return list;
}

// Works on a copy of each entry, as the world is shared by all requests.
List Sections::helpers(const Rules& rules) {
    List list;
    for (auto& entry : rules.world().at("helpers").as_array()) {
        Dict helper = entry.as_object();
        Account::Hero hero;
        // The short "hero" is read before it is erased, and "leader" with the computed strength
        // takes its place. stable_erase keeps the order of the other keys.
        fromValue(helper.at("hero"), hero);
        helper.stable_erase(helper.find("hero"));
        // Helpers seem to have been here ten minutes ago, whenever one asks.
        helper["last_active_ts"] = std::time(nullptr) - 600;
        helper["friend_status"] = 0;
        helper["leader"] = bareHero(hero);
        list.push_back(std::move(helper));
    }
    return list;
}

// Counts what waits for the player: unread mails and achievements that are reached but not
// claimed. With maps 1, 2 and 3 finished and 101 claimed, "a" is 2.
Dict Sections::notice(const Rules& rules, const Account& account) {
    auto unread = std::ranges::count_if(account.mails, [](auto& mail) { return !mail.read; });
    int achieved = 0;
    for (int map : account.finishedMaps) achieved += !account.claimedAchievements.contains(100 + map);
    return {{"m", unread}, {"a", achieved}, {"q", 0}, {"w", 0},
            {"n", 0},      {"c", 0},        {"f", 0}, {"g", rules.goddessMission(account)},
            {"ug", 0}};
}

std::optional<Value> Sections::make(std::string_view name, const Rules& rules, Account& account,
                                    const Value& parameter) {
    using Make = Value (*)(const Rules&, Account&, const Value&);
    // Built once, at the first call. The functions capture nothing, so they convert to plain
    // pointers, but only if they return exactly Value; those that build a Dict or List have to say
    // so with "-> Value".
    static const std::map<std::string_view, Make> sections{
        {"us", [](const Rules&, Account& account, const Value&) -> Value { return user(account); }},
        {"ui", [](const Rules&, Account& account, const Value&) -> Value { return items(account); }},
        {"uh",
         [](const Rules&, Account& account, const Value&) -> Value {
             // All ids go through heroes, so this section and a request for single heroes have the
             // same form.
             std::vector<int> ids;
             for (auto& [id, hero] : account.heroes) ids.push_back(id);
             return heroes(account, ids);
         }},
        {"ut", [](const Rules&, Account& account, const Value&) { return teams(account); }},
        {"ug",
         [](const Rules&, Account& account, const Value&) -> Value {
             // A list with one entry in either case. Without a running mission the id is 0 and the
             // status 1.
             bool running = account.mission.running;
             return List{{{"user_game_id", running ? account.mission.id : 0}, {"status", running ? 0 : 1}}};
         }},
        {"uf", [](const Rules& rules, Account&, const Value&) -> Value { return helpers(rules); }},
        {"uc",
         [](const Rules&, Account& account, const Value&) -> Value {
             List list;
             for (int id : account.collected) list.push_back({{"hero_id", id}});
             return list;
         }},
        {"se", [](const Rules&, Account&, const Value&) { return Value(); }},
        {"un",
         [](const Rules&, Account&, const Value&) -> Value {
             return {{"type", {1, 2, 3, 4, 5, 6, 7}}, {"time_range", 0}};
         }},
        {"uu", [](const Rules&, Account&, const Value&) -> Value { return Dict(); }},
        {"utl", [](const Rules&, Account&, const Value&) -> Value { return List(); }},
        {"ub",
         [](const Rules&, Account&, const Value&) -> Value { return {{"last_claim_id", 0}, {"last_claim_ts", 0}}; }},
        {"usb", [](const Rules&, Account&, const Value&) -> Value { return {{"url", nullptr}}; }},
        {"pr", [](const Rules&, Account&, const Value&) -> Value { return List(); }},
        {"mp",
         [](const Rules&, Account& account, const Value&) -> Value {
             List list;
             for (int map : account.finishedMaps) list.push_back({{"map_id", map}, {"exploration", 1}});
             return list;
         }},
        {"tp",
         [](const Rules&, Account& account, const Value&) -> Value {
             // One entry that holds the ids of all finished maps, whatever their theme.
             return List{{{"progress", List(account.finishedMaps.begin(), account.finishedMaps.end())}}};
         }},
        {"tb", [](const Rules&, Account&, const Value&) -> Value { return List(); }},
        {"ts",
         [](const Rules&, Account&, const Value&) -> Value {
             return {{"theme_id_list", List()}, {"period_list", List()}};
         }},
        {"sp", [](const Rules& rules, Account& account, const Value&) { return products(rules, account); }},
        {"ml", [](const Rules&, Account& account, const Value&) { return mails(account); }},
        {"ua", [](const Rules&, Account& account, const Value& parameter) { return achievements(account, parameter); }},
        {"ugm",
         [](const Rules& rules, Account& account, const Value&) -> Value {
             return {{"current", rules.goddessMission(account)}, {"completed", List()}};
         }},
        {"am",
         [](const Rules&, Account&, const Value&) -> Value { return {{"end_ts", 0}, {"progress_list", List()}}; }},
        {"wb", [](const Rules&, Account&, const Value&) -> Value { return List(); }},
        {"ab", [](const Rules&, Account&, const Value&) -> Value { return {{"fail", 0}, {"shop", 0}}; }},
        {"au", [](const Rules&, Account&, const Value&) -> Value { return {{"url", ""}}; }},
        {"ps", [](const Rules&, Account&, const Value&) -> Value { return List(); }}};
    auto found = sections.find(name);
    // Nothing at all, unlike a section such as "se", which exists and has the value null.
    if (found == sections.end()) return {};
    return found->second(rules, account, parameter);
}
