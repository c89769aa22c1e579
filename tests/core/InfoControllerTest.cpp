/*
 * Checks the store that holds one shared record per type, first from one thread and then with
 * three readers against a writer. Setting a record replaces the pointer and leaves the old record
 * to whoever still holds it, which is why readers never see a half-written one.
 */
#include "game/core/InfoController.h"

#include <gtest/gtest.h>

#include <atomic>
#include <string>
#include <thread>
#include <vector>

TEST(InfoController, HoldsTheLastRecordOfEachType) {
    World world;
    auto& info = InfoController::GetInstance();
    EXPECT_EQ(info.getInstanceInfo<std::string>(), nullptr);
    info.setInstanceInfo(std::string("old"));
    auto before = info.getInstanceInfo<std::string>();
    // A value and a shared pointer to one land in the same place, by the type of the record.
    info.setInstanceInfo(std::make_shared<std::string>("new"));
    EXPECT_EQ(*before, "old"); // whoever reads keeps what he has
    EXPECT_EQ(*info.getInstanceInfo<std::string>(), "new");
    info.setInstanceInfo(5);
    info.resetInstanceInfo<std::string>();
    EXPECT_EQ(info.getInstanceInfo<std::string>(), nullptr);
    EXPECT_EQ(*info.getInstanceInfo<int>(), 5);
    info.resetInfoController();
    EXPECT_EQ(info.getInstanceInfo<int>(), nullptr);
}

// Means most under the thread sanitizer.
TEST(InfoController, WorkersSeeWholeRecords) {
    // Both texts are always written alike, so a difference means that a reader met a record in the
    // middle of a change.
    struct Twice {
        std::string one, other;
    };
    World world;
    auto& info = InfoController::GetInstance();
    info.setInstanceInfo(Twice{"0", "0"});
    std::atomic<bool> done = false;
    std::atomic<int> halves = 0, reads = 0;
    std::vector<std::jthread> readers;
    for (int i = 0; i < 3; ++i)
        readers.emplace_back([&] {
            World::Use use(world);
            // The check comes last, so each reader reads at least once even if the writer is done
            // early.
            do {
                auto record = InfoController::GetInstance().getInstanceInfo<Twice>();
                if (!record || record->one != record->other) ++halves;
                ++reads;
            } while (!done);
        });
    // Writes at least 1999 records, and more until 100 reads have happened, so slowly starting
    // threads still meet a writer.
    for (int i = 1; i < 2000 || reads < 100; ++i) {
        auto text = std::to_string(i) + " and more than fits a short text";
        info.setInstanceInfo(Twice{text, text});
    }
    done = true;
    // Destroying the threads joins them, so done must be set before, and halves is final after.
    readers.clear();
    EXPECT_EQ(halves, 0);
}
