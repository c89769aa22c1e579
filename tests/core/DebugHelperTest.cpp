/*
 * Checks that an error logged on a worker reaches Reporting only when the world runs on, and that
 * a warning isn't reported. A log sink collects every line meanwhile, so it also shows that
 * logging goes on without the world.
 */
#include "game/core/DebugHelper.h"

#include "engine/device/Reporting.h"
#include "engine/scene/Jobs.h"

#include <gmock/gmock.h>

TEST(DebugHelper, ReportsErrorsInTheNextFrame) {
    struct Listener : Reporting {
        std::vector<std::string> told;
        void event(const std::string& category, const std::string&, const std::string& label, int) override {
            told.push_back(category + ": " + label);
            // An error logged while one is being reported goes to the log only; reporting it again
            // would never end.
            logError("nobody answers");
        }
    };
    std::vector<std::string> log;
    auto before = setLogSink([&](LogLevel, std::string_view text) { log.emplace_back(text); });
    {
        World world;
        auto& listener = static_cast<Listener&>(world.provide<Reporting>(std::make_unique<Listener>()));
        world.service<DebugHelper>();
        logWarning("careful");
        postJob([] { logError("lost"); }, [] {});
        world.service<Jobs>().finish();
        EXPECT_TRUE(listener.told.empty());
        world.run(1);
        EXPECT_THAT(listener.told, testing::ElementsAre("Debug: lost"));
    }
    logError("later");
    // The sink refers to the local log, so the former one must be back before the test returns.
    setLogSink(before);
    EXPECT_THAT(log, testing::ElementsAre("careful", "lost", "nobody answers", "later"));
}
