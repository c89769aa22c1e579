/*
 * Keeps accounts, tokens and the latest answers in one SQLite file, with a copy beside it to fall
 * back on. The constructor opens and checks the file, puts the copy in its place if it is damaged,
 * and then renews the copy. Account lookups meet in find, which parses the JSON column. Writes
 * that belong together need a Changes object around them, and keepCopy has to wait until that has
 * ended, because SQLite can't vacuum inside a transaction.
 */
#include "server/AccountStore.h"

#include "engine/base/Log.h"
#include "game/core/DateTimeHelper.h"
#include "game/core/Secrets.h"

#include <boost/json/parse.hpp>
#include <boost/json/serialize.hpp>
#include <fmt/format.h>
#include <sqlite3.h>

namespace {
using Statement = std::unique_ptr<sqlite3_stmt, decltype(&sqlite3_finalize)>;

Statement prepare(sqlite3* database, const std::string& sql, std::initializer_list<Value> parameters) {
    sqlite3_stmt* made = nullptr;
    if (sqlite3_prepare_v2(database, sql.c_str(), -1, &made, nullptr) != SQLITE_OK)
        throw std::runtime_error(sqlite3_errmsg(database));
    // Placeholders count from 1. Whatever isn't an int64 is taken for a string, so callers must
    // pass nothing else. SQLITE_TRANSIENT has SQLite copy the text, which may be gone when the
    // statement is stepped.
    int place = 0;
    for (auto& value : parameters) {
        ++place;
        if (value.is_int64())
            sqlite3_bind_int64(made, place, value.get_int64());
        else
            sqlite3_bind_text(made, place, value.get_string().data(), static_cast<int>(value.get_string().size()),
                              SQLITE_TRANSIENT);
    }
    return {made, sqlite3_finalize};
}

std::string columnText(sqlite3_stmt* row, int column) {
    return {reinterpret_cast<const char*>(sqlite3_column_text(row, column)),
            static_cast<std::size_t>(sqlite3_column_bytes(row, column))};
}
} // namespace

namespace {
struct Damaged : std::runtime_error {
    using std::runtime_error::runtime_error;
};

void checkWhole(sqlite3* database) {
    std::string found = "ok";
    auto take = [](void* found, int, char** values, char**) -> int {
        *static_cast<std::string*>(found) = values[0] ? values[0] : "";
        return 0;
    };
    // One row comes back: ok, or the first fault. If the file is no database at all, the call may
    // fail without a row; found then still says ok, and the message comes from SQLite.
    int result = sqlite3_exec(database, "PRAGMA quick_check(1)", take, &found, nullptr);
    if (result == SQLITE_CORRUPT || result == SQLITE_NOTADB || found != "ok")
        throw Damaged(found == "ok" ? sqlite3_errmsg(database) : found);
    if (result != SQLITE_OK) throw std::runtime_error(sqlite3_errmsg(database)); // somebody else uses them
}
} // namespace

AccountStore::AccountStore(const std::filesystem::path& file) : _database(nullptr, sqlite3_close) {
    auto copy = file, damaged = file;
    copy += ".copy";
    damaged += ".damaged";
    std::error_code none;
    try {
        // A missing file gives a huge size along with the error, so the size alone won't do. An
        // empty file counts as missing.
        bool isThere = std::filesystem::file_size(file, none) > 0 && !none;
        if (!isThere && std::filesystem::exists(copy)) throw Damaged("only their copy is there");
        open(file);
    } catch (const Damaged& error) {
        logError("the accounts are damaged: {}", error.what());
        _restored = true;
        _database.reset();
        std::filesystem::rename(file, damaged, none);
        std::filesystem::remove(file.string() + "-journal", none); // it belongs to the damaged one
        // With no copy yet this fails quietly, and open then creates an empty database.
        std::filesystem::copy_file(copy, file, none);
        open(file);
    }
    keepCopy();
}

void AccountStore::keepCopy() const try {
    std::filesystem::path copy = sqlite3_db_filename(_database.get(), "main");
    copy += ".copy";
    auto fresh = copy;
    fresh += ".new";
    std::error_code none;
    // VACUUM INTO refuses a target that has content, such as one left by an interrupted run. The
    // old copy stays until the rename replaces it, so a failure before that costs nothing.
    std::filesystem::remove(fresh, none);
    run("VACUUM INTO ?", {Value(fresh.string())});
    std::filesystem::rename(fresh, copy);
} catch (const std::exception& error) { // a full disk, say
    logWarning("the accounts can't be copied: {}", error.what());
}

void AccountStore::open(const std::filesystem::path& file) {
    sqlite3* opened = nullptr;
    int result = sqlite3_open_v2(file.c_str(), &opened,
                                 SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_FULLMUTEX, nullptr);
    // SQLite usually hands out a connection even when opening fails, and it must be closed too.
    _database.reset(opened);
    if (result != SQLITE_OK) throw std::runtime_error("the accounts can't be opened");
    checkWhole(opened);
    run("PRAGMA synchronous = EXTRA"); // else a power failure undoes what was answered last
    run("CREATE TABLE IF NOT EXISTS account (id INTEGER PRIMARY KEY, device TEXT, login TEXT, facebook TEXT, data "
        "TEXT)");
    // A file can be whole for SQLite and still hold text that find couldn't parse; that counts as
    // damage as well.
    auto unreadable = prepare(opened, "SELECT id FROM account WHERE NOT json_valid(data)", {});
    if (sqlite3_step(unreadable.get()) == SQLITE_ROW) throw Damaged("an account can't be read");
    run("CREATE TABLE IF NOT EXISTS token (token TEXT PRIMARY KEY, account INTEGER)");
    run("CREATE TABLE IF NOT EXISTS answer (number INTEGER PRIMARY KEY, asked TEXT UNIQUE, reply BLOB)");
    auto runs = prepare(opened, "PRAGMA user_version", {});
    sqlite3_step(runs.get());
    // The run's number goes into the upper bits: the first run starts from 1 << 32 = 4294967296,
    // so its first answer is 4294967297, and the second run starts from 8589934592. Numbers keep
    // rising across runs while one run gives fewer than 2^32 answers.
    auto thisRun = sqlite3_column_int64(runs.get(), 0) + 1;
    runs.reset();
    sqlite3_exec(opened, fmt::format("PRAGMA user_version = {}", thisRun).c_str(), nullptr, nullptr, nullptr);
    _answers = thisRun << 32;
}

AccountStore::Changes::~Changes() {
    // Also reached when COMMIT has thrown, as _kept is set after it. It bypasses run, which could
    // throw out of the destructor.
    if (!_kept) sqlite3_exec(_accounts._database.get(), "ROLLBACK", nullptr, nullptr, nullptr);
}
void AccountStore::Changes::keep() {
    _accounts.run("COMMIT");
    _kept = true;
}

std::optional<std::string> AccountStore::answerTo(const std::string& asked) const {
    auto row = prepare(_database.get(), "SELECT reply FROM answer WHERE asked = ?", {Value(asked)});
    if (sqlite3_step(row.get()) != SQLITE_ROW) return {};
    return columnText(row.get(), 0);
}

void AccountStore::rememberAnswer(const std::string& asked, const std::string& reply) {
    // The latest 100 rows stay: after number 250, those up to 150 go. A second insert of the same
    // request would throw, so the server looks with answerTo first.
    run("INSERT INTO answer (asked, reply) VALUES (?, ?)", {Value(asked), Value(reply)});
    run("DELETE FROM answer WHERE number <= last_insert_rowid() - 100");
}

void AccountStore::run(const std::string& sql, std::initializer_list<Value> parameters) const {
    auto statement = prepare(_database.get(), sql, parameters);
    if (sqlite3_step(statement.get()) != SQLITE_DONE) throw std::runtime_error(sqlite3_errmsg(_database.get()));
}

std::optional<Account> AccountStore::find(std::string_view condition, std::string_view value) const {
    // The condition becomes part of the SQL, so it has to be fixed text with one placeholder; what
    // comes from a request goes into value.
    auto row = prepare(_database.get(), "SELECT id, data FROM account WHERE " + std::string(condition), {Value(value)});
    int result = sqlite3_step(row.get());
    if (result == SQLITE_DONE) return {};
    // An account that can't be read just now is no reason to log its player out or to begin a new one.
    if (result != SQLITE_ROW) throw std::runtime_error(sqlite3_errmsg(_database.get()));
    Account account;
    fromValue(boost::json::parse(columnText(row.get(), 1)), account);
    account.id = sqlite3_column_int(row.get(), 0); // an account that was never saved has nothing but its row
    return account;
}

std::optional<Account> AccountStore::byToken(std::string_view token) const {
    // An unknown token makes the inner query NULL, which equals no id.
    return find("id = (SELECT account FROM token WHERE token = ?)", token);
}
std::optional<Account> AccountStore::byLogin(std::string_view column, std::string_view value) const {
    return find(column == "login" ? "login = ?" : "facebook = ?", value);
}

std::string AccountStore::newToken(const Account& account) {
    std::string token = Secrets::randomText(20);
    run("INSERT INTO token VALUES (?, ?)", {Value(token), account.id});
    return token;
}

std::optional<Account> AccountStore::byId(int id) const {
    return find("id = ?", std::to_string(id));
}

Account AccountStore::ofDevice(std::string_view device) {
    // An empty device would match accounts that have none, so callers must refuse it before.
    auto account = find("device = ?", device);
    return account ? *account : create(device);
}

Account AccountStore::create(std::string_view device) {
    // The old account loses the device but keeps its row, tokens and login.
    if (!device.empty()) run("UPDATE account SET device = '' WHERE device = ?", {Value(device)});
    run("INSERT INTO account (device, data) VALUES (?, '{}')", {Value(device)});
    Account account;
    account.id = static_cast<int>(sqlite3_last_insert_rowid(_database.get()));
    account.language = language;
    account.zone = zone;
    account.create_ts = account.energy_refill_ts = account.power_refill_ts = DateTimeHelper::getCurrentTimeStamp();
    save(account);
    return account;
}

void AccountStore::save(const Account& account) {
    // The device column isn't touched, and an id without a row changes nothing and raises no
    // error.
    run("UPDATE account SET login = ?, facebook = ?, data = ? WHERE id = ?",
        {Value(account.loginName), Value(account.facebookId), Value(boost::json::serialize(toValue(account))),
         account.id});
}

std::int64_t AccountStore::lastVisit() const {
    // The outer max runs over all rows; the inner one compares two numbers and would be NULL if
    // either were, hence the coalesce. With no accounts the single row holds NULL, which reads as
    // 0.
    auto row = prepare(_database.get(),
                       "SELECT max(max(json_extract(data, '$.energy_refill_ts'), "
                       "coalesce(json_extract(data, '$.visit_ts'), 0))) FROM account",
                       {});
    return sqlite3_step(row.get()) == SQLITE_ROW ? sqlite3_column_int64(row.get(), 0) : 0;
}
