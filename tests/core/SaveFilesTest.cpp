/*
 * Checks that saved missions, settings and keys survive restarts, damage and killed processes.
 * Missions go through SerializeInGameData, which can keep a backup too, and settings through
 * write(); both are encrypted with keys from keys.json, which has a copy beside it. Damage to one
 * file is made up for by its backup or copy where there is one, and otherwise reading gives
 * nothing or, for the keys, throws.
 */
#include "engine/data/MessagePack.h"
#include "engine/data/Records.h"
#include "game/core/HashHelper.h"
#include "game/core/SerializationZManager.h"
#include "game/core/WholeFile.h"
#include "tests/TestFolder.h"

#include <boost/json/serialize.hpp>
#include <gtest/gtest.h>

#include <atomic>
#include <csignal>
#include <fstream>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {
// The order of the members matters: the folder must exist before the keys are made in it, and the
// files need both.
struct SaveFiles : testing::Test {
    World world;
    TestFolder folder;
    Secrets secrets = Secrets::loadOrMake(folder / "keys.json");
    SerializationZManager files{folder, "device", secrets};

    // Leaves out what lies directly in the folder, which is keys.json and its copy, so only files
    // in subfolders count.
    std::vector<std::filesystem::path> saved() {
        std::vector<std::filesystem::path> paths;
        for (auto& entry : std::filesystem::recursive_directory_iterator(folder))
            if (entry.is_regular_file() && entry.path().parent_path() != folder) paths.push_back(entry.path());
        return paths;
    }
    void save(const Value& mission, bool backup) {
        files.SerializeInGameData(encodeMessagePack(mission), backup);
        World::current().step(); // waits for the worker
    }
    static void damage(const std::filesystem::path& path) { std::ofstream(path, std::ios::trunc) << "nonsense"; }
};
} // namespace

TEST(Hash, IsThePublishedOne) {
    EXPECT_EQ(HashHelper::SHA1::getHashByString(""), "da39a3ee5e6b4b0d3255bfef95601890afd80709");
    EXPECT_EQ(HashHelper::SHA1::getHashByString("abc"), "a9993e364706816aba3e25717850c26c9cd0d89d");
    // A file that can't be opened gives an empty text, not an exception.
    EXPECT_EQ(HashHelper::SHA1::getHashByFilePath("/no/such/file"), "");
}

TEST_F(SaveFiles, SurviveARestart) {
    EXPECT_FALSE(files.DeserializeInGameData());
    save({{"turn", 1}}, true);
    // Without a backup this time, so the backup still has turn 1 and the restart must prefer the
    // newer main file.
    save({{"turn", 2}, {"share", 0.1}}, false);
    files.write(FileType::GlobalDefault, {{"language", "en"}});

    SerializationZManager restarted(folder, "device", Secrets::loadOrMake(folder / "keys.json"));
    EXPECT_EQ(restarted.DeserializeInGameData(), Value({{"turn", 2}, {"share", 0.1}}));
    EXPECT_EQ(restarted.read(FileType::GlobalDefault), Dict({{"language", "en"}}));
    // The device's name takes part in the protection: the same keys under another name can't read
    // the file.
    EXPECT_FALSE(SerializationZManager(folder, "other device", secrets).read(FileType::GlobalDefault));
    for (auto& path : saved()) EXPECT_EQ(readWholeFile(path)->find("language"), std::string::npos) << "encrypted";

    restarted.removePlayerFiles();
    EXPECT_FALSE(files.DeserializeInGameData()) << "a backup alone is no mission";
    EXPECT_TRUE(files.read(FileType::GlobalDefault));
}

TEST_F(SaveFiles, ADamagedMissionHasItsBackup) {
    save({{"turn", 1}}, false);
    damage(saved().at(0));
    EXPECT_FALSE(files.DeserializeInGameData());
    // Remembered now, while it's the only file. The next save adds a backup, and the order in
    // which a directory lists its files isn't fixed.
    auto damaged = saved().at(0);
    save({{"turn", 2}}, true);
    damage(damaged);
    EXPECT_EQ(files.DeserializeInGameData(), Value({{"turn", 2}}));
}

TEST_F(SaveFiles, WhatCantBeReadIsKeptAside) {
    files.write(FileType::UserDefault, {{"music", 1}});
    damage(saved().at(0));
    EXPECT_FALSE(files.read(FileType::UserDefault));
    files.write(FileType::UserDefault, {{"music", 0}});
    // The unreadable file was moved aside and not overwritten, so it lies beside the new one.
    EXPECT_EQ(saved().size(), 2);
    auto keys = *readWholeFile(folder / "keys.json");
    // Writes the keys without their sum into both files; loading must bring back exactly the text
    // saved above.
    for (auto* name : {"keys.json", "keys.json.copy"}) writeWholeFile(folder / name, serialize(toValue(secrets)));
    Secrets::loadOrMake(folder / "keys.json");
    EXPECT_EQ(readWholeFile(folder / "keys.json"), keys) << "keys of earlier versions get their sum";
    // Changes one letter within the key. The file stays well-formed JSON, so only the sum can tell
    // that it's damaged.
    auto& letter = keys[keys.find(secrets.saveKey)];
    letter = letter == 'a' ? 'b' : 'a';
    for (auto& damaged : {keys, std::string("nonsense")}) {
        writeWholeFile(folder / "keys.json", damaged);
        EXPECT_EQ(Secrets::loadOrMake(folder / "keys.json").saveKey, secrets.saveKey) << "from the copy";
    }
    for (auto* name : {"keys.json", "keys.json.copy"}) damage(folder / name);
    EXPECT_THROW(Secrets::loadOrMake(folder / "keys.json"), std::runtime_error) << "new keys would lock all files";
}

// Whenever a saving process is killed, a whole mission is there: of the last turn, or of the one before while a worker
// still writes the last.
TEST_F(SaveFiles, SavesMayBeKilled) {
    List ballast(20000, 7);
    // A first mission with a backup, so there is something to load even if the first process dies
    // before saving.
    save({{"turn", 0}, {"ballast", ballast}}, true);
    // Shared memory, so the count of the child is still there for the parent after the kill. It
    // starts as zero.
    auto* played = static_cast<std::atomic<std::int64_t>*>(
        mmap(nullptr, sizeof(std::atomic<std::int64_t>), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
    ASSERT_NE(played, MAP_FAILED);
    std::int64_t turn = 0;
    // Forty rounds at least, and up to 400 as long as no turn was saved, for slow machines.
    for (int round = 0; round < 40 || (turn == 0 && round < 400); ++round) {
        bool atOnce = round % 2;
        *played = turn;
        pid_t saving = fork(); // no worker runs yet, so it gets its own
        if (saving == 0)
            for (auto next = turn + 1;; *played = next++) {
                while (files.saving()) usleep(10); // a turn takes longer than a save
                files.SerializeInGameData(encodeMessagePack({{"turn", next}, {"ballast", ballast}}), atOnce);
            }
        // Each round kills at another moment: after 500 microseconds in round 0, 5843 in round 39
        // and, ten times as long, 59800 in round 40.
        usleep(static_cast<useconds_t>((500 + round * 137) * (round < 40 ? 1 : 10))); // a busy machine saves late
        kill(saving, SIGKILL);
        // Waits until the child is really gone, so nothing writes any more while the parent reads.
        waitpid(saving, nullptr, 0);
        auto saved = files.DeserializeInGameData();
        ASSERT_TRUE(saved) << "round " << round;
        EXPECT_EQ(saved->at("ballast").as_array().size(), ballast.size());
        turn = saved->at("turn").as_int64();
        // With atOnce the save is complete when the call returns. Otherwise played may be 6 while
        // the worker still writes it, and 5 is what can be loaded. A kill between the save and the
        // count leaves turn ahead of played.
        EXPECT_GE(turn, *played - (atOnce ? 0 : 1));
    }
    EXPECT_GT(turn, 0);
    munmap(played, sizeof(*played));
}
