#pragma once
#include "engine/data/Records.h"

#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

// All that the server knows of a player. Its field list is what the database keeps.
struct Account {
    struct Hero {
        int hero_id = 0, level = 1, exp = 0;
        int active_skill_level = 1, active_skill_exp = 0;
        int swallow_count = 0;
        bool locked = false;
        FIELDS(Hero, NoFields, hero_id, level, exp, active_skill_level, active_skill_exp, swallow_count, locked)
    };
    struct Team {
        int leader = 0, member_1 = 0, member_2 = 0, member_3 = 0; // owned heroes, 0 for an empty place
        FIELDS(Team, NoFields, leader, member_1, member_2, member_3)
    };
    struct Mission { // the one that runs, or the last
        int id = 0, map_id = 0, friendId = 0, friendHero = 0, continues = 0;
        bool running = false;
        FIELDS(Mission, NoFields, id, map_id, friendId, friendHero, continues, running)
    };
    struct Mail {
        int id = 0;
        std::string title, content;
        Dict reward;
        std::int64_t sent = 0;
        bool read = false, claimed = false;
        FIELDS(Mail, NoFields, id, title, content, reward, sent, read, claimed)
    };

    int id = 0;
    std::string name, language = "en", loginName, passwordHash, facebookId;
    int gender = 0, zodiac = 1;
    int credit = 3000, coin = 10000, level = 1, exp = 0, energy = 50, power = 10;
    int hero_limit = 50, friend_limit = 20;
    std::int64_t energy_refill_ts = 0, create_ts = 0, hero_summon_free_ts = 0;
    int tutor_step = 0;
    bool tutor_complete = false;
    int last_map_id = 0;

    std::map<int, int> items;
    std::map<int, Hero> heroes; // by their owned id
    std::vector<Team> teams;    // five, with the ids 1 to 5
    int defaultTeam = 1;
    std::set<int> collected, finishedMaps;
    Mission mission;
    std::map<int, Value> missionEnds; // by mission: what the client was told, should it report again
    std::set<int> claimedAchievements;
    std::vector<Mail> mails;
    std::map<int, int> purchases; // by product
    int goddessClaimed = 0;
    int lastId = 0; // of heroes, missions and mails
    FIELDS(Account, NoFields, id, name, language, loginName, passwordHash, facebookId, gender, zodiac, credit, coin,
           level, exp, energy, power, hero_limit, friend_limit, energy_refill_ts, create_ts, hero_summon_free_ts,
           tutor_step, tutor_complete, last_map_id, items, heroes, teams, defaultTeam, collected, finishedMaps, mission,
           missionEnds, claimedAchievements, mails, purchases, goddessClaimed, lastId)

    int newId() { return ++lastId; }
};
