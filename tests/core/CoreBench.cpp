/*
 * Times two jobs, each beside a bare yardstick: reading a table of 5000 rows by a hand-written
 * SQLite loop and through DatabaseZManager, and SHA-1 over equal amounts of data in memory and in
 * files. Each benchmark makes its inputs before its timed loop, and those on disk go with the
 * folder's owner at the end. Files and Table use one fixed folder and remove it whole, so only one
 * run may use it at a time.
 */
#include "engine/scene/Jobs.h"
#include "game/core/DatabaseZManager.h"
#include "game/core/HashHelper.h"
#include "game/core/InfoController.h"
#include "game/core/WholeFile.h"

#include <benchmark/benchmark.h>
#include <openssl/evp.h>
#include <sqlite3.h>

// Reading a table into records may cost at most half as much again as a bare loop over its columns; hashing files runs
// as fast as the crypto library, on several cores.
namespace {
namespace fs = std::filesystem;

// The members stand in the order of the table's columns: eight ints, four floats, four strings.
// bareLoop reads by position, so a member added or moved here must change in Table and in that
// loop too.
struct Hero : DataModelBase {
    int hero_id = 0, display_id = 0, element = 0, type = 0, rarity = 0, grade = 0, series = 0, cost = 0;
    float attack = 0, hp = 0, critical = 0, growth = 0;
    std::string name, description, asset_key, leader_skill;
    FIELDS(Hero, DataModelBase, hero_id, display_id, element, type, rarity, grade, series, cost, attack, hp, critical,
           growth, name, description, asset_key, leader_skill)
};

struct Files {
    fs::path folder = fs::temp_directory_path() / "core_bench";
    Files() { fs::create_directories(folder); }
    ~Files() { fs::remove_all(folder); }
};

// The base is constructed first, so the folder is there when SQLite creates the file in it, and
// it's removed after the members are gone.
struct Table : Files {
    fs::path path = folder / "tbl_hero";
    Table() {
        sqlite3* database = nullptr;
        sqlite3_open(path.c_str(), &database);
        // The recursive query counts from 1 until id < 5000 fails, which gives ids 1 to 5000. Row
        // 6, for example, has element 6 % 4 = 2, type 6 % 5 = 1 and, by whole division, series 6 /
        // 4 = 1. No column is NULL, which bareLoop relies on for its texts.
        sqlite3_exec(
            database,
            "CREATE TABLE tbl_hero (hero_id, display_id, element, type, rarity, grade, series, cost, attack, hp,"
            " critical, growth, name, description, asset_key, leader_skill);"
            "WITH RECURSIVE ids(id) AS (SELECT 1 UNION ALL SELECT id + 1 FROM ids WHERE id < 5000)"
            "INSERT INTO tbl_hero SELECT id, id, id % 4, id % 5, 3, 1, id / 4, 12, 100.5, 900.25, 0.1, 1.5,"
            " 'hero_' || id || '_name', 'A hero of the old house, and its last', 'hero_' || id, 'skill' FROM ids",
            nullptr, nullptr, nullptr);
        sqlite3_close(database);
    }
};

// Opening, preparing and closing happen in every iteration, so the yardstick includes them and not
// just the stepping.
void bareLoop(benchmark::State& state) {
    Table table;
    for (auto _ : state) {
        sqlite3* database = nullptr;
        sqlite3_stmt* query = nullptr;
        sqlite3_open_v2(table.path.c_str(), &database, SQLITE_OPEN_READONLY | SQLITE_OPEN_NOMUTEX, nullptr);
        sqlite3_prepare_v2(database, "SELECT * FROM tbl_hero", -1, &query, nullptr);
        std::vector<std::shared_ptr<const Hero>> heroes;
        while (sqlite3_step(query) == SQLITE_ROW) {
            auto hero = std::make_shared<Hero>();
            // One counter runs through the three loops below: columns 0 to 7 are ints, 8 to 11
            // floats and 12 to 15 texts.
            int column = 0;
            for (int* member : {&hero->hero_id, &hero->display_id, &hero->element, &hero->type, &hero->rarity,
                                &hero->grade, &hero->series, &hero->cost})
                *member = sqlite3_column_int(query, column++);
            for (float* member : {&hero->attack, &hero->hp, &hero->critical, &hero->growth})
                *member = static_cast<float>(sqlite3_column_double(query, column++));
            // SQLite's text pointer holds only until the next step, so the assignment must copy it
            // into the string.
            for (auto* member : {&hero->name, &hero->description, &hero->asset_key, &hero->leader_skill})
                *member = reinterpret_cast<const char*>(sqlite3_column_text(query, column++));
            heroes.push_back(std::move(hero));
        }
        // The statement goes first: sqlite3_close refuses to close a connection that still has
        // one.
        sqlite3_finalize(query);
        sqlite3_close(database);
        if (heroes.size() != 5000) state.SkipWithError("heroes are missing");
    }
}
BENCHMARK(bareLoop)->Unit(benchmark::kMillisecond);

void readRecords(benchmark::State& state) {
    World world;
    Table table;
    // Tells the manager which file holds the table. It's set once, before the timing starts.
    InfoController::GetInstance().setInstanceInfo(DBFileNames{table.folder, {{"tbl_hero", "tbl_hero"}}});
    for (auto _ : state)
        if (DatabaseZManager::getDataFromDB<Hero>(QueryEnum::GetHeroList).size() != 5000)
            state.SkipWithError("heroes are missing");
}
BENCHMARK(readRecords)->Unit(benchmark::kMillisecond);

// 8 << 20 is 8,388,608 bytes, so eight files make 64 MiB for each iteration.
constexpr std::int64_t fileSize = 8 << 20, fileCount = 8;

void hashMemory(benchmark::State& state) {
    std::string bytes(fileSize, 'x');
    unsigned char digest[EVP_MAX_MD_SIZE];
    for (auto _ : state)
        for (int i = 0; i < fileCount; ++i)
            EVP_Digest(bytes.data(), bytes.size(), digest, nullptr, EVP_sha1(), nullptr);
    state.SetBytesProcessed(state.iterations() * fileSize * fileCount);
}
BENCHMARK(hashMemory)->Unit(benchmark::kMillisecond)->UseRealTime();

void hashFiles(benchmark::State& state) { // 0: one after another, 1: on workers
    World world;
    Files files;
    std::vector<fs::path> paths;
    for (int i = 0; i < fileCount; ++i)
        writeWholeFile(paths.emplace_back(files.folder / std::to_string(i)), std::string(fileSize, 'x'));
    auto& jobs = world.service<Jobs>();
    for (auto _ : state) {
        for (auto& path : paths) {
            // The reference leads to an element of paths, which is complete by now and outlives
            // the jobs, as they are finished within the iteration.
            auto hash = [&path] { benchmark::DoNotOptimize(HashHelper::SHA1::getHashByFilePath(path)); };
            if (state.range(0))
                jobs.add(hash);
            else
                hash();
        }
        // Part of the timed work, since adding jobs doesn't yet hash anything to the end. Without
        // workers nothing was added.
        jobs.finish();
    }
    state.SetBytesProcessed(state.iterations() * fileSize * fileCount);
}
// Wall time counts here: the CPU time of the calling thread would leave out what the workers do.
BENCHMARK(hashFiles)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->UseRealTime();
} // namespace
