/*
 * Drives ConstellationController2 without a world or a screen: the tests call what a finger would
 * cause, let time pass in run and look at the position. The fixture notes what the controller's
 * events report, so a test can tell how often and in which order they came. Positions are in
 * degrees, x around and y up.
 */
#include "game/features/constellation/ConstellationController2.h"

#include <gtest/gtest.h>

namespace {
constexpr double frame = 1.0 / 40;

struct SkyControl : testing::Test {
    ConstellationController2 sky;
    std::vector<int> seen, turnedTo;
    int portals = 0, finished = 0;

    SkyControl() {
        sky.focused.add([this](int star) { seen.push_back(star); });
        sky.targeted.add([this](int star) { turnedTo.push_back(star); });
        sky.atPortal.add([this] { ++portals; });
        sky.OnSnapFinish.add([this] { ++finished; });
    }
    void run(double seconds, double step = frame) {
        // Half a step is taken off so that rounding can't add a frame: run(1) makes 40 steps of
        // 1/40, run(13 * frame) makes 13.
        for (double time = 0; time < seconds - step / 2; time += step) sky.frame(step);
    }
    void expectAt(SkyPlace place, float tolerance = 0.01f) {
        EXPECT_NEAR(sky.GetPosition().x, place.x, tolerance);
        EXPECT_NEAR(sky.GetPosition().y, place.y, tolerance);
    }
};
} // namespace

TEST_F(SkyControl, ADragTurnsTheSkyAtASpeedOfItsLength) {
    struct {
        // 480 make 1 per frame. 1440 and 1920 would make 3 and 4, a speed of 5, but it is held at
        // 2 and keeps its direction, hence 1.2 and 1.6.
        glm::vec2 drag, perFrame;
    } cases[] = {{{480, 0}, {1, 0}}, {{0, 240}, {0, 0.5f}}, {{1440, 1920}, {1.2f, 1.6f}}, {{0, 0}, {0, 0}}};
    for (auto& [drag, perFrame] : cases)
        for (double step : {frame, frame / 3}) { // however many frames the device shows
            sky.MoveTo({0, 0}, false);
            sky.OnMove(drag);
            run(1, step);
            expectAt(perFrame * 40.f);
        }
    // At the greatest speed ten frames add about 6 to x and 19 to y: x passes 180 and goes on from
    // -180, while y stops at 90.
    sky.MoveTo({179, 85}, false);
    sky.OnMove({960, 960 * 3});
    run(0.25);
    EXPECT_EQ(sky.GetPosition().y, 90);
    EXPECT_LT(sky.GetPosition().x, -170) << "once round";
}

TEST_F(SkyControl, CoastsToAStandstill) {
    sky.OnMove({960, 0});
    sky.OnStop();
    run(13 * frame); // 2 * 0.8^13 is the last speed above 0.1
    EXPECT_GT(sky.velocity().x, 0.1f);
    // The 14th frame would leave 2 * 0.8^14, about 0.088, which is below 0.1 and becomes 0.
    run(frame);
    EXPECT_EQ(sky.velocity().x, 0);
    auto there = sky.GetPosition();
    run(1);
    EXPECT_EQ(sky.GetPosition(), there);
    EXPECT_EQ(finished, 0) << "nothing to snap to";
}

TEST_F(SkyControl, SnapsToTheNearestStarInTheMiddle) {
    // Star 4 lies exactly opposite star 2, behind the viewer, and must not count as being in the
    // middle.
    sky.starList = {{1, {16, 0}, 4}, {2, {13, 1}, 4}, {3, {13, 1}, 4}, {4, {-167, -1}, 4}};
    sky.OnMove({960, 0});
    run(3 * frame);
    sky.OnStop();
    run(1);
    EXPECT_EQ(turnedTo, std::vector{2}) << "the first of two equally near ones";
    EXPECT_FALSE(seen.empty()) << "it passed the middle";
    expectAt({13, 1});
    EXPECT_EQ(finished, 1);

    // Closer than a tenth of the view, which isn't the same to the side and up
    struct {
        SkyPlace star;
        bool near;
    } cases[] = {{{3.6f, 0}, true}, {{3.8f, 0}, false}, {{0, 6.5f}, true}, {{0, 6.7f}, false}, {{180, 0}, false}};
    for (auto& [star, near] : cases) {
        sky.MoveTo({0, 0}, false);
        sky.starList = {{5, star, 4}};
        turnedTo.clear();
        sky.SnapToNearestStar();
        EXPECT_EQ(turnedTo.size(), near ? 1 : 0) << star.x << ", " << star.y;
    }
    sky.starList = {{6, {10, 15}, 4}};
    // The last case didn't turn the sky, so it still looks at 0, 0 and the place is in view.
    sky.snapNear(*sky.viewportOf({10.5f, 15.5f})); // a tap beside the star
    EXPECT_EQ(turnedTo, std::vector{6});
}

TEST_F(SkyControl, TellsEachStarThatPassesOnce) {
    sky.starList = {{1, {10, 0}, 3}, {2, {20, 0}, 3}};
    // At 1 per frame the sky gets to 40 in a second. Half a second back takes it to 20, which is
    // star 2 again but not yet star 1.
    sky.OnMove({480, 0});
    run(1);
    EXPECT_EQ(seen, (std::vector{1, 2}));
    sky.OnMove({-480, 0});
    run(0.5);
    EXPECT_EQ(seen, (std::vector{1, 2, 2})) << "once more on the way back";
}

TEST_F(SkyControl, APortalOffersItselfOnce) {
    sky.portalList = {{-1, {0, 90}, 8}, {-2, {0, -90}, 8}};
    auto drag = [&](float up) {
        sky.OnStart();
        sky.OnMove({0, up});
        // 100 frames at 2 make 200, enough for the 180 from one portal to the other.
        run(2.5);
        sky.OnStop();
        run(1);
    };
    drag(960);
    EXPECT_EQ(portals, 1);
    drag(10);
    EXPECT_EQ(portals, 1) << "the player has declined";
    drag(-960);
    EXPECT_EQ(portals, 2);
}

TEST_F(SkyControl, TurnsInHalfASecondUnlessAFingerComesDown) {
    sky.MoveTo({90, 45}, true);
    run(0.25);
    EXPECT_TRUE(sky.snapping());
    run(0.3);
    expectAt({90, 45});
    EXPECT_EQ(finished, 1);
    sky.MoveTo({0, 0}, true);
    run(0.25);
    // A finger drops the turn where it is, and a dropped turn doesn't count as finished.
    sky.OnStart();
    auto there = sky.GetPosition();
    run(1);
    EXPECT_EQ(sky.GetPosition(), there);
    EXPECT_EQ(finished, 1);
}

TEST_F(SkyControl, StaysUprightBeyondTheZenith) {
    // 120 up is 60 on the far side, hence the 60 below.
    sky.MoveTo({0, 120}, true);
    run(0.5);
    glm::quat there = sky.rotation();
    run(frame);
    // A quaternion and its negative are the same rotation, so the sign of the product doesn't
    // matter.
    EXPECT_NEAR(std::abs(glm::dot(there, sky.rotation())), 1, 1e-4);
    EXPECT_NEAR(sky.GetPosition().y, 60, 0.01);
}

TEST_F(SkyControl, TwoFingersZoom) {
    sky.pinch(20);
    EXPECT_EQ(sky.fieldOfView, 70);
    // The field of view stays between 30 and 90, however far the fingers go.
    sky.pinch(1000);
    EXPECT_EQ(sky.fieldOfView, 90);
    sky.pinch(-1000);
    EXPECT_EQ(sky.fieldOfView, 30);
}
