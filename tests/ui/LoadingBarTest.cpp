/*
 * Checks that the loading bar sorts its actions by priority, takes a repeated one once and reports
 * its completion a single time.
 */
#include "Content.h"

#include "game/ui/UI_Loading.h"

#include <gtest/gtest.h>

TEST(LoadingBar, WaitsForAllItsWork) {
    ContentWorld world;
    auto& bar = *world.service<Templates>().create("LoadingBar", world.root()).component<UI_Loading>();
    int completed = 0;
    bar.OnComplete.add([&] { ++completed; });
    auto later = std::make_shared<LoadAction>(LoadAction{.totalLoaded = 30, .priority = 2});
    auto first = std::make_shared<LoadAction>(LoadAction{.totalLoaded = 10, .priority = 1});
    for (auto& action : {later, first, later}) bar.AddLoadAction(action);
    EXPECT_EQ(bar.loadActions(), (std::vector{first, later}));
    bar.Load();
    first->loaded = 10;
    world.run(0.2);
    // 10 of 10 + 30 are loaded, which is 0.25. If the repeated action counted twice, it would be
    // 10 of 70.
    EXPECT_EQ(bar.Progress(), 0.25f);
    EXPECT_EQ(completed, 0);
    later->loaded = 30;
    world.run(0.2);
    EXPECT_TRUE(bar.Completed());
    EXPECT_EQ(completed, 1);
}
