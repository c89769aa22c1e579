/*
 * Gives each test a world of its own with a fixed clock, a temporary folder of small SQLite tables
 * and the settings read from them. The constructor writes the tables, registers their files and
 * builds the settings, in that order. Tests may replace a table with table, after which
 * buildSettings has to run again. Warnings and errors are collected in log, and json and row turn
 * literal texts into the values and records that the tests need.
 */
#pragma once
#include "engine/base/Log.h"
#include "engine/data/Records.h"
#include "game/core/DatabaseZManager.h"
#include "game/core/InfoController.h"
#include "game/core/JsonText.h"
#include "game/model/LocalSettingData.h"
#include "tests/TestFolder.h"

#include <gtest/gtest.h>
#include <sqlite3.h>

#include <chrono>

// A world at a fixed time with small static tables
struct ModelTest : testing::Test {
    // Comes first because members are destroyed in reverse order, so the world outlasts all the
    // others.
    World world;
    TestFolder folder;
    DBFileNames tables{folder, {}};
    // Has to be declared before sinkBefore, whose initialiser installs a sink that writes here.
    std::vector<std::string> log; // warnings and errors
    LogSink sinkBefore = setLogSink([this](LogLevel level, std::string_view text) {
        if (level != LogLevel::Info) log.emplace_back(text);
    });

    ModelTest() {
        setTime("2021-06-15 12:00:00"); // a Tuesday
        table("tbl_game_setting", "(key, value, category, valid_from, valid_to)",
              R"(('user_default_timezone', '28800', '', NULL, NULL), ('hero_swallow_count_max', '10', '', NULL, NULL),
                 ('energy_auto_refill', '{"refill_amount": 2, "refill_interval": 300}', '', NULL, NULL))");
        table("tbl_hero",
              "(hero_id, display_id, name, element, max_level, exp_type, base_attack, base_hp, active_skill_id,"
              " attribute_curve_type)",
              "(1, 10, 'Ember', 1, 3, 1, 100, 1000, 7, 2), (2, 10, 'Blaze', 1, 5, 1, 200, 2000, 8, 3),"
              " (3, 11, 'Ripple', 2, 3, 1, 90, 900, 0, 1)");
        // A row holds the experience its level asks for and what passing it adds. A hero of level
        // 3 has passed levels 1 and 2 and so gains 30 hp and 3 attack.
        table("tbl_hero_level", "(exp_type, level, exp, extra)",
              R"((1, 1, 50, '{"hp": 10, "attack": 1}'), (1, 2, 80, '{"hp": 20, "attack": 2}'), (1, 3, 90, ''))");
        table("tbl_hero_swallow", "(element, swallow_count, ex_hp, ex_attack, ex_critical_rate)",
              "(1, 1, 5, 1, 0.5), (1, 2, 7, 2, 0.5), (2, 1, 100, 100, 0)");
        table("tbl_hero_skill", "(hero_skill_id, max_level, max_level_exp, min_countdown, max_countdown)",
              "(7, 3, 100, 4, 6), (8, 3, 200, 4, 9)");
        // Skill 7 finds the rows with max_level_exp 100 and skill 8 the one with 200. There is no
        // row for level 3, the highest.
        table("tbl_hero_skill_level", "(max_level, max_level_exp, level, exp, extra)",
              R"((3, 100, 1, 30, '{"skill_countdown": -1}'), (3, 100, 2, 40, '{"skill_countdown": -3}'),
                 (3, 200, 1, 60, NULL))");
        table("tbl_item", "(item_id, type, subtype, name, display_priority)",
              "(1001, 2, 0, 'Stone', 4), (1002, 1, 3, 'Chip', 1)");
        // Has to come after the last table, as the rows are read here.
        buildSettings();
        log.clear(); // the other tables are missing
    }
    // The sink refers to this object, so the earlier one is put back before log is destroyed.
    ~ModelTest() override { setLogSink(sinkBefore); }

    // The text is taken as UTC.
    void setTime(const char* utc) {
        auto seconds = std::chrono::seconds(DateTimeHelper::timeStampFromText(utc));
        world.clock.setDate(std::chrono::system_clock::time_point(seconds));
    }
    // Each table is a database file of its own, named like the table. An older file is removed
    // first, since CREATE TABLE would fail on it. Columns and rows go into the SQL as they are, so
    // text in them needs SQL quotes.
    void table(const std::string& name, const std::string& columns, const std::string& rows) {
        std::filesystem::remove(folder / name);
        sqlite3* database = nullptr;
        sqlite3_open((folder / name).c_str(), &database);
        std::string sql =
            "PRAGMA synchronous = OFF; CREATE TABLE " + name + columns + "; INSERT INTO " + name + " VALUES " + rows;
        // The message belongs to the open connection, so it has to be read before closing.
        EXPECT_EQ(sqlite3_exec(database, sql.c_str(), nullptr, nullptr, nullptr), SQLITE_OK)
            << sqlite3_errmsg(database);
        sqlite3_close(database);
        tables.tableNameToHash[name] = name;
        // Handed over once the new name is entered, so that the next buildSettings can find the
        // file.
        InfoController::GetInstance().setInstanceInfo(tables);
    }
    std::shared_ptr<const LocalSettingData> buildSettings() {
        LocalSettingData settings;
        settings.setupLocalSettingData();
        InfoController::GetInstance().setInstanceInfo(std::move(settings));
        return LocalSettingData::current();
    }
    static Dict json(std::string text) { // may break its lines anywhere
        // A raw line break inside a JSON string is invalid, and the long literals of the tests
        // have them there.
        std::ranges::replace(text, '\n', ' ');
        Dict parsed = parseJsonObject(text);
        // An empty result counts as a failed parse, unless the text is exactly {}.
        EXPECT_TRUE(!parsed.empty() || text == "{}") << text;
        return parsed;
    }
    template <class Record> Record row(const char* columns) { // a row of a static table
        Record record;
        fromValue(json(columns), record);
        // Works out the derived fields from the columns, so it has to follow fromValue.
        record.init();
        return record;
    }
};
