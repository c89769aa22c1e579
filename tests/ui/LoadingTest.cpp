/*
 * Checks the loading overlay that covers the screen while an answer is awaited or a scene is
 * loaded. The fixture starts in the Title scene and offers two more, of which Battle hides the
 * overlay itself and Lobby leaves it up. Some tests follow the overlay through repeated requests
 * and loads that overtake each other; others add up the shades of popup, overlay and cover frame
 * by frame to prove that no light shows between them. The last one leafs through the hints.
 */
#include "game/ui/Loading.h"
#include "engine/assets/Atlases.h"
#include "engine/scene/Scenes.h"
#include "engine/template/Templates.h"
#include "game/ui/LayerController.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/TipsPopupController.h"
#include "game/ui/UI_GameHints.h"
#include "tests/ui/Content.h"

#include <gtest/gtest.h>

#include <set>

namespace {
struct PageLayer : Layer {
    void init(const LayerInfo&) override {}
};
COMPONENT(PageLayer)

struct Overlay : testing::Test {
    ContentWorld world;
    Scenes& scenes = world.service<Scenes>();
    // Counts how often the lobby is built, which shows whether a load that was overtaken still
    // built its scene.
    int lobbies = 0;
    Overlay() {
        scenes.define("Title", [](Object&) {});
        scenes.define("Lobby", [this](Object&) { ++lobbies; });
        scenes.define("Battle", [](Object&) { Loading::Hide(); }); // ready as soon as it is built
        scenes.load("Title");
        world.run(0.2);
    }
    float darkness() { return world.at("LoadingPopup/bgSprite").component<Widget>()->alpha(); }
};
} // namespace

TEST_F(Overlay, ASecondShowIsIgnoredAndHidingIsntEndless) {
    {
        LoadingCover cover;
        EXPECT_FALSE(Loading::Show({.opaqueBG = true}));
        {
            LoadingCover inner; // a request inside leaves the outer one's overlay alone
        }
        world.run(0.5);
        EXPECT_TRUE(Loading::IsActive());
        world.press(Key::Back);
        world.run(0.5);
        EXPECT_TRUE(Loading::IsActive());
    }
    world.run(0.1); // fades out
    float before = darkness();
    // Unlike the request at the start of the test, this one is accepted, since the overlay is
    // already on its way out. It has to go on from the present darkness, and the fade that was
    // running must not switch it off later.
    EXPECT_TRUE(Loading::Show());
    EXPECT_GT(darkness(), before - 0.2f) << "no light in between";
    world.run(1);
    EXPECT_TRUE(Loading::IsActive()) << "it came back";
    Loading::Hide();
    world.run(1);
    EXPECT_FALSE(Loading::IsActive());
}

TEST_F(Overlay, AnAnswerThatComesSoonLetsNothingFlicker) {
    // The answer comes after 0.2 seconds, before a patient overlay has shown anything. The frames
    // after Hide make sure that the delayed appearance does not come after all.
    Loading::Show({.patient = true});
    world.run(0.2);
    Loading::Hide();
    for (int frame = 0; frame < 30; ++frame) {
        world.step();
        ASSERT_FALSE(world.shows("LoadingPopup/words"));
        ASSERT_FALSE(world.shows("LoadingPopup") && darkness() > 0);
    }
    EXPECT_FALSE(Loading::IsActive());
}

TEST_F(Overlay, TheScreenStaysAsDarkAsThePopupWasThatBeganIt) {
    // Runs once with the usual frame and once with a long one, as the handover from popup to
    // overlay must not depend on the length of a frame.
    for (double frame : {World::defaultFrame, 0.15}) {
        SCOPED_TRACE(frame);
        auto& popup = PopupZManager::ShowPopUp<TipsPopupController>("TipsPopup", true);
        world.run(1);
        popup.close(true);
        Loading::Show({.patient = true});
        for (double time = 0; time < 1; time += frame) {
            world.step(frame);
            float shade = popup.isActive() ? popup.shade() : 0;
            // Two shades on top of each other let through the product of what each lets through:
            // 0.5 and 0.5 leave 0.25 of the light, a darkness of 0.75. A popup that has closed
            // counts as 0.
            EXPECT_NEAR(1 - (1 - shade) * (1 - darkness()), popup.darkness(), 0.1f) << time;
        }
        EXPECT_FALSE(popup.isActive());
        Loading::Hide();
        world.run(1);
    }
}

TEST_F(Overlay, NoLightComesBetweenAPopupAndTheScreenThatItsAnswerBrings) {
    world.service<Templates>().add(R"({"name": "PageLayer", "component": "PageLayer", "panel": {}})", "PageLayer");
    auto& cover = world.root().addChild("cover").add<Panel>();
    auto& layers = LayerController::GetInstance();
    layers.addLayer("PageLayer", {})->AssignTransition(cover);
    auto& popup = PopupZManager::ShowPopUp<TipsPopupController>("TipsPopup", true);
    world.run(1);
    popup.close(true);
    Loading::Show({.patient = true}); // the server is asked
    constexpr double slow = 0.1;      // frames, as when a screen is being made
    world.step(slow);
    world.step(slow);
    Loading::Hide();
    layers.addLayer("PageLayer", {});
    for (int frame = 0; cover.active(); ++frame) {
        float shade = popup.isActive() ? popup.shade() : 0;
        // Just the lower bound is checked, as the cover may be darker than the popup was. The
        // overlay's own share is left out, so popup and cover have to keep the screen dark between
        // them.
        EXPECT_GT(1 - (1 - shade) * (1 - cover.alpha()), popup.darkness() - 0.01f) << frame;
        world.step(slow);
    }
}

TEST_F(Overlay, NobodySeesHowOneSceneTakesTheOthersPlace) {
    // The first round loads with no overlay up, the second with one that is already there. Both
    // stop as soon as the current scene has changed, and at that moment the overlay must be
    // completely dark.
    for (bool waits : {false, true}) {
        SCOPED_TRACE(waits);
        if (waits) Loading::Show(), world.run(1);
        Loading::LoadScene(waits ? "Title" : "Lobby");
        auto before = scenes.current();
        world.runUntil([&] { return scenes.current() != before; });
        EXPECT_EQ(darkness(), 1);
        Loading::Hide();
        world.run(1);
    }
}

TEST_F(Overlay, ASceneLoadsBehindIt) {
    int ready = 0;
    Loading::Show({.showTips = true});
    EXPECT_TRUE(world.shows("LoadingPopup/gameHints"));
    // The callback is called while the old scene is still the current one, and once for this load.
    Loading::LoadScene("Lobby", {}, [&] {
        ++ready;
        EXPECT_EQ(scenes.current(), "Title");
    });
    EXPECT_FALSE(world.shows("LoadingPopup/gameHints"));
    // The earlier Show is answered here, but the load still needs the overlay, so this call must
    // not take it away.
    Loading::Hide(); // of the request that showed it
    world.run(2);
    EXPECT_EQ(scenes.current(), "Lobby");
    EXPECT_EQ(ready, 1);
    EXPECT_TRUE(Loading::IsActive()) << "until the new scene hides it";

    world.clock.scale = 2;
    Loading::LoadScene("Lobby");
    world.step();
    PopupZManager::GetInstance().ENABLE_POPUP = false; // a reload switches popups off
    // Takes over one step after the lobby's load began, so the lobby is not built a second time.
    // With popups switched off the overlay must still work, and the clock, set to 2 above, must be
    // back at 1 afterwards.
    Loading::LoadScene("Battle");
    world.run(2);
    EXPECT_EQ(scenes.current(), "Battle");
    EXPECT_EQ(lobbies, 1) << "the newer load took the older one's place";
    EXPECT_EQ(world.clock.scale, 1);
    EXPECT_FALSE(Loading::IsActive());

    Loading::LoadScene("Lobby");
    // Hiding right after the start must not cancel the load: the lobby still becomes the current
    // scene.
    Loading::Hide();
    world.run(2);
    EXPECT_EQ(scenes.current(), "Lobby");
}

TEST(Hints, TheyAreLeafedThrough) {
    ContentWorld world;
    auto tips = std::make_shared<Atlas>();
    tips->name = "tips";
    tips->texture = Texture::white();
    for (auto* picture : {"TIP0001", "TIP0002", "TIP0005", "TIP0013"}) tips->sprites[picture].size = {710, 290};
    world.service<Atlases>().add(tips);
    // The stored text has a backslash before its comma, and the label has to show the comma
    // without it.
    world.service<TextStore>().set("en", "[[tips_13_description]]", "Roll\\, then rest.");

    TipsPopupController::Show({13, 6, 2, 1});
    world.run(0.5);
    auto& hints = *world.at("TipsPopup").component<TipsPopupController>()->gameHints;
    EXPECT_EQ(hints.shownTips(), (std::vector{13, 2, 1})) << "nobody has drawn 6";
    EXPECT_EQ(world.text("hintsDetailLabel"), "Roll, then rest.");
    EXPECT_EQ(hints.pager->page(), 0);
    EXPECT_TRUE(world.tap("scrollRightBtn"));
    world.run(1);
    EXPECT_EQ(hints.pager->page(), 1);
    // A drag to the left turns one page on, as the button did. Page 2 is the last of three, so the
    // button to the right goes away.
    EXPECT_TRUE(world.drag("TipsPopup/scrollView", {-200, 0}));
    world.run(1);
    EXPECT_EQ(hints.pager->page(), 2);
    EXPECT_FALSE(world.shows("scrollRightBtn")) << "it is the last one";

    hints.showRandom(3);
    auto random = hints.shownTips();
    // A set drops duplicates, so a size of 3 proves that the random tips are all different.
    EXPECT_EQ(std::set(random.begin(), random.end()).size(), 3u);
    hints.show({5});
    EXPECT_FALSE(world.shows("scrollRightBtn") || world.shows("pageControl"));
}
