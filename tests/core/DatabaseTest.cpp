/*
 * Checks how rows of SQLite files become records and when a setting is valid. The fixture's fill()
 * writes a table into a file of its own and registers it with InfoController, where
 * DatabaseZManager finds it, so it must run before a query. The settings need no table, only a
 * fixed server time.
 */
#include "game/core/DatabaseZManager.h"
#include "game/core/GameSetting.h"
#include "game/core/InfoController.h"
#include "tests/TestFolder.h"

#include <gtest/gtest.h>
#include <sqlite3.h>

#include <cstdio>

namespace {
struct Database : testing::Test {
    World world;
    TestFolder folder;

    // The old file is removed first, as CREATE TABLE would fail on a table that exists. File and
    // table share one name, and each call replaces the record of known files, so only the latest
    // table can be found.
    void fill(const std::string& table, const char* sql) {
        std::filesystem::remove(folder / table);
        sqlite3* database = nullptr;
        sqlite3_open((folder / table).c_str(), &database);
        ASSERT_EQ(sqlite3_exec(database, sql, nullptr, nullptr, nullptr), SQLITE_OK) << sqlite3_errmsg(database);
        sqlite3_close(database);
        InfoController::GetInstance().setInstanceInfo(DBFileNames{folder, {{table, table}}});
    }
};

// The defaults differ from the values in the test's table, so a member that was skipped shows.
struct Row : DataModelBase {
    int hero_skill_id = 7;
    float chance = 0.5f;
    std::string name = "none";
    std::optional<std::string> note;
    std::int64_t wide = 3;
    FIELDS(Row, DataModelBase, hero_skill_id, chance, name, note, wide)

protected:
    // Throwing here drops this one row: of the three inserted, two come back.
    void parse() override {
        if (name == "bad") throw std::invalid_argument("a bad name");
    }
};
} // namespace

TEST_F(Database, FillsMembersByTheirColumns) {
    // The columns stand in another order than the members and "other" has no member, so only
    // matching by name gives the right result.
    fill("tbl_hero_skill", "CREATE TABLE tbl_hero_skill (name, hero_skill_id, chance, note, wide, other);"
                           "INSERT INTO tbl_hero_skill VALUES ('fire', 1, 0.25, '', 9, 9), (NULL, 2, NULL, NULL, 9, 9),"
                           " ('bad', 3, 0, '', 0, 0)");
    auto rows = DatabaseZManager::getDataFromDB<Row>(QueryEnum::GetSkillList);
    ASSERT_EQ(rows.size(), 2u); // a malformed one doesn't take the others along
    EXPECT_EQ(rows[0]->name, "fire");
    EXPECT_EQ(rows[0]->chance, 0.25f);
    // An empty text is a value, while NULL in the next row leaves the optional empty.
    EXPECT_EQ(rows[0]->note, "");
    EXPECT_EQ(rows[0]->wide, 3); // tables have no such type
    EXPECT_EQ(rows[1]->name, "none");
    EXPECT_EQ(rows[1]->note, std::nullopt);

    using DatabaseZManager::getDataFromDB;
    EXPECT_EQ(getDataFromDB<Row>(QueryEnum::GetSkillBySkillId, {2}).size(), 1u);
    // No row has the id 8, so three ids give two records; an empty list of ids gives none.
    EXPECT_EQ(getDataFromDB<Row>(QueryEnum::GetSkillBySkillId_Batch, {1, 2, 8}).size(), 2u);
    EXPECT_TRUE(getDataFromDB<Row>(QueryEnum::GetSkillBySkillId_Batch).empty());
    EXPECT_TRUE(getDataFromDB<Row>(QueryEnum::GetHeroList).empty()); // no such file
}

TEST_F(Database, SettingsHaveTheirTime) {
    auto setting = [](std::optional<std::string> from, std::optional<std::string> to) {
        GameSetting row;
        row.valid_from = from;
        row.valid_to = to;
        return row.valid();
    };
    DateTimeHelper::setLocalServerTime(DateTimeHelper::timeStampFromText("2021-05-05 12:00:00"));
    EXPECT_TRUE(setting({}, {}));
    // Both ends belong to the span: a setting that starts and ends at this very second is valid,
    // one second off either way is not.
    EXPECT_TRUE(setting("2021-05-05 12:00:00", "2021-05-05 12:00:00"));
    EXPECT_FALSE(setting("2021-05-05 12:00:01", {}));
    EXPECT_FALSE(setting({}, "2021-05-05 11:59:59"));
    EXPECT_FALSE(setting({}, "")); // no date at all is one long past
}
