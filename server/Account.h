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
    struct Talent {
        int id = 0, level = 1;
        FIELDS(Talent, NoFields, id, level)
    };
    struct Hero {
        int hero_id = 0, level = 1, exp = 0;
        int active_skill_level = 1, active_skill_exp = 0;
        int swallow_count = 0;
        bool locked = false;
        int slots = 0;                 // opened for talents
        std::map<int, Talent> talents; // by slot, from 1
        FIELDS(Hero, NoFields, hero_id, level, exp, active_skill_level, active_skill_exp, swallow_count, locked, slots,
               talents)
    };
    struct Team {
        int leader = 0, member_1 = 0, member_2 = 0, member_3 = 0; // owned heroes, 0 for an empty place
        FIELDS(Team, NoFields, leader, member_1, member_2, member_3)
    };
    struct Mission { // the one that runs, or the last
        int id = 0, map_id = 0, continues = 0;
        std::int64_t asked_ts = 0; // when the client wanted to set out
        bool running = false;
        std::vector<int> heroes; // of the account, in the team
        FIELDS(Mission, NoFields, id, map_id, continues, asked_ts, running, heroes)
    };
    struct MissionEnd { // what the client was told, should it report again
        Dict told, bundle;
        std::vector<int> heroes;
        int map_id = 0;
        bool won = false;
        FIELDS(MissionEnd, NoFields, told, bundle, heroes, map_id, won)
    };
    struct Mail {
        int id = 0, type = 1;
        std::string title, content;
        Dict reward;
        std::int64_t sent = 0;
        bool read = false, claimed = false;
        FIELDS(Mail, NoFields, id, type, title, content, reward, sent, read, claimed)
    };
    // What has happened how often stands in `done`, by kind ("win", "summon", "product_5" …). A period remembers what
    // stood there when it began, and which of its tasks were claimed; the last few also what was done in them.
    struct Period {
        std::int64_t number = 0;
        std::map<std::string, int> before;
        std::set<int> claimed;
        std::map<std::string, int> done;
        std::vector<Period> last; // before this one
        FIELDS(Period, NoFields, number, before, claimed, done, last)
    };
    struct Friendship {
        int status = 0; // 1 friends, 2 invited by the player, 3 has invited the player
        std::int64_t since = 0;
        int helped = 0; // his extraction that the player joined last
        FIELDS(Friendship, NoFields, status, since, helped)
    };
    struct SideMission { // the card, from when on it is there, and what had been done by then
        int count = 0;
        std::int64_t assign_ts = 0;
        std::map<std::string, int> before;
        FIELDS(SideMission, NoFields, count, assign_ts, before)
    };
    struct Extraction {
        int id = 0, constellation = 0, star = 0;
        std::int64_t start = 0, end = 0;
        std::vector<int> partners; // other players
        int before = 0;            // so many of them came before the player
        struct Arrival {
            int friendId = 0;
            std::int64_t at = 0;
            FIELDS(Arrival, NoFields, friendId, at)
        };
        std::vector<Arrival> coming;
        FIELDS(Extraction, NoFields, id, constellation, star, start, end, partners, before, coming)
    };
    struct KnownStar { // while it shines
        bool determined = false;
        int gathered = 0; // how often
        FIELDS(KnownStar, NoFields, determined, gathered)
    };

    struct Receipt { // of money that was paid, and what it brought
        int product = 0;
        std::vector<int> heroes;
        FIELDS(Receipt, NoFields, product, heroes)
    };
    struct Subscription {
        std::int64_t end = 0, day = 0; // the day whose gift was sent last
        FIELDS(Subscription, NoFields, end, day)
    };

    int id = 0;
    std::string name, language = "en", loginName, passwordHash, facebookId;
    std::string playsWith; // the token of the device that logged in or started last
    int gender = 0, zodiac = 1;
    int credit = 0, coin = 0, level = 1, exp = 0, energy = 50, power = 10;
    int hero_limit = 50, friend_limit = 20;
    std::int64_t energy_refill_ts = 0, power_refill_ts = 0, create_ts = 0, hero_summon_free_ts = 0;
    std::int64_t visit_ts = 0; // his latest request
    int tutor_step = 0;
    bool tutor_complete = false, referred = false;
    int referral_count = 0, last_map_id = 0;
    std::vector<int> notificationTypes{1, 2, 3, 4, 5, 6, 7};
    int notificationTime = 0;

    std::map<int, int> items;
    std::map<int, Hero> heroes; // by their owned id
    std::vector<Team> teams;    // five, with the ids 1 to 5
    int defaultTeam = 1;
    std::set<int> collected;
    double awakeFailBonus = 0, awakeBoughtBonus = 0;

    Mission mission;
    std::map<int, MissionEnd> missionEnds; // the last few, by mission
    std::map<int, int> wins;               // by stage
    std::map<int, std::int64_t> unlockedThemes;
    std::int64_t bossDamage = 0, bossRoundEnd = 0; // what the giant has taken, and until when that counts

    std::map<std::string, int> done;
    Period day, week;
    SideMission sideMission;
    std::map<int, Period> events;
    std::set<int> stageBonuses;        // goals of stages that were reached
    std::set<int> claimedAchievements; // of stages and of the account
    std::set<int> claimedGoddessMissions;
    int last_bonus_id = 0;
    std::int64_t last_bonus_ts = 0;
    std::int64_t luckyDay = 0; // the last one with a lucky draw
    int luckyStreak = 0;       // of days with one, up to then
    std::vector<Mail> mails;
    std::set<std::string> redeemed;

    std::map<int, Friendship> friends;
    std::map<std::string, std::int64_t> buffs;            // and until when they last
    std::map<std::string, int> orders;                    // by payload: the payment product asked for
    std::map<std::string, Receipt> receipts;              // by payload: an order that was paid
    std::map<int, Subscription> subscriptions;            // by payment product
    std::map<std::string, std::int64_t> levelPackageEnds; // of those that were offered
    std::string video;                                    // that was offered
    std::optional<Extraction> extraction;
    std::map<int, KnownStar> stars;
    std::map<std::string, std::map<int, std::int64_t>> newbieSteps; // when he got how far, as device and as player
    std::map<std::string, int> clicks;                              // on what the game counts
    int extractionMail = 0; // brings the reward of the last extraction that came to its end
    int lastId = 0;         // of heroes, missions, mails and whatever else needs one
    int zone = 8 * 60 * 60; // where he began: seconds that it adds to UTC; older accounts have these
    FIELDS(Account, NoFields, id, name, language, loginName, passwordHash, facebookId, playsWith, gender, zodiac,
           credit, coin, level, exp, energy, power, hero_limit, friend_limit, energy_refill_ts, power_refill_ts,
           create_ts, hero_summon_free_ts, visit_ts, tutor_step, tutor_complete, referred, referral_count, last_map_id,
           notificationTypes, notificationTime, items, heroes, teams, defaultTeam, collected, awakeFailBonus,
           awakeBoughtBonus, mission, missionEnds, wins, unlockedThemes, bossDamage, bossRoundEnd, done, day, week,
           sideMission, events, stageBonuses, claimedAchievements, claimedGoddessMissions, last_bonus_id, last_bonus_ts,
           luckyDay, luckyStreak, mails, redeemed, friends, buffs, orders, receipts, subscriptions, levelPackageEnds,
           video, extraction, stars, newbieSteps, clicks, extractionMail, lastId, zone)

    int newId() { return ++lastId; }
    bool isFriend(int other) const { // not only invited
        auto friendship = friends.find(other);
        return friendship != friends.end() && friendship->second.status == 1;
    }
    int total(const std::string& kind) const { return count(done, kind); }
    int since(const Period& period, const std::string& kind) const { return total(kind) - count(period.before, kind); }

private:
    static int count(const std::map<std::string, int>& counts, const std::string& kind) {
        auto found = counts.find(kind);
        return found == counts.end() ? 0 : found->second;
    }
};
