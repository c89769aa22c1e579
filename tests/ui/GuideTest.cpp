/*
 * Checks the guide that points at one widget and holds back other input until that widget is
 * tapped. The fixture builds a small shop with two buttons in a scroll list, and its mark means
 * the button buy. The tests put a guide on that screen and watch the ring, the pointer and what
 * can be tapped, also when a popup comes up or the button vanishes. The last one looks up tutorial
 * dialogs by tag and waits for them to end.
 */
#include "game/ui/guide/Guide.h"
#include "engine/ui/ScrollView.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/UIRoot.h"
#include "game/ui/guide/Tuto_DialogHelper.h"
#include "tests/ui/Content.h"

#include <gtest/gtest.h>

namespace {
struct GuideTest : testing::Test {
    ContentWorld world;
    Input& input = world.service<Input>();
    GuideMark mark{"shop", {{200, 300}}, "Shop/buy"};
    GuideTest() {
        world.service<Templates>().add(R"([
            { "name": "Shop", "panel": {}, "children": [
                { "name": "list", "scrollView": {}, "panel": { "depth": 1, "clips": true }, "size": [900, 1500], "children": [
                    { "name": "buy", "button": { "boxSize": [300, 100] }, "at": [200, 300] },
                    { "name": "other", "button": { "boxSize": [300, 100] }, "at": [-200, -300] } ] } ] } ])",
                                       "guideTest");
        world.service<Templates>().create("Shop", UIRoot::GetInstance().scene());
        world.step();
    }
};
} // namespace

TEST_F(GuideTest, OnlyWhatItMeansIsFreeUntilItIsTapped) {
    auto& list = *world.at("list").component<ScrollView>();
    {
        // The guide lives in its own block because its end is part of the test: once it is
        // destroyed, nothing of it may stay on screen.
        Guide guide(mark);
        world.run(1);
        EXPECT_TRUE(world.shows("Guide/ring"));
        EXPECT_FALSE(world.tap("other"));
        EXPECT_FALSE(input.takesBackKey() || list.touchable());
        EXPECT_TRUE(world.tap("buy"));
        EXPECT_TRUE(guide.over() && guide.followed());
        // The tap itself makes the guide over and followed. That the back key, the list and the
        // other button are free again is checked one step later.
        world.step();
        EXPECT_TRUE(input.takesBackKey() && list.touchable() && world.tap("other"));
    }
    EXPECT_FALSE(world.shows("Guide"));
}

TEST_F(GuideTest, AFingerSlidesToWhatItMeansWhereverThatLies) {
    // The path is moved as a whole so that its last point falls on the widget. Here {-400, 0} goes
    // to {200, 300}, a shift of {600, 300}, and so the first point {-200, -100} becomes {400,
    // 200}, where the pointer appears.
    mark.finger = {{-200, -100}, {-400, 0}}; // the shop has moved it
    Guide guide(mark);
    ASSERT_TRUE(world.runUntil([&] { return world.shows("Guide/pointer"); }, 1));
    auto place = [&] { return glm::vec2(world.at("Guide/pointer").position()); };
    EXPECT_LT(glm::distance(place(), {400, 200}), 30);
    world.run(1.2);
    EXPECT_EQ(place(), glm::vec2(200, 300)) << "it rests there";
    EXPECT_TRUE(world.tap("buy"));
    EXPECT_TRUE(guide.followed());
}

TEST_F(GuideTest, AFingerStandsInTheMiddleOfARow) {
    // The point {330, 340} lies within buy, whose 300 by 100 box around {200, 300} reaches from 50
    // to 350 and from 250 to 350. The pointer goes to the middle of that box, not to the point.
    Guide guide({.tag = "row", .finger = {{330, 340}}, .widget = "Shop", .inList = true});
    world.run(1);
    EXPECT_EQ(glm::vec2(world.at("Guide/pointer").position()), glm::vec2(200, 300));
}

TEST_F(GuideTest, NobodyIsLockedIn) {
    Guide guide(mark);
    world.run(1);
    GeneralPopupController::Tell("The connection is lost.");
    world.run(0.2);
    EXPECT_FALSE(world.shows("Guide/ring")) << "it would lie over the answer";
    world.run(0.5);
    EXPECT_TRUE(world.tap("okButton"));
    world.run(1);
    EXPECT_TRUE(world.shows("Guide/ring"));

    // Without its widget the guide gives the other buttons free but waits on. When the patience
    // has run out it is over, though not followed.
    world.at("buy").setActive(false);
    world.run(1);
    EXPECT_TRUE(world.tap("other"));
    EXPECT_FALSE(guide.over()) << "it may come back";
    world.run(Guide::patience);
    EXPECT_TRUE(guide.over() && !guide.followed());
}

TEST_F(GuideTest, DialogsByTag) {
    auto dialog = Tuto_DialogHelper::getDialogDataList("1.2");
    ASSERT_EQ(dialog.size(), 2u);
    EXPECT_EQ(dialog[0].real_Direction, DialogData::Direction::Right);
    EXPECT_EQ(dialog[0].soundAssetKey, "sfx_1022");
    EXPECT_EQ(Tuto_DialogHelper::getDialogDataList("5.9")[1].emotionList.at(0), DialogData::Emotion::Angry);
    EXPECT_EQ(Tuto_DialogHelper::getDialogDataList("stage_35").at(0).sentenceList.size(), 2u);

    auto nothing = world.start(Tuto_DialogHelper::WaitForDialogDone("9.9"));
    EXPECT_FALSE(nothing.running()) << "a tag without lines has nothing to wait for";
    auto left = world.start(Tuto_DialogHelper::WaitForDialogDone("stage_4_unlock"));
    // Nobody taps here, so the dialog must go on and close by itself. The limit of 400 seconds
    // keeps the test from running forever if it does not.
    EXPECT_TRUE(world.runUntil([&] { return !left.running(); }, 400)) << "though nobody taps";
    EXPECT_FALSE(world.shows("DialogPopup"));
}
