/*
 * Checks that settings are written to their files at once and read back after the cache is
 * cleared. An in-memory KeyValueFiles takes the place of the disk, so the test can look at what
 * was written.
 */
#include "game/core/UserDefaultZManager.h"

#include <gtest/gtest.h>

#include <map>

namespace {
// A kind that was never written gives no value rather than an empty Dict. write() replaces all
// entries of a kind, and removing the player's files leaves the global ones.
struct Files : KeyValueFiles {
    std::map<FileType, Dict> files;
    std::optional<Dict> read(FileType kind) override {
        return files.contains(kind) ? std::optional(files[kind]) : std::nullopt;
    }
    void write(FileType kind, const Dict& entries) override { files[kind] = entries; }
    void removePlayerFiles() override { files.erase(FileType::UserDefault); }
};
} // namespace

TEST(UserDefault, WritesThroughAndReadsAgain) {
    World world;
    // The cast is valid because the very object made here is handed back as its base.
    auto& files = static_cast<Files&>(world.provide<KeyValueFiles>(std::make_unique<Files>()));
    auto& store = UserDefaultZManager::GetInstance();
    EXPECT_EQ(store.Load("music", FileType::UserDefault, 1.0f), 1.0f);
    store.Save(0.5f, "music", FileType::UserDefault);
    store.Save("en", "language", FileType::GlobalDefault);
    // This is 2^53 + 1, which a double can't hold: a detour through one would give ...992.
    store.Save(std::int64_t{9007199254740993}, "damage", FileType::UserDefault);
    store.SaveMapExploration({{"7", 62.5}, {"8", 63.5}});
    // From here on values must come from the files, not from memory.
    store.ClearCache();
    EXPECT_EQ(store.Load<float>("music", FileType::UserDefault), 0.5f);
    EXPECT_EQ(store.Load<std::string>("language", FileType::GlobalDefault), "en");
    EXPECT_EQ(store.Load<std::int64_t>("damage", FileType::UserDefault), 9007199254740993);
    EXPECT_EQ(store.Load<int>("7", FileType::MapExploration), 62); // halves to the even neighbour
    EXPECT_EQ(store.Load<int>("8", FileType::MapExploration), 64);
    EXPECT_EQ(store.Load("language", FileType::GlobalDefault, 3), 3); // no number
    store.ClearPlayerData();
    // Without a default given, a missing number is 0.
    EXPECT_EQ(store.Load<float>("music", FileType::UserDefault), 0);
    EXPECT_EQ(store.Load<std::string>("language", FileType::GlobalDefault), "en");
    store.Remove("language", FileType::GlobalDefault);
    // The removal is written through as well: the kind stays, with no entries.
    EXPECT_TRUE(files.files[FileType::GlobalDefault].empty());
}
