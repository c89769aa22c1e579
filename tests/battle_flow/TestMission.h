/*
 * Runs battles through the real GameController with nobody to wait for: one fake answers the
 * controller's requests at once and records them, another stands in for what is shown. A test lays
 * out a map with battle() and then end(), sets the fakes' switches and counters, and starts.
 * startBattle() and endMove() run the world until the test can take its next step. restart()
 * replaces the run by one read from the last snapshot, while the fakes keep their state.
 */
#pragma once
#include "engine/data/MessagePack.h"
#include "engine/input/TestWorld.h"
#include "game/battle/flow/GameStates.h"

#include <boost/json/serialize.hpp>
#include <fmt/format.h>

// A mission without server, files and pictures. Its battles run as they do in the game.
struct TestServices : BattleServices {
    std::map<int, std::shared_ptr<BattleField>> fields; // others are plain 7 × 7 boards
    BattleSettings battleSettings;
    int lostReplies = 0;  // requests that fail before one gets through
    bool refuses = false; // continues
    int credits = 0;
    std::vector<MissionReport> reports;
    std::vector<Event> events;
    std::string snapshot; // as it lies in the save file
    bool keepSnapshots = true;
    std::function<void()> saved;
    double playTime = 0;

    std::vector<std::int64_t> continuesAsked; // when: the server does two of one time once
    std::string unanswered;                   // what was saved when the server was asked

    std::shared_ptr<const BattleField> field(int zone_id) override {
        // An unknown zone gets an empty pointer here, which is then filled, so later calls for it
        // return the same board. As district() uses its id as zone id, a board stored under 2
        // serves the first battle.
        auto& field = fields[zone_id];
        if (!field) field = plainField();
        return field;
    }
    static std::shared_ptr<BattleField> plainField(int size = 7) {
        auto field = std::make_shared<BattleField>();
        field->layout.activeZone = {0, 0, size, size, {}};
        field->layout.activeZoneCount = size * size;
        for (int x = 0; x < size; ++x)
            for (int z = 0; z < size; ++z) field->layout.zoneData.push_back({.x = x, .z = z, .active = 1});
        return field;
    }
    BattleSettings settings() override { return battleSettings; }
    void saveSnapshot(const InGameData& run, bool) override {
        // With saving off the older snapshot stays and `saved` is not called, so restart() goes
        // back further.
        if (!keepSnapshots) return;
        snapshot = run.packed();
        if (saved) saved();
    }
    double savedPlayTime() override { return playTime; }
    void savePlayTime(double seconds) override { playTime = seconds; }
    RequestOutcome answer() {
        // With 2, two calls are lost and the third succeeds, whether they come from endMission()
        // or buyContinue(). The counter goes on falling below zero, so assign a new number instead
        // of adding to it.
        bool lost = lostReplies-- > 0;
        return {!lost, lost, {}};
    }
    Returning<RequestOutcome> endMission(MissionReport report, EndGameTempData&) override {
        // Taken before the outcome is known, so it is there for a lost request too, whose report
        // is not kept.
        unanswered = snapshot;
        auto outcome = answer();
        if (outcome.success) reports.push_back(std::move(report));
        co_return outcome;
    }
    Returning<ContinueOutcome> buyContinue(const InGameData& run, bool, std::function<void()> refused) override {
        continuesAsked.push_back(run.continueAskedAt);
        unanswered = snapshot;
        // A refusal returns before answer() and so uses up none of lostReplies, though
        // continuesAsked already holds the request.
        if (refuses) {
            refused();
            co_return {};
        }
        // The next price is one higher, 3 giving 4, and is filled in for a lost reply too; credits
        // change only on success.
        ContinueOutcome outcome{answer(), run.continueRequireCredits + 1};
        if (outcome.success) credits -= run.continueRequireCredits;
        co_return outcome;
    }
    int credit() override { return credits; }
    void track(Event event, const InGameData&) override { events.push_back(event); }
};

struct TestDisplay : BattleDisplay {
    std::optional<Next> left;
    int continues = 0; // that the player accepts
    int errors = 0;
    std::vector<int> stories; // told
    int changedDice = 0;      // how often skills have

    void leaveBattle(Next next) override { left = next; }
    // With 1 the first offer is accepted and later ones are declined.
    Returning<bool> offerContinue(int, Reward) override { co_return continues-- > 0; }
    Returning<bool> showDialog(std::vector<int> dialogIds) override {
        stories.insert(stories.end(), dialogIds.begin(), dialogIds.end());
        co_return false;
    }
    Routine showError(std::string, bool) override {
        ++errors;
        return {};
    }
    // Counts calls, not dice: three dice changed at once add one, as do three destroyed at once.
    Routine diceChange(std::vector<int>) override {
        ++changedDice;
        return {};
    }
    Routine diceDestroyed(std::vector<Dice>) override {
        ++changedDice;
        return {};
    }
};

// Where two runs differ first, empty if nowhere
inline std::string difference(const Value& a, const Value& b) {
    // Goes down only where both sides have the same kind and size, and otherwise prints both
    // values whole. {"a":[1,2]} against {"a":[1,3]} gives "/a/1: 2 != 3".
    if (a == b) return {};
    if (a.is_object() && b.is_object() && a.get_object().size() == b.get_object().size()) {
        // Looking through the keys of one side is enough: with equal sizes, a key that only b has
        // means that one of a is missing there.
        for (auto& [key, value] : a.get_object()) {
            auto* other = b.get_object().if_contains(key);
            auto below = other ? difference(value, *other) : " missing";
            if (!below.empty()) return "/" + std::string(key) + below;
        }
    }
    if (a.is_array() && b.is_array() && a.get_array().size() == b.get_array().size())
        for (std::size_t i = 0; i < a.get_array().size(); ++i)
            if (auto below = difference(a.get_array()[i], b.get_array()[i]); !below.empty())
                return "/" + std::to_string(i) + below;
    return fmt::format(": {} != {}", boost::json::serialize(a), boost::json::serialize(b));
}

// Five heroes against as many battles as asked for, each with some enemies.
struct TestMission {
    TestWorld world;
    std::shared_ptr<InGameData> run = std::make_shared<InGameData>();
    TestServices services;
    TestDisplay display;
    Ref<GameController> game;
    // settle() watches `left` of the silent display, so a display made here has to set that one
    // too if leaving the battle is to be noticed.
    std::function<BattleDisplay&(Object& battle)> shownBy; // made anew for each battle, in place of the silent one

    TestMission() {
        run->random = Random(1);
        run->userGameId = 77;
        run->continueRequireCredits = -1;
        run->map = std::make_shared<Map>();
        run->map->map_id = 5;
        run->map->turn_limit = 10;
        // Neighbour 2 is the id that the first battle() will get.
        district(1, District::DistrictType::start, {2});
        run->map->start_district_id = run->currentDistrictId = 1;
        for (int place = 1; place <= 5; ++place) {
            auto hero = std::make_shared<InGame_Hero>();
            hero->pos = static_cast<InGame_Hero::Hero_Pos>(place);
            hero->userHeroId = hero->heroId = 10 + place;
            hero->hp = 1000;
            hero->attack = 100;
            hero->isActiveSkillAvailible = true;
            hero->activeSkill_Max_CD = hero->activeSkill_Current_CD = 20;
            // Places 1 to 5 take entries 1, 2, 3, 0 and 1, so the first and the last hero share an
            // element. Enemies are dealt theirs by the same rule.
            hero->element = Element::getNormalElementTypeList()[place % 4];
            run->inGameHeroList.push_back(hero);
        }
        InGame_Team::setupInGameTeam(run->inGameHeroList);
    }

    District& district(int id, District::DistrictType type, std::vector<int> neighbours) {
        auto& district = run->map->districtDict[id];
        district.districtId = id;
        district.type = type;
        district.neighbourDistrictId = std::move(neighbours);
        district.zone_id = id;
        district.diceLimits = {0.7f, 4, 2};
        return district;
    }
    // The next battle on the way, with one enemy for each number of hit points
    District& battle(std::initializer_list<std::int64_t> enemies,
                     District::DistrictType type = District::DistrictType::battle_1) {
        // Ids run from 1 without gaps, so the size gives the next one: the first battle is 2 and
        // leads to 3. That neighbour exists only once another battle() or end() has followed.
        int id = static_cast<int>(run->map->districtDict.size()) + 1;
        auto& next = district(id, type, {id + 1});
        int place = 0;
        for (auto hp : enemies) {
            ++place;
            // The second enemy of district 2 becomes 22, clear of the heroes' 11 to 15.
            next.inGameEnemyList.push_back(enemy(id * 10 + place, place, hp));
        }
        return next;
    }
    static std::shared_ptr<InGame_Enemy> enemy(int enemy_id, int place, std::int64_t hp) {
        auto enemy = std::make_shared<InGame_Enemy>();
        enemy->enemy_id = enemy_id;
        enemy->hp = enemy->ownHitPoints.maxHp = enemy->ownHitPoints.currentHp = hp;
        enemy->attack = 50;
        enemy->max_CD = enemy->current_CD = 2;
        enemy->element = Element::getNormalElementTypeList()[place % 4];
        enemy->place(static_cast<InGame_Enemy::Enemy_Pos>(place));
        return enemy;
    }
    void end() {
        int id = static_cast<int>(run->map->districtDict.size()) + 1;
        district(id, District::DistrictType::end, {});
        run->map->end_district_id_List = {id};
    }

    void startBattle() {
        if (game) game->object().destroy();
        // Otherwise settle() would return at once on the result of the battle before.
        display.left.reset();
        Object& battle = world.root().addChild("Game");
        game = &battle.add<GameController>(*run, services, shownBy ? shownBy(battle) : display);
        game->startBattle();
        settle();
    }
    // What a restart of the app finds
    void restart() {
        if (game) game->object().destroy();
        // The old controller was built on *run, so it is destroyed and the world stepped before
        // that run is replaced. References from battle() belong to the old run and must not be
        // used afterwards.
        world.step();
        run = std::make_shared<InGameData>();
        run->fromValue(decodeMessagePack(services.snapshot));
        startBattle();
    }
    // Until the player may act or the battle has been left; false if neither comes
    bool settle() {
        // `left` is tested first, so the controller is not asked once the battle has been left.
        // startBattle() and endMove() drop the result; a test that depends on it has to check for
        // itself.
        return world.runUntil([this] { return display.left || game->canPause(); }, 600);
    }
    void endMove() {
        // Throws std::bad_cast if the current state takes no input, so call this only during the
        // player's turn.
        auto& turn = dynamic_cast<IGameStateInput&>(*game->gameState());
        if (!turn.inputStarted()) turn.inputStart();
        turn.inputEnd();
        // canPause() may still hold from the turn just ended, and settle() could then stop before
        // anything has happened.
        world.step();
        settle();
    }
};
