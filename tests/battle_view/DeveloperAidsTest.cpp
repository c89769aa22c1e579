/*
 * Checks two aids on the screen: a stick that reports the direction of a drag while its knob
 * follows, and a label that tells how long a mission has lasted.
 */
#include "engine/draw/Camera.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Sprite.h"
#include "game/battle/view/board/Pads.h"
#include "game/battle/view/display/GUI_PlayTime.h"
#include "tests/battle_flow/TestMission.h"

#include <gtest/gtest.h>

TEST(DeveloperAids, TheStickPointsWhereTheFingerIs) {
    TestWorld world;
    world.root().addChild("Camera").add<Camera>();
    Object& pad = world.root().addChild("Screen").add<Panel>().object().addChild("Pad");
    pad.add<Sprite>().setSize({300, 300});
    auto& stick = pad.add<AnalogStickController>();
    stick.touchPoint = &pad.addChild("Knob");
    glm::vec2 direction(0), knob(0);
    // Both are noted while the finger is down, because the knob is back in the middle when drag
    // returns.
    stick.onAnalogMove.add([&](glm::vec2 way) {
        direction = way;
        knob = stick.touchPoint->position();
    });
    world.drag("Pad", {0, 300});
    EXPECT_NEAR(direction.y, 1, 1e-3);
    // The finger goes 300 up, but the knob stops inside the pad, which reaches 150 from its
    // middle.
    EXPECT_NEAR(knob.y, 120, 0.1f);
    EXPECT_EQ(stick.touchPoint->position(), glm::vec3(0)) << "back when the finger leaves";
}

TEST(DeveloperAids, TheTimesOfAMission) {
    TestMission mission;
    mission.battle({100000});
    mission.end();
    mission.startBattle();
    auto& panel = mission.game->object().addChild("Times").add<Panel>();
    auto& times = panel.object().add<GUI_PlayTime>();
    times.label = &panel.object().addChild("Label").add<Label>();
    // A start of 0 shows no time at all, not the time since 1970.
    mission.run->statistics.start_time = 0;
    mission.world.step();
    EXPECT_TRUE(times.label->text().ends_with("Time Passed : 00:00:00")) << times.label->text();
    // 3725 s are 1 h 2 min 5 s. The last digit isn't compared, as rounding may shift it.
    mission.run->statistics.start_time = std::llrint(mission.world.clock.steadyUnixSeconds()) - 3725;
    mission.world.step();
    EXPECT_TRUE(times.label->text().find("Time Passed : 01:02:0") != std::string::npos) << times.label->text();
}
