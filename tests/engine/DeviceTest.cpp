/*
 * Checks that the id of a device outlives damage to either of its two files, differs between data
 * folders, and that a window fails loudly without a display.
 */
#include "engine/device/Device.h"
#include "engine/device/Window.h"
#include "engine/scene/World.h"
#include "tests/TestFolder.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <fstream>
#include <stdexcept>

TEST(Device, KeepsItsIdWhenAFileOfItIsDamaged) {
    TestFolder data;
    auto id = Device::desktop(data).id, wrong = id;
    wrong[0] = wrong[0] == 'a' ? 'b' : 'a';
    // One file is spoilt at a time. When the turn comes to the copy, the first file must already
    // have been repaired, or no good one would be left.
    for (auto* file : {"device", "device.copy"})
        for (auto& content : {std::string(), id.substr(10), wrong, wrong + " " + id}) {
            std::ofstream(data / file) << content;
            EXPECT_EQ(Device::desktop(data).id, id) << file << " " << content;
        }
    TestFolder other;
    EXPECT_NE(Device::desktop(other).id, id);
}

TEST(Device, OpensNoWindowWhereNobodyWouldSeeIt) {
    setenv("DISPLAY", ":4999", 1);
    setenv("WAYLAND_DISPLAY", "nowhere", 1);
    // A driver chosen in the environment could open a window without any display.
    unsetenv("SDL_VIDEODRIVER");
    World world;
    EXPECT_THROW(Window(world, {.title = "Unseen"}), std::runtime_error);
}
