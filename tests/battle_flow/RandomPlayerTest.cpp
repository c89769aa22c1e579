/*
 * Plays seeded random missions in batches and fails at the first fault, or if some part of the
 * skill catalog fired in no batch.
 */
#include "RandomPlayer.h"

#include "engine/base/Log.h"

#include <gtest/gtest.h>

#include <cstdlib>

// MISSIONS=100000 plays more of them. They come in batches of 100 that don't depend on each other: FIRST=4200 starts
// with the batch of mission 4200.
TEST(RandomPlayer, FindsNothing) {
    auto number = [](const char* name, int otherwise) {
        const char* given = std::getenv(name);
        return given ? std::atoi(given) : otherwise;
    };
    constexpr int batch = 100;
    // The integer division goes back to the start of the batch: 4250 becomes 4200.
    int first = number("FIRST", 0) / batch * batch, missions = number("MISSIONS", 300);
    auto sink = setLogSink([](LogLevel, std::string_view) {});
    std::string fault;
    // A new catalog has seen nothing fire, so this starts as the full list; each batch strikes out
    // what fired in it.
    std::vector<std::string> neverFired = SkillCatalog().neverFired();
    for (int start = first; start < first + missions && fault.empty(); start += batch) {
        SkillCatalog skills;
        for (int seed = start; seed < start + batch && fault.empty(); ++seed) {
            RandomPlayer player(seed, skills);
            // One mission in ten runs in automatic play.
            player.automatic = seed % 10 == 0;
            player.playMission();
            fault = player.fault;
        }
        std::erase_if(neverFired,
                      [still = skills.neverFired()](auto& part) { return !std::ranges::count(still, part); });
    }
    setLogSink(sink);
    EXPECT_EQ(fault, "");
    EXPECT_EQ(neverFired, std::vector<std::string>());
}
