/*
 * Makes a dated copy of the packed summon table and names it by its hash. All changes are made on
 * a working file in one transaction; it is closed, hashed and only then renamed, so a hash name
 * never belongs to a table still being changed.
 */
#include "server/SummonTable.h"

#include "game/core/DateTimeHelper.h"
#include "game/core/HashHelper.h"
#include "server/Tasks.h"

#include <fmt/format.h>
#include <sqlite3.h>

namespace fs = std::filesystem;

namespace {
// Escapes byte by byte, so a space becomes %20 and a letter of two UTF-8 bytes becomes two
// escapes.
std::string addressOf(const fs::path& file) {
    std::string address = "file://";
    for (char letter : fs::absolute(file).string())
        if (std::isalnum(static_cast<unsigned char>(letter)) ||
            std::string_view("/._-").find(letter) != std::string::npos)
            address += letter;
        else
            address += fmt::format("%{:02X}", static_cast<unsigned char>(letter));
    return address;
}

// The statement is a format of SQLite's own, where %Q adds the quotes and doubles those inside a
// text. A literal percent sign must be written twice, even without values.
template <class... Values> void change(sqlite3* table, const char* sql, Values... values) {
    std::unique_ptr<char, decltype(&sqlite3_free)> text(sqlite3_mprintf(sql, values...), sqlite3_free);
    if (sqlite3_exec(table, text.get(), nullptr, nullptr, nullptr) != SQLITE_OK)
        throw std::runtime_error(fmt::format("the summons can't be dated: {}", sqlite3_errmsg(table)));
}
} // namespace

SummonTable SummonTable::make(const Rules& rules, const fs::path& packed, const fs::path& pages, const fs::path& folder,
                              std::int64_t now) {
    fs::create_directories(folder);
    fs::path made = folder / "made";
    fs::copy_file(packed, made, fs::copy_options::overwrite_existing);
    sqlite3* opened = nullptr;
    sqlite3_open(made.c_str(), &opened);
    std::unique_ptr<sqlite3, decltype(&sqlite3_close)> table(opened, sqlite3_close);
    // SQLite refuses to change this setting inside a transaction, so it stands before BEGIN.
    change(opened, "PRAGMA synchronous = OFF; BEGIN"); // whoever is interrupted makes it anew
    std::string address = "\"popup_url\":\"" + addressOf(pages) + "/";
    change(opened, "UPDATE tbl_hero_summon SET extra = replace(extra, '\"popup_url\":\"', %Q)", address.c_str());
    std::int64_t rightTo = std::numeric_limits<std::int64_t>::max();
    for (auto& entry : rules.list("turning_banners")) {
        auto& banner = entry.as_object();
        auto window = Tasks::windowOf(banner, now);
        // The earliest end counts, since one outdated banner makes the table stale. Without
        // banners it stays at the largest value.
        rightTo = std::min(rightTo, window.to);
        change(opened, "UPDATE tbl_hero_summon SET valid_from = %Q, valid_to = %Q WHERE hero_summon_id = %d",
               DateTimeHelper::textFromTimeStamp(window.from).c_str(),
               DateTimeHelper::textFromTimeStamp(window.to).c_str(), numberAt(banner, "id"));
    }
    change(opened, "COMMIT");
    // Closes the database before its file is read for the hash.
    table.reset();
    std::string hash = HashHelper::SHA1::getHashByFilePath(made);
    fs::rename(made, folder / hash);
    return {hash, rightTo};
}
