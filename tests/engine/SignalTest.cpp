/*
 * Changes a Signal from inside its own handlers and lets the owner of a handler die, then checks
 * who still hears a call. The handlers write to one string.
 */
#include "engine/base/Signal.h"

#include <gtest/gtest.h>

TEST(Signal, HandlersMayComeAndGoWhileItRuns) {
    struct Owner : Referable {
        ~Owner() override = default;
    };
    Signal<int> signal;
    std::string heard;
    auto owner = std::make_unique<Owner>();
    Signal<int>::Id second = 0;
    signal.add([&](int value) {
        heard += "a" + std::to_string(value);
        signal.remove(second);
        // A handler added during a call is first heard in the next one, so "new" is missing from
        // the first round.
        signal.add([&](int) { heard += "new"; });
    });
    second = signal.add([&](int) { heard += "removed"; });
    signal.add(owner.get(), [&](int) { heard += "owned"; });
    signal(1);
    EXPECT_EQ(heard, "a1owned");
    owner.reset();
    heard.clear();
    signal(2);
    EXPECT_EQ(heard, "a2new");
    signal.set([&](int) { heard = "only"; });
    signal(3);
    EXPECT_EQ(heard, "only");
    signal.clear();
    EXPECT_TRUE(signal.empty());
}
