#include "server/Rules.h"

#include "game/core/DatabaseZManager.h"
#include "game/core/JsonText.h"
#include "game/model/Entries.h"

#include <boost/json/parse.hpp>

#include <ctime>
#include <fstream>
#include <sstream>

namespace {
// Enemies and their skills, as the missions need them
struct EnemyRow : DataModelBase {
    int enemy_id = 0, element = 0, hp = 0, attack = 0, critical = 0, passive_skill = 0, countdown = 0, level = 0,
        display_size = 0;
    float defense = 0, critical_chance = 0;
    FIELDS(EnemyRow, DataModelBase, enemy_id, element, hp, attack, critical, passive_skill, countdown, level,
           display_size, defense, critical_chance)
};
struct EnemySkillRow : DataModelBase {
    int enemy_skill_id = 0, type = 0;
    std::string name, description, weakness, extra;
    FIELDS(EnemySkillRow, DataModelBase, enemy_skill_id, type, name, description, weakness, extra)
};

std::string readText(const std::filesystem::path& file) {
    std::stringstream text;
    text << std::ifstream(file, std::ios::binary).rdbuf();
    return text.str();
}

int numberAt(const Dict& source, std::string_view key) {
    int number = 0;
    readOptional(source, key, number);
    return number;
}

// An enemy of a stage: its row of the enemy table, and what the stage says otherwise
void complete(Dict& enemy, const std::map<int, std::shared_ptr<const EnemyRow>>& rows) {
    auto row = rows.find(numberAt(enemy, "enemy_id"));
    if (row == rows.end()) return;
    Dict whole{{"swallow_count", 0},
               {"damage_rate", 1},
               {"defense_rate", 1},
               {"drop_reward", nullptr},
               {"skill_pool", nullptr}};
    EnemyRow::fields([&](std::string_view name, auto member) { whole[name] = toValue((*row->second).*member); });
    for (auto& [key, value] : enemy) whole[key] = value;
    enemy = std::move(whole);
}
} // namespace

Rules::Rules(const std::filesystem::path& content) : _content(content) {
    _world = boost::json::parse(readText(content / "server.json")).as_object();
}

void Rules::begin(Account& account) const {
    if (!account.heroes.empty()) return;
    for (auto& [key, hero] : tables().newbieHeroDict) addHero(account, ObjectExtensions::ToInt(hero));
    auto hero = account.heroes.begin();
    Account::Team team;
    for (int* place : {&team.leader, &team.member_1, &team.member_2, &team.member_3})
        if (hero != account.heroes.end()) *place = (hero++)->first;
    account.teams.assign(5, team);
    account.mails.push_back({account.newId(),
                             "Welcome!",
                             "A little something for the road.",
                             {{"credit", 100}, {"coin", 1000}},
                             std::time(nullptr),
                             false,
                             false});
}

int Rules::addHero(Account& account, int hero_id, int level) {
    int id = account.newId();
    account.heroes[id] = {.hero_id = hero_id, .level = level};
    account.collected.insert(hero_id);
    return id;
}

int Rules::maxEnergy(const Account& account) {
    return 50 + account.level;
}

void Rules::refill(Account& account, std::int64_t now) {
    int every = std::max(1, tables().autoRefillTime), most = maxEnergy(account);
    std::int64_t steps = (now - account.energy_refill_ts) / every;
    if (account.energy >= most)
        account.energy_refill_ts = now;
    else if (steps > 0) {
        account.energy =
            static_cast<int>(std::min<std::int64_t>(most, account.energy + steps * tables().autoRefillAmount));
        account.energy_refill_ts += steps * every;
    }
}

int Rules::levelUpExp(const Account& account) {
    int exp = 0;
    DatabaseZManager::query({"SELECT exp FROM tbl_level WHERE level = ?"}, {account.level},
                            [&](const DatabaseRow& row) { row.read("exp", exp); });
    return exp;
}

void Rules::gainExp(Account& account, int exp) {
    account.exp += exp;
    for (int needed = levelUpExp(account); needed > 0 && account.exp >= needed; needed = levelUpExp(account)) {
        account.exp -= needed;
        ++account.level;
        account.energy = std::max(account.energy, maxEnergy(account)); // a full meal for every level
    }
}

void Rules::train(Account::Hero& hero, int exp) {
    auto definition = tables().heroDataList.find(hero.hero_id);
    if (!definition) return;
    hero.exp += exp;
    while (hero.level < definition->max_level) {
        auto row = tables().heroLevelDataList.find(definition->exp_type, hero.level);
        if (!row || hero.exp < row->exp) return;
        hero.exp -= row->exp;
        ++hero.level;
    }
    hero.exp = 0;
}

bool Rules::pay(Account& account, const Dict& price, int times) {
    int credit = numberAt(price, "credit") * times, coin = numberAt(price, "coin") * times,
        energy = numberAt(price, "energy") * times, power = numberAt(price, "power") * times;
    auto& items = objectAt(price, "item");
    if (times < 1 || account.credit < credit || account.coin < coin || account.energy < energy || account.power < power)
        return false;
    for (auto& [id, quantity] : items)
        if (account.items[ObjectExtensions::ToInt(Value(id))] < ObjectExtensions::ToInt(quantity) * times) return false;
    account.credit -= credit;
    account.coin -= coin;
    account.energy -= energy;
    account.power -= power;
    for (auto& [id, quantity] : items)
        account.items[ObjectExtensions::ToInt(Value(id))] -= ObjectExtensions::ToInt(quantity) * times;
    return true;
}

std::vector<int> Rules::grant(Account& account, const Dict& reward, int times) {
    std::vector<int> heroes;
    for (auto [key, balance] : {std::pair("credit", &account.credit),
                                {"coin", &account.coin},
                                {"energy", &account.energy},
                                {"power", &account.power},
                                {"friend_limit", &account.friend_limit},
                                {"hero_limit", &account.hero_limit}})
        *balance += std::max(0, numberAt(reward, key)) * times;
    gainExp(account, std::max(0, numberAt(reward, "exp")) * times);
    for (auto& [id, quantity] : objectAt(reward, "item"))
        account.items[ObjectExtensions::ToInt(Value(id))] += std::max(0, ObjectExtensions::ToInt(quantity)) * times;
    for (auto& hero : listAt(reward, "hero"))
        if (int hero_id = numberAt(hero.as_object(), "hero_id"); tables().heroDataList.find(hero_id))
            heroes.push_back(addHero(account, hero_id));
    return heroes;
}

std::vector<int> Rules::summon(const Dict& extra, int count) {
    std::vector<int> pool, drawn;
    std::vector<double> weights;
    for (auto& entry : listAt(extra, "display_hero")) {
        int hero_id = numberAt(entry.as_object(), "hero_id");
        auto hero = tables().heroDataList.find(hero_id);
        if (!hero) continue;
        pool.push_back(hero_id);
        weights.push_back(hero->rarity >= 5 ? 3 : hero->rarity == 4 ? 10 : 22);
    }
    std::discrete_distribution<std::size_t> pick(weights.begin(), weights.end());
    while (!pool.empty() && count-- > 0) drawn.push_back(pool[pick(_chance)]);
    return drawn;
}

Dict Rules::missionData(int map_id) const {
    std::string text = readText(_content / "stages" / (std::to_string(map_id) + ".json"));
    if (text.empty()) return {};
    Value parsed = boost::json::parse(text);
    Dict& stage = parsed.as_object();

    std::map<int, std::shared_ptr<const EnemyRow>> rows;
    for (auto& row : DatabaseZManager::getDataFromDB<EnemyRow>(QueryEnum::GetEnemyList)) rows[row->enemy_id] = row;
    Dict link;
    int place = 0;
    auto ground = [&](const char* kind) { return Dict{{"asset_key", kind}, {"centerX", place * 200}, {"centerY", 0}}; };
    for (auto& [id, entry] : stage.at("district").as_object()) {
        auto& district = entry.as_object();
        district["ground"] = ground("district");
        for (auto& neighbour : district.at("neighbour").as_array())
            if (std::string other = ObjectExtensions::ToText(neighbour); std::string(id) < other)
                link[std::string(id) + "|" + other] = {{"ground", ground("path")}};
        if (auto* enemies = district.if_contains("enemy"))
            for (auto& [position, enemy] : enemies->as_object()) complete(enemy.as_object(), rows);
        if (auto* minions = district.if_contains("boss_minion_pool"))
            for (auto& minion : minions->at("pool").as_array()) complete(minion.at("_v").as_object(), rows);
        ++place;
    }
    stage["link"] = std::move(link);
    return std::move(stage);
}

Dict Rules::enemySkills() {
    Dict all;
    for (auto& row : DatabaseZManager::getDataFromDB<EnemySkillRow>({"SELECT * FROM tbl_enemy_skill"}))
        all[std::to_string(row->enemy_skill_id)] = {{"name", row->name},
                                                    {"type", row->type},
                                                    {"extra", row->extra},
                                                    {"description", row->description},
                                                    {"weakness", row->weakness}};
    return all;
}

int Rules::goddessMission(const Account& account) const {
    int current = 1; // each asks for a stage, in turn
    for (auto& map : _world.at("goddess_missions").as_array()) {
        if (!account.finishedMaps.contains(ObjectExtensions::ToInt(map))) return current;
        ++current;
    }
    return 0;
}
