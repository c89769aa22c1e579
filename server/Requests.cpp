#include "server/Requests.h"

#include "game/core/DatabaseZManager.h"
#include "game/core/HashHelper.h"
#include "game/core/JsonText.h"
#include "game/model/Entries.h"
#include "game/model/SummonData.h"
#include "server/Sections.h"

#include <boost/json/parse.hpp>

#include <ctime>

std::string RequestContext::text(std::string_view field) const {
    auto* value = fields.if_contains(field);
    return value ? std::string(value->as_string()) : std::string();
}
int RequestContext::number(std::string_view field) const {
    return std::atoi(text(field).c_str());
}
Value RequestContext::json(std::string_view field) const {
    boost::system::error_code damaged;
    Value value = boost::json::parse(text(field), damaged);
    return damaged ? Value() : value;
}

namespace {
Refusal shortOfMoney() {
    return {"2001", "[[common_upper_limit]]"};
}

// What was given, with everything that it changed
Dict given(Account& account, const Dict& bundle, const std::vector<int>& heroes) {
    return {{"reward", bundle},
            {"user_info", Sections::user(account)},
            {"user_item_list", Sections::items(account)},
            {"user_hero_list", Sections::heroes(account, heroes)}};
}

std::vector<int> idsIn(const Value& list) {
    std::vector<int> ids;
    if (list.is_array())
        for (auto& id : list.get_array()) ids.push_back(ObjectExtensions::ToInt(id));
    return ids;
}

Account::Hero& heroOf(Account& account, int id) {
    auto hero = account.heroes.find(id);
    if (hero == account.heroes.end()) throw Refusal("2002", "[[popup_error]]");
    return hero->second;
}

// --- The account

// Salted by the account, so that equal passwords differ
std::string passwordHash(const Account& account, const std::string& password) {
    std::string hash = password;
    for (int round = 0; round < 10000; ++round)
        hash = HashHelper::SHA1::getHashByString(std::to_string(account.id) + hash);
    return hash;
}

void createUser(RequestContext& context) {
    auto [account, token] = context.accounts.ofDevice(context.text("d"));
    account.language = context.text("l").empty() ? account.language : context.text("l");
    if (auto name = context.text("o"); !name.empty()) {
        if (context.accounts.byLogin("login", name)) throw Refusal("2003", "[[popup_error]]");
        account.loginName = name;
        account.passwordHash = passwordHash(account, context.text("p"));
    }
    account.facebookId = context.text("f");
    context.reply["access_token"] = token;
    context.account = account;
}

void login(RequestContext& context) {
    std::string name = context.text("o"), facebook = context.text("f");
    auto account = context.accounts.byLogin(name.empty() ? "facebook" : "login", name.empty() ? facebook : name);
    if (!account ||
        (name.empty() ? facebook.empty() : account->passwordHash != passwordHash(*account, context.text("p"))))
        throw Refusal("2004", "[[popup_login_again]]");
    context.reply["access_token"] = context.accounts.newToken(*account);
    context.account = std::move(account);
}

void completeTutorial(RequestContext& context) {
    auto& account = *context.account;
    account.name = context.text("n").empty() ? "Player" : context.text("n");
    account.gender = context.number("g");
    account.zodiac = std::clamp(context.number("z"), 1, 12);
    context.rules.begin(account);
    account.tutor_complete = true;
    account.tutor_step |= 3;
    account.finishedMaps.insert(35);
    context.reply["reward"] = given(account, {}, {});
}

void updateTutorialStep(RequestContext& context) {
    context.account->tutor_step |= context.number("s");
}

void updateName(RequestContext& context) {
    if (auto name = context.text("n"); !name.empty()) context.account->name = name;
}
void switchLanguage(RequestContext& context) {
    context.account->language = context.text("l");
}

// --- Heroes

void manageTeam(RequestContext& context) {
    auto& account = *context.account;
    List ids;
    Value wanted = context.json("l");
    if (!wanted.is_object()) throw Refusal("100003", "[[popup_error]]");
    for (auto& [key, entry] : wanted.get_object()) {
        auto& source = entry.as_object();
        std::string id = textAt(source, "user_hero_team_id").value_or("");
        auto place = static_cast<std::size_t>(
            std::max(0, std::atoi(id.empty() ? std::string(key).c_str() : id.c_str()) - !id.empty()));
        if (place >= account.teams.size()) throw Refusal("2002", "[[popup_error]]");
        Account::Team team;
        Account::Team::fields([&](std::string_view role, auto member) {
            int hero = std::atoi(textAt(source, role).value_or("").c_str());
            team.*member = account.heroes.contains(hero) ? hero : 0;
        });
        account.teams[place] = team;
        if (textAt(source, "default")) account.defaultTeam = static_cast<int>(place) + 1;
        ids.push_back(place + 1);
    }
    context.reply["user_hero_team_id_list"] = std::move(ids);
}

void heroLock(RequestContext& context) {
    for (auto [field, locked] : {std::pair("l", true), {"u", false}})
        for (int id : idsIn(context.json(field))) heroOf(*context.account, id).locked = locked;
}

void heroSummon(RequestContext& context) {
    auto& account = *context.account;
    int row = context.number("s"), count = context.number("m") == 10 ? 11 : 1;
    std::vector<int> heroes;
    auto add = [&](const std::vector<int>& drawn) {
        for (int hero_id : drawn) heroes.push_back(Rules::addHero(account, hero_id));
    };
    if (account.heroes.size() + static_cast<std::size_t>(count) > static_cast<std::size_t>(account.hero_limit))
        throw Refusal("2005", "[[common_upper_limit]]");
    auto banner = Rules::tables().summonPromoDataList.find(row);
    if (!banner) {
        auto chips = DatabaseZManager::getDataFromDB<SummonChipData>(
            {"SELECT * FROM tbl_hero_summon WHERE type = 2 AND hero_summon_id = ?"}, {row});
        if (chips.empty()) throw Refusal("2002", "[[popup_error]]");
        if (!Rules::pay(account, chips[0]->requirementDict)) throw shortOfMoney();
        add({chips[0]->hero_id});
    } else {
        std::int64_t now = std::time(nullptr);
        bool free = context.number("f") == 1;
        if (free && now - account.hero_summon_free_ts < Rules::tables().heroSummonFreeInterval) throw shortOfMoney();
        Dict price = count > 1 ? Dict{{"credit", banner->comboCredit()}} : banner->requirementDict;
        if (int ticket = context.number("g")) price = {{"item", {{std::to_string(ticket), 1}}}};
        if (!free && !Rules::pay(account, price)) throw shortOfMoney();
        if (free) account.hero_summon_free_ts = now;
        add(context.rules.summon(banner->extraDict, count));
    }
    List bundle;
    for (int id : heroes) bundle.push_back({{"hero_id", account.heroes[id].hero_id}});
    context.reply["reward"] = given(account, {{"hero", std::move(bundle)}}, heroes);
}

void heroUpgrade(RequestContext& context) {
    auto& account = *context.account;
    int id = context.number("h"), units = std::max(0, context.number("m"));
    auto& hero = heroOf(account, id);
    auto& setting = Rules::tables().heroUpgradeRequirementDict;
    int coin = 1, exp = 1;
    readOptional(objectAt(setting, "requirement"), "coin", coin);
    readOptional(objectAt(setting, "reward"), "hero_exp", exp);
    units = std::min(units, account.coin / std::max(1, coin)); // what the coins allow
    account.coin -= units * coin;
    Rules::train(hero, units * coin * exp);
    context.reply["reward"] = given(account, {}, {id});
}

// --- Missions

void gameStart(RequestContext& context) {
    auto& account = *context.account;
    int map_id = context.number("m");
    auto map = Rules::tables().mapList.find(map_id);
    Dict stage = context.rules.missionData(map_id);
    if (!map || stage.empty()) throw Refusal("2002", "[[popup_error]]");
    for (auto& before : listAt(map->mapRequirement.requirementDict, "map"))
        if (!account.finishedMaps.contains(ObjectExtensions::ToInt(before)))
            throw Refusal("2006", "[[popup_feature_locked]]");
    Rules::refill(account, std::time(nullptr));
    if (!Rules::pay(account, map->mapRequirement.requirementDict)) throw shortOfMoney();

    auto team = static_cast<std::size_t>(context.number("h")) - 1;
    if (team >= account.teams.size()) throw Refusal("2002", "[[popup_error]]");
    Dict heroes;
    Account::Team::fields([&](std::string_view role, auto member) {
        Dict hero = Sections::hero(account, account.teams[team].*member);
        heroes[role] = hero.empty() ? Value() : Value(std::move(hero));
    });
    heroes["friend"] = nullptr;
    for (auto& helper : Sections::helpers(context.rules))
        if (ObjectExtensions::ToInt(helper.at("account_id")) == context.number("f"))
            heroes["friend"] = helper.at("leader");

    account.mission = {.id = account.newId(), .map_id = map_id, .friendId = context.number("f"), .running = true};
    account.last_map_id = map_id;
    context.reply["user_game_id"] = account.mission.id;
    context.reply["enemy_skill_list"] = Rules::enemySkills();
    context.reply["district_coin_pool"] = stage.at("district_coin_pool");
    context.reply["map_reward"] = stage.at("map_reward");
    context.reply["map_data"] = std::move(stage);
    context.reply["user_team"] = std::move(heroes);
    context.reply["friend_status"] = 0;
    context.reply["continue_requirement"] = {{"credit", std::max(0, map->continueReuireCredits)}};
}

void gameEnd(RequestContext& context) {
    auto& account = *context.account;
    int id = context.number("g"), map_id = context.number("m");
    context.reply["turn_limit_reward"] = 0;
    context.reply["completed_achievement_count"] = 0;
    context.reply["reward"] = nullptr;
    if (auto told = account.missionEnds.find(id); told != account.missionEnds.end()) { // reported again after a restart
        for (auto& [key, value] : told->second.as_object()) context.reply[key] = value;
        return;
    }
    if (!account.mission.running || account.mission.id != id || account.mission.map_id != map_id) return;
    account.mission.running = false;
    if (context.number("w") == 1) {
        Value gained = context.json("r");
        Dict bundle = gained.is_object() ? gained.get_object() : Dict();
        auto heroes = Rules::grant(account, bundle);
        bool first = account.finishedMaps.insert(map_id).second;
        auto map = Rules::tables().mapList.find(map_id);
        bool quick = map && map->turn_limit > 0 && context.number("l") <= map->turn_limit;
        context.reply["turn_limit_reward"] = quick ? 1 : 0;
        context.reply["completed_achievement_count"] = first ? 1 : 0;
        context.reply["reward"] = given(account, bundle, heroes);
    }
    constexpr std::size_t remembered = 5;
    account.missionEnds[id] = context.reply;
    while (account.missionEnds.size() > remembered) account.missionEnds.erase(account.missionEnds.begin());
}

void gameContinue(RequestContext& context) {
    auto& account = *context.account;
    auto map = Rules::tables().mapList.find(account.mission.map_id);
    if (!account.mission.running || account.mission.id != context.number("g") || !map)
        throw Refusal("2002", "[[popup_error]]");
    auto price = [&] { return std::max(0, map->continueReuireCredits) * (account.mission.continues + 1); };
    if (!Rules::pay(account, {{"credit", price()}})) throw shortOfMoney();
    ++account.mission.continues;
    context.reply["continue_requirement"] = {{"credit", price()}};
}

// --- Gifts and shop

void claimAchievements(RequestContext& context) {
    auto& account = *context.account;
    Dict results;
    for (int id : idsIn(context.json("l"))) {
        Dict bundle;
        if (account.finishedMaps.contains(id - 100) && account.claimedAchievements.insert(id).second) {
            bundle = {{"credit", 10}};
            Rules::grant(account, bundle);
        }
        results[std::to_string(id)] = {{"reward", given(account, bundle, {})}};
    }
    context.reply["claim_result_list"] = std::move(results);
}

void claimMails(RequestContext& context) {
    auto& account = *context.account;
    Dict results;
    for (int id : idsIn(context.json("u"))) {
        Dict bundle;
        auto mail = std::ranges::find(account.mails, id, &Account::Mail::id);
        std::vector<int> heroes;
        if (mail != account.mails.end() && !std::exchange(mail->claimed, true)) {
            bundle = mail->reward;
            heroes = Rules::grant(account, bundle);
            mail->read = true;
        }
        results[std::to_string(id)] = given(account, bundle, heroes);
    }
    context.reply["reward_list"] = std::move(results);
}

void deleteMails(RequestContext& context) {
    auto ids = idsIn(context.json("u"));
    std::erase_if(context.account->mails, [&](auto& mail) { return std::ranges::count(ids, mail.id) > 0; });
}

void buyProduct(RequestContext& context) {
    auto& account = *context.account;
    int id = context.number("p"), quantity = std::clamp(context.number("q"), 1, 99);
    for (auto& entry : context.rules.world().at("products").as_array()) {
        auto& product = entry.as_object();
        if (ObjectExtensions::ToInt(product.at("id")) != id) continue;
        int limit = 0;
        readOptional(product, "limit", limit);
        if (limit > 0 && account.purchases[id] + quantity > limit) throw Refusal("2007", "[[common_upper_limit]]");
        if (!Rules::pay(account, objectAt(product, "requirement"), quantity)) throw shortOfMoney();
        account.purchases[id] += quantity;
        auto heroes = Rules::grant(account, objectAt(product, "reward"), quantity);
        context.reply["reward"] = given(account, objectAt(product, "reward"), heroes);
        return;
    }
    throw Refusal("2002", "[[popup_error]]");
}

struct Entry {
    std::string_view controller, action;
    void (*answer)(RequestContext&);
    bool needsAccount = true;
};
constexpr Entry table[] = {{"u", "r", createUser, false},  {"u", "l", login, false},      {"u", "t", completeTutorial},
                           {"u", "c", updateTutorialStep}, {"u", "n", updateName},        {"u", "s", switchLanguage},
                           {"h", "t", manageTeam},         {"h", "l", heroLock},          {"h", "c", heroSummon},
                           {"h", "u", heroUpgrade},        {"g", "s", gameStart},         {"g", "e", gameEnd},
                           {"g", "r", gameContinue},       {"a", "g", claimAchievements}, {"m", "g", claimMails},
                           {"m", "r", deleteMails},        {"b", "b", buyProduct}};
} // namespace

void answerRequest(RequestContext& context) {
    std::string controller = context.text("c"), action = context.text("a");
    for (auto& entry : table) {
        if (entry.controller != controller || entry.action != action) continue;
        if (entry.needsAccount && !context.account) throw Refusal("100000", "[[popup_login_again]]");
        return entry.answer(context);
    }
}
