/*
 * Offers the static tables as typed records. A caller picks a query from the fixed list and gives
 * its parameters in the order of the question marks. For each row a fresh record gets its members
 * by column name, completes itself in `init` and joins the result as a shared constant. The fixed
 * queries and the reading of rows rely on each other: the table's name is taken from the query's
 * text, and the record's field names must be those of the columns.
 */
#pragma once
#include "engine/base/Log.h"
#include "game/core/DataModelBase.h"

#include <cstddef>
#include <exception>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

// Declared here only, so that users of this header don't need SQLite's own.
struct sqlite3_stmt;

// Holds a view, not a copy, so the text must outlive the query. The literals below last as long as
// the program.
struct Query {
    std::string_view text; // one that ends in a bracket takes any number of ids
};
namespace QueryEnum {
// The table's name must follow "FROM " and end at a space or at the end of the text, because the
// file to open is found by it.
constexpr Query GetThemeList{"SELECT * FROM tbl_theme"};
constexpr Query GetThemeListByType{"SELECT * FROM tbl_theme WHERE type = ?"};
// A row whose type is NULL comes up neither here nor in GetThemeListByType, as SQL takes no
// comparison with NULL for true.
constexpr Query GetThemeListByTypeExcept{"SELECT * FROM tbl_theme WHERE type != ?"};
constexpr Query GetThemeByThemeId{"SELECT * FROM tbl_theme WHERE theme_id = ?"};
constexpr Query GetMapList{"SELECT * FROM tbl_map"};
constexpr Query GetMapListByMapId{"SELECT * FROM tbl_map WHERE map_id = ?"};
constexpr Query GetMapListByThemeId{"SELECT * FROM tbl_map WHERE theme_id = ?"};
// Takes the theme first and the difficulty second.
constexpr Query GetMapListByThemeIdAndDiff{"SELECT * FROM tbl_map WHERE theme_id = ? AND difficulty = ?"};
constexpr Query GetZoneByZoneId{"SELECT * FROM tbl_zone WHERE zone_id = ?"};
constexpr Query GetZoneTrapList{"SELECT * FROM tbl_zone_trap"};
constexpr Query GetHeroList{"SELECT * FROM tbl_hero"};
constexpr Query GetHeroByHeroId{"SELECT * FROM tbl_hero WHERE hero_id = ?"};
constexpr Query GetEnemyList{"SELECT * FROM tbl_enemy"};
constexpr Query GetEnemyByEnemyId{"SELECT * FROM tbl_enemy WHERE enemy_id = ?"};
constexpr Query GetGameSettingList{"SELECT * FROM tbl_game_setting"};
constexpr Query GetGameSettingByKey{"SELECT * FROM tbl_game_setting WHERE key = ?"};
constexpr Query GetGameSettingByCat{"SELECT * FROM tbl_game_setting WHERE category = ?"};
constexpr Query GetAssetList{"SELECT * FROM tbl_asset_mapping"};
constexpr Query GetAssetByAssetKey{"SELECT * FROM tbl_asset_mapping WHERE key = ?"};
constexpr Query GetHeroLevelList{"SELECT * FROM tbl_hero_level"};
constexpr Query GetHeroTalentList{"SELECT * FROM tbl_hero_talent"};
constexpr Query GetHeroTalentLevelList{"SELECT * FROM tbl_hero_talent_level"};
constexpr Query GetSkillList{"SELECT * FROM tbl_hero_skill"};
constexpr Query GetSkillBySkillId{"SELECT * FROM tbl_hero_skill WHERE hero_skill_id = ?"};
constexpr Query GetEnemySkillList{"SELECT * FROM tbl_enemy_skill"};
constexpr Query GetEnemySkillBySkillId{"SELECT * FROM tbl_enemy_skill WHERE enemy_skill_id = ?"};
constexpr Query GetEvolveList{"SELECT * FROM tbl_hero_evolve"};
constexpr Query GetEvolveByHeroId{"SELECT * FROM tbl_hero_evolve WHERE evolve_from = ?"};
constexpr Query GetItemList{"SELECT * FROM tbl_item"};
constexpr Query GetItemByItemType{"SELECT * FROM tbl_item WHERE type = ? ORDER BY display_priority"};
// Both types stand in the text, so this one is called without parameters.
constexpr Query GetSummonTicketItem{"SELECT * FROM tbl_item WHERE type = 9 OR type = 10 ORDER BY display_priority"};
constexpr Query GetItemByItemId{"SELECT * FROM tbl_item WHERE item_id = ?"};
constexpr Query GetHeroSkillLevelByMaxLv_MaxLvExp{
    "SELECT * FROM tbl_hero_skill_level WHERE max_level = ? AND max_level_exp = ?"};
// Narrows the query before it to a single level, which comes as the third parameter.
constexpr Query GetHeroSkillLevelByMaxLv_MaxLvExp_Lv{
    "SELECT * FROM tbl_hero_skill_level WHERE max_level = ? AND max_level_exp = ? AND level = ?"};
constexpr Query GetLevelDetail{"SELECT * FROM tbl_level WHERE level = ?"};
constexpr Query GetTileList{"SELECT * FROM tbl_tile"};
constexpr Query GetTileByTileId{"SELECT * FROM tbl_tile WHERE tile_id = ?"};
constexpr Query GetSummonPromo{"SELECT * FROM tbl_hero_summon WHERE type = 1"};
// Covers the rows of GetSummonPromo, GetSummonSpecial1Promo and GetSummonSpecial2Promo together.
// Type 2 is left to GetSummonChipList.
constexpr Query GetSummonPromoList{"SELECT * FROM tbl_hero_summon WHERE type = 1 OR type = 3 OR type = 4"};
constexpr Query GetSummonChipList{"SELECT * FROM tbl_hero_summon WHERE type = 2"};
constexpr Query GetHeroMergeList{"SELECT * FROM tbl_hero_merge"};
constexpr Query GetDecorationList{"SELECT * FROM tbl_decoration"};
constexpr Query GetDecorationByDecorationId{"SELECT * FROM tbl_decoration WHERE decoration_id = ?"};
constexpr Query GetConstellationList{"SELECT * FROM tbl_constellation"};
constexpr Query GetDialogDataByDialogId{"SELECT * FROM tbl_dialog WHERE dialog_id = ?"};
constexpr Query GetSummonSpecial1Promo{"SELECT * FROM tbl_hero_summon WHERE type = 3"};
constexpr Query GetSummonSpecial2Promo{"SELECT * FROM tbl_hero_summon WHERE type = 4"};
constexpr Query GetHeroSwallowList{"SELECT * FROM tbl_hero_swallow"};
constexpr Query GetGoddessMissionList{"SELECT * FROM tbl_goddess_mission"};
// The bracket stays open on purpose: as many question marks as there are ids are added, and then
// the closing one. Rows come in the database's order, not in that of the ids, and an id given
// twice still yields its row once.
constexpr Query GetSkillBySkillId_Batch{"SELECT * FROM tbl_hero_skill WHERE hero_skill_id IN ("};
constexpr Query GetEnemyByEnemyId_Batch{"SELECT * FROM tbl_enemy WHERE enemy_id IN ("};
constexpr Query GetDecorationByDecorationId_Batch{"SELECT * FROM tbl_decoration WHERE decoration_id IN ("};
} // namespace QueryEnum

// Where the downloaded tables are: a file for each, by the table's name. Kept in the info cache.
struct DBFileNames {
    std::filesystem::path folder;
    // The value is the file's name within the folder. A table without an entry counts as not there
    // yet, and its queries give no rows.
    std::map<std::string, std::string> tableNameToHash;
};

// The row that a query has come to
class DatabaseRow {
public:
    // The statement must be prepared already, as the column names are taken from it here.
    explicit DatabaseRow(sqlite3_stmt* statement);
    // A column fills the member of its name; NULL and members of other types are left as they are.
    void read(std::string_view column, int& member) const;
    void read(std::string_view column, float& member) const;
    void read(std::string_view column, double& member) const;
    void read(std::string_view column, std::string& member) const;
    void read(std::string_view column, std::optional<std::string>& member) const;
    void read(std::string_view column, std::vector<std::byte>& member) const;
    // Takes members without an overload of their own, such as a Dict or a bool. They keep their
    // value until the record's `parse` fills them, and they use up no place in the reading order.
    template <class Other> void read(std::string_view, Other&) const {}
    // Must be called between two rows, or the next row's reads would not line up with the
    // remembered order.
    void next() { _read = 0; }

private:
    int find(std::string_view column) const; // -1 for none, or for NULL
    // Borrowed: whoever prepared the statement finalizes it, and the row must not be used after
    // that.
    sqlite3_stmt* _statement;
    // The transparent comparison finds a string_view without building a string for it.
    std::map<std::string, int, std::less<>> _columns;
    // Every row is read in the same order, so the columns are looked up only for the first.
    mutable std::vector<std::pair<std::string, int>> _order;
    // How many columns of the current row have been asked for. It changes while reading, though
    // reading is const to the caller.
    mutable std::size_t _read = 0;
};

// The static data: SQLite files, one a table, and the fixed queries over them, for any thread.
namespace DatabaseZManager {
using Parameter = std::variant<int, double, std::string>;
// Calls `visit` before it returns, on the calling thread. The row is good only during that call,
// so whatever is to last must be copied out.
void query(Query query, const std::vector<Parameter>& parameters, const std::function<void(const DatabaseRow&)>& visit);

// The rows as finished records; a malformed one is logged and left out.
template <class Record>
std::vector<std::shared_ptr<const Record>> getDataFromDB(Query fixed, const std::vector<Parameter>& parameters = {}) {
    // Stays empty if the table can't be opened. If reading breaks off midway, the records made
    // until then are still returned.
    std::vector<std::shared_ptr<const Record>> records;
    query(fixed, parameters, [&](const DatabaseRow& row) {
        auto record = std::make_shared<Record>();
        // `fields` passes each column name with a pointer to the member, and the member's type
        // picks the overload of `read`.
        Record::fields([&](std::string_view name, auto member) { row.read(name, (*record).*member); });
        try {
            // An exception from `parse` skips the push_back, so a half-completed record never gets
            // into the result, and the next row is read as usual.
            record->init();
            records.push_back(std::move(record));
        } catch (const std::exception& error) {
            logError("a row of the static data is malformed: {}", error.what());
        }
    });
    return records;
}
} // namespace DatabaseZManager
