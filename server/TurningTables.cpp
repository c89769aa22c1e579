/*
 * Makes dated copies of packed SQLite tables and tells how long they hold. For each entry of
 * `turning`, make copies the table, lets a Change run the entry's updates on the copy in one
 * transaction, commits, and renames the file to its SHA1, so the same content gets the same name.
 * Afterwards it narrows the time span to the part that the current rounds of the lists share.
 */
#include "server/TurningTables.h"

#include "game/core/DateTimeHelper.h"
#include "game/core/HashHelper.h"
#include "server/PageAddress.h"
#include "server/Tasks.h"

#include <fmt/format.h>
#include <sqlite3.h>

namespace fs = std::filesystem;

namespace {
// A table on its way
class Change {
public:
    const std::string pages; // the address of their folder

    Change(const fs::path& file, const fs::path& pages, const Rules& rules, std::int64_t now)
        : pages(pageAddress(pages) + "/"),
          _rules(rules),
          _now(now) {
        sqlite3* opened = nullptr;
        sqlite3_open(file.c_str(), &opened);
        _table.reset(opened);
        // The transaction stays open until make runs COMMIT; a Change destroyed before that leaves
        // the table as it was copied.
        run("PRAGMA synchronous = OFF; BEGIN"); // whoever is interrupted makes it anew
    }
    // The values pass as C varargs: strings as char pointers, integers as wide as the format says.
    // %Q quotes and escapes; a literal percent sign has to be doubled.
    template <class... Values> void run(const char* sql, Values... values) {
        std::unique_ptr<char, decltype(&sqlite3_free)> text(sqlite3_mprintf(sql, values...), sqlite3_free);
        if (sqlite3_exec(_table.get(), text.get(), nullptr, nullptr, nullptr) != SQLITE_OK)
            throw std::runtime_error(fmt::format("a table can't be dated: {}", sqlite3_errmsg(_table.get())));
    }
    // The rows of a list in content/server, which says how often they begin anew
    void date(const char* table, std::string_view list) {
        for (auto& entry : _rules.list(list)) {
            auto window = Tasks::windowOf(entry.as_object(), _now);
            // The column of the id is the table's name without its prefix: tbl_theme has theme_id.
            run("UPDATE %s SET valid_from = %Q, valid_to = %Q WHERE %s_id = %d", table,
                DateTimeHelper::textFromTimeStamp(window.from).c_str(),
                DateTimeHelper::textFromTimeStamp(window.to).c_str(), table + std::string_view("tbl_").size(),
                numberAt(entry.as_object(), "id"));
        }
    }

private:
    const Rules& _rules;
    std::int64_t _now;
    std::unique_ptr<sqlite3, decltype([](sqlite3* table) { sqlite3_close(table); })> _table;
};

constexpr struct {
    const char* table;
    void (*turn)(Change& change);
} turning[] = {
    {"tbl_hero_summon",
     [](Change& change) {
         change.date("tbl_hero_summon", "turning_banners");
         // Puts the folder in front of the page's name: if pages is P/, "popup_url":"a.html"
         // becomes "popup_url":"P/a.html".
         std::string address = "\"popup_url\":\"" + change.pages;
         change.run("UPDATE tbl_hero_summon SET extra = replace(extra, '\"popup_url\":\"', %Q)", address.c_str());
     }},
    {"tbl_game_setting",
     [](Change& change) {
         change.run(
             "UPDATE tbl_game_setting SET value = %Q || value WHERE category = 'address' AND value LIKE '%%.html'",
             change.pages.c_str());
         for (auto [key, offset] : {std::pair("user_default_timezone", std::int64_t(Rules::tables().timeZone)),
                                    {"timestamp_offset_daily_reset", Rules::tables().timestampOffsetDailyReset}})
             change.run("UPDATE tbl_game_setting SET value = '%lld' WHERE key = %Q", offset, key);
     }},
    {"tbl_theme", [](Change& change) { change.date("tbl_theme", "turning_lands"); }},
};
} // namespace

TurningTables TurningTables::make(const Rules& rules, const DBFileNames& packed, const fs::path& pages,
                                  const fs::path& folder, std::int64_t now) {
    fs::create_directories(folder);
    TurningTables tables;
    tables.right.to = std::numeric_limits<std::int64_t>::max();
    for (auto& [table, turn] : turning) {
        fs::path made = folder / "made";
        fs::copy_file(packed.folder / packed.tableNameToHash.at(table), made, fs::copy_options::overwrite_existing);
        {
            // Lives in a scope of its own, since the changes must be committed and the connection
            // closed before the file is hashed and renamed.
            Change change(made, pages, rules, now);
            turn(change);
            change.run("COMMIT");
        }
        std::string hash = HashHelper::SHA1::getHashByFilePath(made);
        fs::rename(made, folder / hash);
        tables.files[table] = hash;
    }
    for (auto* list : {"turning_banners", "turning_lands", "theme_bonuses"})
        for (auto& entry : rules.list(list)) {
            // Whole rounds count, since the dates written stay the same until a round ends. Rounds
            // over days 18 to 24 and 18 to 31 leave 18 to 24.
            auto round = Tasks::roundOf(entry.as_object(), now);
            tables.right.from = std::max(tables.right.from, round.from);
            tables.right.to = std::min(tables.right.to, round.to);
        }
    return tables;
}
