// Makes what the client downloads: packContent OUT CONTENT
//
// The server's own sources (stages, and CONTENT/server joined to one file) go to OUT/server. OUT/files holds everything
// under the SHA-1 of its bytes: an SQLite file for each table in CONTENT/tables and one that says where each asset is,
// a 7z archive for each language in CONTENT/texts, the bundles that packAssets left in OUT/bundles, and two archives
// with many of these for a first download. OUT/manifest.json lists them. Web pages are copied to OUT/pages. The same
// sources give the same bytes.
#include "engine/assets/Bundle.h"
#include "engine/data/Sources.h"
#include "engine/data/Value.h"
#include "game/core/HashHelper.h"
#include "game/core/WholeFile.h"

#include <archive.h>
#include <archive_entry.h>
#include <boost/json/parse.hpp>
#include <boost/json/serialize.hpp>
#include <sqlite3.h>

#include <algorithm>
#include <filesystem>
#include <iostream>
#include <memory>
#include <set>

namespace fs = std::filesystem;

namespace {
constexpr std::string_view beforeHome[] = {"figures", "planets"}; // what a player sees before his first visit home

std::string readAll(const fs::path& file) {
    auto bytes = readWholeFile(file);
    if (!bytes) throw std::runtime_error("can't read " + file.string());
    return *std::move(bytes);
}
Value source(const fs::path& file) try { return parseSource(readAll(file)); } catch (const std::exception& error) {
    throw std::runtime_error(file.string() + ": " + error.what());
}
std::vector<fs::path> sorted(const fs::path& folder) {
    std::vector<fs::path> all;
    for (auto& entry : fs::directory_iterator(folder)) all.push_back(entry.path());
    std::ranges::sort(all);
    return all;
}

// Two people who add a row take the same next id, and a merge of both keeps both.
void refuseTwins(const std::string& list, std::string_view id, const List& rows) {
    if (!id.ends_with("id")) return;
    std::set<std::string> ids;
    for (auto& row : rows)
        if (auto* own = row.as_object().if_contains(id); own && !ids.insert(boost::json::serialize(*own)).second)
            throw std::runtime_error(list + " has two rows " + boost::json::serialize(*own));
}

// The columns of a table are those of its defaults; rows say what differs. What is no number and no text stands in its
// column as JSON text.
void makeTable(const fs::path& target, const std::string& name, const Dict& defaults, const List& rows) {
    fs::remove(target);
    sqlite3* opened = nullptr;
    if (sqlite3_open(target.c_str(), &opened) != SQLITE_OK) throw std::runtime_error("can't write " + target.string());
    std::unique_ptr<sqlite3, decltype(&sqlite3_close)> database(opened, sqlite3_close);
    auto check = [&](int result) {
        if (result != SQLITE_OK && result != SQLITE_DONE && result != SQLITE_ROW)
            throw std::runtime_error(name + ": " + sqlite3_errmsg(opened));
    };
    std::string create, insert;
    for (auto& [column, value] : defaults) {
        create += (create.empty() ? "\"" : ", \"") + std::string(column) + "\" " +
                  (value.is_double()  ? "REAL"
                   : value.is_int64() ? "INTEGER"
                                      : "TEXT");
        insert += insert.empty() ? "?" : ", ?";
    }
    create = "BEGIN; CREATE TABLE " + name + " (" + create + ")";
    insert = "INSERT INTO " + name + " VALUES (" + insert + ")";
    check(sqlite3_exec(opened, create.c_str(), nullptr, nullptr, nullptr));
    sqlite3_stmt* statement = nullptr;
    check(sqlite3_prepare_v2(opened, insert.c_str(), -1, &statement, nullptr));
    std::unique_ptr<sqlite3_stmt, decltype(&sqlite3_finalize)> guard(statement, sqlite3_finalize);
    refuseTwins(name, defaults.begin()->key(), rows);
    for (auto& source : rows) {
        Dict row = defaults;
        for (auto& [column, value] : source.as_object()) {
            if (!row.contains(column)) throw std::runtime_error(name + " has no column " + std::string(column));
            row[column] = value;
        }
        int place = 0;
        for (auto& [column, cell] : row) {
            ++place;
            if (cell.is_int64())
                check(sqlite3_bind_int64(statement, place, cell.get_int64()));
            else if (cell.is_double())
                check(sqlite3_bind_double(statement, place, cell.get_double()));
            else if (cell.is_null())
                check(sqlite3_bind_null(statement, place));
            else {
                std::string text = cell.is_string() ? std::string(cell.get_string()) : boost::json::serialize(cell);
                check(
                    sqlite3_bind_text(statement, place, text.data(), static_cast<int>(text.size()), SQLITE_TRANSIENT));
            }
        }
        check(sqlite3_step(statement));
        check(sqlite3_reset(statement));
    }
    guard.reset();
    check(sqlite3_exec(opened, "COMMIT", nullptr, nullptr, nullptr));
}

// A battle field is drawn as lines of cells, each from the front to the back: "." is free, "," too, with something on
// the ground, "#" doesn't belong to the board, a digit is a trap. "tiles" are those for the ground, for what lies on it
// and for the edge in front. "cells" adds to single ones, by "column|row" as the client counts: a prop ("decoId",
// mirrored with "scaleX": -1), a die of the first board ("diceId"), or the cell that opens a chest ("keyId").
void layOutField(Dict& data) {
    List tiles = data.at("tiles").as_array(), edge;
    Dict lines;
    int size = 0;
    for (auto& drawn : data.at("board").as_array()) {
        Dict cells;
        int column = 0;
        for (char sign : drawn.as_string()) {
            Dict cell{{"tileId", tiles.at(sign == ',')}, {"rotate", 90}, {"active", 1}};
            if (sign == ',') cell["rotate"] = 90 * (1 + (size + column) % 4);
            if (sign == '#') cell["tileId"] = cell["active"] = 0;
            if (sign >= '1' && sign <= '9') cell["trapId"] = List{sign - '0'};
            if (column == 0) edge.push_back(Dict{{"tileId", sign == '#' ? Value(0) : tiles.at(2)}, {"rotate", 0}});
            cells[std::to_string(column++)] = std::move(cell);
        }
        lines[std::to_string(size++)] = std::move(cells);
    }
    if (auto* special = data.if_contains("cells")) {
        for (auto& [place, additions] : special->as_object()) {
            auto bar = place.find('|');
            auto& cell = lines.at(place.substr(0, bar)).at(place.substr(bar + 1)).as_object();
            for (auto& [name, value] : additions.as_object()) {
                if (name != "decoId" && name != "scaleX" && name != "diceId" && name != "keyId")
                    throw std::runtime_error("a cell has no " + std::string(name));
                cell[name] = value;
            }
        }
        data.stable_erase(data.find("cells"));
    }
    for (auto* source : {"board", "tiles"}) data.stable_erase(data.find(source));
    for (auto* start : {"startX", "startY"}) data[start] = 0;
    for (auto* extent : {"mapWidth", "mapHeight", "activezone"}) data[extent] = size;
    data["layer0Data"] = std::move(lines);
    data["layer0XYData"] = List(1, std::move(edge));
    data["layer0YZData"] = List(); // no camera sees the field from the side
}

using Entries = std::vector<std::pair<std::string, std::string>>; // names and bytes

void makeArchive(const fs::path& target, const Entries& entries) {
    std::unique_ptr<archive, decltype(&archive_write_free)> out(archive_write_new(), archive_write_free);
    archive_write_set_format_7zip(out.get());
    archive_write_set_options(out.get(), "compression=lzma1");
    auto check = [&](int result) {
        if (result < ARCHIVE_WARN) throw std::runtime_error(archive_error_string(out.get()));
    };
    check(archive_write_open_filename(out.get(), target.c_str()));
    for (auto& [name, bytes] : entries) {
        std::unique_ptr<archive_entry, decltype(&archive_entry_free)> entry(archive_entry_new(), archive_entry_free);
        archive_entry_set_pathname(entry.get(), name.c_str());
        archive_entry_set_size(entry.get(), static_cast<la_int64_t>(bytes.size()));
        archive_entry_set_filetype(entry.get(), AE_IFREG);
        archive_entry_set_perm(entry.get(), 0644);
        archive_entry_set_mtime(entry.get(), 0, 0);
        check(archive_write_header(out.get(), entry.get()));
        if (archive_write_data(out.get(), bytes.data(), bytes.size()) < 0) check(ARCHIVE_FATAL);
    }
    check(archive_write_close(out.get()));
}

Entries textsIn(const fs::path& folder) { // one file a category, under the SHA-1 of its name
    Entries entries;
    for (auto& file : sorted(folder))
        entries.emplace_back(HashHelper::SHA1::getHashByString(file.stem().string()),
                             boost::json::serialize(source(file)));
    return entries;
}

// What several files say of the same list or object counts together.
void join(Dict& whole, const Dict& part, const fs::path& file) {
    for (auto& [key, value] : part) {
        auto& known = whole[key];
        if (known.is_null())
            known = value;
        else if (known.is_object() && value.is_object())
            join(known.get_object(), value.get_object(), file);
        else if (known.is_array() && value.is_array())
            known.get_array().insert(known.get_array().end(), value.get_array().begin(), value.get_array().end());
        else
            throw std::runtime_error(file.string() + ": another file has \"" + std::string(key) + "\" too");
    }
}

// Where the client finds each asset and each sprite, one row a bundle
List assetMapping(const fs::path& bundles) {
    List rows;
    for (auto& file : sorted(bundles)) {
        auto bundle = Bundle::open(file);
        if (!bundle) throw std::runtime_error(file.string() + " is damaged");
        std::string bid = file.stem();
        List assets;
        for (auto& name : bundle->names()) {
            assets.push_back({{"name", "#" + name}, {"bid", bid}});
            if (bundle->kind(name) != "atlas") continue;
            auto bytes = bundle->read(name).value();
            Value sprites = boost::json::parse(std::string(bytes.begin(), bytes.end()));
            for (auto& [sprite, place] : sprites.as_object())
                assets.push_back({{"name", "#" + std::string(sprite)}, {"bid", bid}, {"atlas", name}});
        }
        rows.push_back(Dict{{"asset_mapping_id", std::int64_t(rows.size()) + 1},
                            {"key", bid},
                            {"asset_bundle_info", std::move(assets)}});
    }
    return rows;
}
} // namespace

int main(int count, char** arguments) try {
    if (count != 3) {
        std::cerr << "packContent OUT CONTENT\n";
        return 2;
    }
    fs::path out = arguments[1], content = arguments[2], files = out / "files";
    fs::remove_all(files);
    fs::create_directories(files);
    Dict manifest{{"data", List()}, {"text", List()}, {"asset", List()}, {"packages", Dict()}};
    auto store = [&](const fs::path& file, std::string_view called, const std::string& name) {
        std::string hash = HashHelper::SHA1::getHashByString(readAll(file));
        Dict entry{{called, name}, {"hash", hash}, {"size", fs::file_size(file)}};
        fs::rename(file, files / hash);
        return entry;
    };
    auto add = [&](const fs::path& file, std::string_view kind, std::string_view called, const std::string& name) {
        manifest[kind].as_array().push_back(store(file, called, name));
    };
    fs::path made = out / "made";
    for (auto& table : sorted(content / "tables")) {
        Value read = source(table);
        auto& rows = read.at("rows").as_array();
        if (table.stem() == "tbl_zone")
            for (auto& zone : rows) layOutField(zone.at("data").as_object());
        makeTable(made, table.stem(), read.at("defaults").as_object(), rows);
        add(made, "data", "table_name", table.stem());
    }
    makeTable(made, "tbl_asset_mapping",
              {{"asset_mapping_id", 0}, {"category", "bundle"}, {"key", ""}, {"asset_bundle_info", List()}},
              assetMapping(out / "bundles"));
    add(made, "data", "table_name", "tbl_asset_mapping");
    for (auto& language : sorted(content / "texts")) {
        makeArchive(made, textsIn(language));
        add(made, "text", "language", language.filename());
    }
    std::map<std::string, Entries> packages; // several bundles at once, for a device that has none yet
    for (auto& bundle : sorted(out / "bundles")) {
        fs::copy_file(bundle, made, fs::copy_options::overwrite_existing);
        add(made, "asset", "bid", bundle.stem());
        auto& entry = manifest["asset"].as_array().back();
        std::pair packed(std::string(entry.at("hash").as_string()), readAll(bundle));
        if (std::ranges::count(beforeHome, bundle.stem())) packages["tfp"].push_back(packed);
        if (bundle.stem() != "portraits") packages["ntfp"].push_back(packed); // those come when they are needed
    }
    for (auto& [name, bundles] : packages) {
        makeArchive(made, bundles);
        manifest["packages"].as_object()[name] = store(made, "bid", name);
    }
    // What only the server reads
    fs::remove_all(out / "server");
    fs::create_directories(out / "server");
    fs::copy(content / "stages", out / "server/stages");
    fs::remove_all(out / "pages");
    fs::copy(content / "pages", out / "pages");
    Dict world;
    for (auto& subject : sorted(content / "server")) join(world, source(subject).as_object(), subject);
    for (auto* lists : {&world, &world.at("sections").as_object()})
        for (auto& [name, rows] : *lists)
            if (rows.is_array() && !rows.get_array().empty() && rows.get_array().front().is_object())
                refuseTwins(name, rows.get_array().front().get_object().begin()->key(), rows.get_array());
    for (auto& [file, content] : {std::pair(out / "server/server.json", &world), {out / "manifest.json", &manifest}}) {
        writeWholeFile(file, boost::json::serialize(*content));
        using enum fs::perms; // whoever plays may be another user than who built it
        fs::permissions(file, owner_read | owner_write | group_read | others_read);
    }
} catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
}
