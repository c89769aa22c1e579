#pragma once
#include "game/core/DateTimeHelper.h"
#include "game/model/Entries.h"
#include "game/model/LocalSettingData.h"
#include "server/Account.h"

#include <filesystem>
#include <random>

inline int numberAt(const Dict& source, std::string_view key) { // 0 if there is none
    int number = 0;
    readOptional(source, key, number);
    return number;
}

// What the game's rules make of an account. Levels, prices and strengths come from the same static tables as the
// client's; a World with those tables must be current.
class Rules {
public:
    explicit Rules(const std::filesystem::path& content); // stages/ and server.json
    static const LocalSettingData& tables() { return *LocalSettingData::current(); }

    // What only the server knows: helpers, products, tasks, events, stars … by name
    const Dict& world() const { return _world; }
    const List& list(std::string_view name) const { return listAt(_world, name); }
    const Dict* entry(std::string_view list, int id) const; // by its "id"; null if there is none
    std::string addressOf(std::string_view page) const;     // a file of content/pages

    // Of lands, with the dates of now
    const List& themeBonuses() const { return _themeBonuses; }
    void turnBonuses(std::int64_t now);

    void begin(Account& account) const;                  // a new player's purse, heroes, teams and mail
    void pass(Account& account, std::int64_t now) const; // what time alone changes
    static std::int64_t dayOf(std::int64_t now);         // its number
    static std::int64_t nextDay(std::int64_t now);       // when it begins
    static std::int64_t nextWeek(std::int64_t now);
    static int addMail(Account& account, const Dict& mail); // "title", "content", "reward"

    bool richPlayers = false; // new ones own everything
    void setLuck(unsigned seed) { _chance.seed(seed); }

    static constexpr int maxPower = 10, firstReferralCode = 100000, sideMissionPause = 60 * 60;
    static constexpr std::int64_t firstDate = 1'767'225'600; // 2026 begins: a device that is behind has lost the date
    static Level levelOf(const Account& account);
    static void gainExp(Account& account, int exp);

    int heroOf(int rarity);
    int addHero(Account& account, int hero_id);
    static void train(Account::Hero& hero, int exp); // up to its last level
    static void teach(Account::Hero& hero, int exp); // its skill

    // Takes a price like {"credit": 5, "coin": 100, "item": {"1001": 2}}; nothing, and false, if the player is short.
    static bool pay(Account& account, const Dict& price, int times = 1);
    // Gives a bundle. The heroes that came with it are noted.
    std::vector<int> grant(Account& account, const Dict& reward, int times = 1);
    std::vector<int> summon(const Dict& extra, int count);
    std::size_t pick(std::size_t count) { return std::uniform_int_distribution<std::size_t>(0, count - 1)(_chance); }
    bool chance(double probability) { return std::bernoulli_distribution(std::clamp(probability, 0., 1.))(_chance); }

    Dict missionData(int map_id) const; // the districts with their enemies, empty for an unknown stage
    static Dict enemySkills();

    // Goddess missions ask for stages, in turn.
    std::vector<int> finishedGoddessMissions(const Account& account) const;
    int currentGoddessMission(const Account& account) const; // 0 when all are done

private:
    static void deliver(Account& account, const Dict& product, Account::Subscription& subscription, std::int64_t now);
    std::filesystem::path _content;
    Dict _world;
    List _themeBonuses;
    std::mt19937 _chance{std::random_device()()};
};
