/*
 * Runs one fixed query against the SQLite file of its table and hands the rows to a visitor one by
 * one. The table's name is cut out of the query's text and looked up in the DBFileNames record, so
 * that record has to be stored before the first query. Each call opens and closes its own
 * connection, which is why calls share no database state. A failure is logged, and the visitor
 * then gets no rows, or no further ones.
 */
#include "game/core/DatabaseZManager.h"

#include "game/core/InfoController.h"

#include <sqlite3.h>

namespace {
// With three parameters "IN (" becomes "IN (?,?,?)". With none it becomes "IN ()", which SQLite
// accepts and which matches no row.
std::string complete(Query query, std::size_t parameters) {
    std::string text(query.text);
    if (!text.ends_with('(')) return text;
    for (std::size_t i = 0; i < parameters; ++i) text += i == 0 ? "?" : ",?";
    return text + ")";
}

std::string tableOf(std::string_view text) {
    constexpr std::string_view before = "FROM ";
    auto first = text.find(before) + before.size();
    // When the name ends the text, no space is found and the huge length is cut to what is left.
    return std::string(text.substr(first, text.find(' ', first) - first));
}

struct Closer {
    void operator()(sqlite3* database) const { sqlite3_close(database); }
    void operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }
};

// SQLite counts parameters from 1, so `at` is one more than the index in the vector.
struct Bind {
    sqlite3_stmt* statement;
    int at;
    void operator()(int value) const { sqlite3_bind_int(statement, at, value); }
    void operator()(double value) const { sqlite3_bind_double(statement, at, value); }
    void operator()(const std::string& value) const {
        // SQLITE_TRANSIENT makes SQLite keep its own copy of the text.
        sqlite3_bind_text(statement, at, value.data(), static_cast<int>(value.size()), SQLITE_TRANSIENT);
    }
};
} // namespace

DatabaseRow::DatabaseRow(sqlite3_stmt* statement) : _statement(statement) {
    for (int i = 0; i < sqlite3_column_count(statement); ++i) _columns.emplace(sqlite3_column_name(statement, i), i);
}

// The n-th read of a row first tries the column remembered for the n-th read. A different name
// there only costs a lookup in the map, never a wrong column.
int DatabaseRow::find(std::string_view column) const {
    std::size_t read = _read++;
    if (read >= _order.size()) _order.resize(read + 1);
    auto& [name, at] = _order[read];
    if (name != column) {
        auto found = _columns.find(column);
        name = column;
        at = found == _columns.end() ? -1 : found->second;
    }
    return at < 0 || sqlite3_column_type(_statement, at) == SQLITE_NULL ? -1 : at;
}

void DatabaseRow::read(std::string_view column, int& member) const {
    if (int at = find(column); at >= 0) member = sqlite3_column_int(_statement, at);
}

void DatabaseRow::read(std::string_view column, float& member) const {
    // Starts from the member's own value, so that NULL leaves it unchanged.
    double value = member;
    read(column, value);
    member = static_cast<float>(value);
}

void DatabaseRow::read(std::string_view column, double& member) const {
    if (int at = find(column); at >= 0) member = sqlite3_column_double(_statement, at);
}

void DatabaseRow::read(std::string_view column, std::string& member) const {
    int at = find(column);
    if (at < 0) return;
    // The text is fetched before its length, because fetching may convert the value and change its
    // size.
    auto* text = reinterpret_cast<const char*>(sqlite3_column_text(_statement, at));
    member.assign(text, static_cast<std::size_t>(sqlite3_column_bytes(_statement, at)));
}

void DatabaseRow::read(std::string_view column, std::optional<std::string>& member) const {
    // The optional is filled only for a value that isn't NULL. The inner read looks the column up
    // again and so takes a second place in the order.
    if (find(column) >= 0) read(column, member.emplace());
}

void DatabaseRow::read(std::string_view column, std::vector<std::byte>& member) const {
    int at = find(column);
    if (at < 0) return;
    auto* bytes = static_cast<const std::byte*>(sqlite3_column_blob(_statement, at));
    member.assign(bytes, bytes + sqlite3_column_bytes(_statement, at));
}

void DatabaseZManager::query(Query query, const std::vector<Parameter>& parameters,
                             const std::function<void(const DatabaseRow&)>& visit) {
    std::string text = complete(query, parameters.size()), table = tableOf(text);
    auto files = InfoController::GetInstance().getInstanceInfo<DBFileNames>();
    if (!files || !files->tableNameToHash.contains(table)) return logError("there is no static data for {} yet", table);

    sqlite3* opened = nullptr;
    std::string path = files->folder / files->tableNameToHash.at(table);
    int result = sqlite3_open_v2(path.c_str(), &opened, SQLITE_OPEN_READONLY | SQLITE_OPEN_NOMUTEX, nullptr);
    // Owned before the result is looked at, since SQLite can hand out a connection even when
    // opening fails. The statement is declared later and so is finalized first, as closing
    // requires.
    std::unique_ptr<sqlite3, Closer> database(opened);
    sqlite3_stmt* prepared = nullptr;
    if (result == SQLITE_OK) result = sqlite3_prepare_v2(opened, text.c_str(), -1, &prepared, nullptr);
    std::unique_ptr<sqlite3_stmt, Closer> statement(prepared);
    if (result != SQLITE_OK) return logError("{} can't be read: {}", table, sqlite3_errmsg(opened));

    if (sqlite3_bind_parameter_count(prepared) != static_cast<int>(parameters.size()))
        logError("{} parameters don't match: {}", parameters.size(), text);
    for (std::size_t i = 0; i < parameters.size(); ++i)
        std::visit(Bind{prepared, static_cast<int>(i) + 1}, parameters[i]);

    DatabaseRow row(prepared);
    // The same row object serves the whole result and shows whatever the statement has stepped to.
    for (; (result = sqlite3_step(prepared)) == SQLITE_ROW; row.next()) visit(row);
    if (result != SQLITE_DONE) logError("{} can't be read on: {}", table, sqlite3_errmsg(opened));
}
