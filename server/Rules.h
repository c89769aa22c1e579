#pragma once
#include "game/model/LocalSettingData.h"
#include "server/Account.h"

#include <filesystem>
#include <random>

// What the game's rules make of an account. Levels, prices and strengths come from the same static tables as the
// client's; a World with those tables must be current.
class Rules {
public:
    explicit Rules(const std::filesystem::path& content); // stages/ and server.json
    static const LocalSettingData& tables() { return *LocalSettingData::current(); }

    const Dict& world() const { return _world; } // helpers, products and what else only the server knows

    void begin(Account& account) const; // a new player's heroes, teams and first mail
    static int addHero(Account& account, int hero_id, int level = 1);
    static void refill(Account& account, std::int64_t now); // energy, as the client counts it
    static int maxEnergy(const Account& account);
    static int levelUpExp(const Account& account);
    static void gainExp(Account& account, int exp);
    static void train(Account::Hero& hero, int exp); // up to its last level

    // Takes a price like {"credit": 5, "coin": 100, "item": {"1001": 2}}; nothing, and false, if the player is short.
    static bool pay(Account& account, const Dict& price, int times = 1);
    // Gives a bundle. The heroes that came with it are noted.
    static std::vector<int> grant(Account& account, const Dict& reward, int times = 1);
    std::vector<int> summon(const Dict& extra, int count);

    Dict missionData(int map_id) const; // the districts with their enemies, empty for an unknown stage
    static Dict enemySkills();
    int goddessMission(const Account& account) const; // the current one; 0 when all are done

private:
    std::filesystem::path _content;
    Dict _world;
    std::mt19937 _chance{std::random_device()()};
};
