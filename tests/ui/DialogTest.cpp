/*
 * Plays story dialogs through the popup queue as a player would, with taps, the back key and the
 * skip button, and checks the texts on screen and the calls that follow. The fixture loads the
 * skeletons under the names the turns ask for, then each test opens a dialog and lets the world
 * run between an action and its check. End callbacks, skip events, reports and resumed routines
 * write into one string, heard, so a single comparison proves both their order and their number.
 */
#include "engine/device/Reporting.h"
#include "game/core/WholeFile.h"
#include "game/ui/DialogPopupController.h"
#include "game/ui/PopupZManager.h"
#include "tests/ui/Content.h"

#include <gtest/gtest.h>

namespace {
using Emotion = DialogData::Emotion;
struct StoryDialog : testing::Test {
    ContentWorld world;
    PopupQueueController& queue = PopupQueueController::GetInstance();
    std::string heard;
    StoryDialog() {
        for (auto [name, file] :
             {std::pair("emotions", "content/skeletons/emotions.json"),
              {"npc_001-spine", "content/bundles/figures/series/heroes/skeletons/$figure-spine.json"},
              {"hero_1-spine", "content/bundles/figures/series/heroes/skeletons/$figure-spine.json"}})
            world.service<Skeletons>().all[name] = SkeletonData::read(name, *readWholeFile(file));
        queue.skipped.add([this](int id) { heard += "skipped " + std::to_string(id) + " "; });
    }
    // Two turns with three sentences in all, so a dialog played to its end takes three steps: One
    // to Two, Two to Three, and Three to the end.
    std::vector<DialogData> turns() {
        auto turn = [](const char* who, const char* name, std::vector<std::string> sentences, bool left) {
            return DialogData::setDialogData(who, name, std::move(sentences), {Emotion::Happy}, left,
                                             DialogData::Position::P_3, true);
        };
        return {turn("#npc_001-spine", "Milo", {"One", "Two"}, true), turn("#hero_1-spine", "Rusty", {"Three"}, false)};
    }
    std::string says() { return world.text("displayNameLabel") + world.text("contentLabel"); }
    void wait() { world.run(0.5); }
};
} // namespace

TEST_F(StoryDialog, ATapIsASentence) {
    queue.addPopupNow({turns(), true, [this] { heard += "end "; }});
    wait();
    EXPECT_EQ(says(), "Milo:One");
    EXPECT_EQ(queue.getCurrentPopup()->characterLoader->Spine()->animationName(), "emo_happy");
    world.tap("DialogPopup/tapArea");
    wait();
    EXPECT_EQ(says(), "Milo:Two");
    // Back counts as a tap on the dialog. Two was Milo's last sentence, so this step also changes
    // the speaker.
    world.press(Key::Back);
    wait();
    EXPECT_EQ(says(), "Rusty:Three");
    EXPECT_EQ(world.at("spineContainer").scale().x, -1) << "looks to the left";
    EXPECT_NEAR(world.at("spineContainer").position().x, 415, 1);
    world.tap("DialogPopup/tapArea");
    world.run(0.1);
    // The tap 0.1 seconds earlier has begun the close, but the popup still exists. A click in that
    // time must not run the end callback again, so heard holds a single end.
    queue.getCurrentPopup()->onDialogClick(); // it is ending
    wait();
    EXPECT_EQ(heard, "end ");
    EXPECT_FALSE(queue.getCurrentPopup());
}

TEST_F(StoryDialog, SkippingEndsOnce) {
    struct Listener : Reporting {
        explicit Listener(std::string& heard) : heard(heard) {}
        void event(const std::string&, const std::string& action, const std::string& label, int) override {
            heard += action + " " + label + " ";
        }
        std::string& heard;
    };
    world.provide<Reporting>(std::make_unique<Listener>(heard));
    auto story = turns();
    story[0].dialog_id = 12;
    queue.addPopupNow({story, true, [this] { heard += "end "; }});
    wait();
    world.tap("skipButton");
    // A second skip while the popup closes. The report, the skipped event and the end callback
    // must each come once, in that order.
    queue.getCurrentPopup()->onSkipBtnClick();
    wait();
    EXPECT_EQ(heard, "Skip Dialog Id: 12 skipped 12 end ");
    EXPECT_FALSE(queue.getCurrentPopup());
}

TEST_F(StoryDialog, WhoeverWaitsGoesOn) {
    // The story and the reference are parameters because a coroutine keeps its parameters in its
    // own frame, while captures would be lost with the lambda object.
    auto play = [](std::string& heard, std::vector<DialogData> story) -> Routine {
        co_await DialogPopup::PlayDialog(std::move(story), false);
        heard += "on ";
    };
    world.start(play(heard, turns()));
    wait();
    EXPECT_FALSE(world.shows("skipButton"));
    DialogPopup::ShowDialog(turns()); // takes the place of the first, which tells nobody
    wait();
    EXPECT_EQ(heard, "on ");
    DialogPopup::CloseDialog();
    // An empty story, and further down a story with popups switched off, must let the waiting
    // routine go on at once: no time passes before the check.
    world.start(play(heard, {}));
    queue.ENABLE_POPUP = false;
    world.start(play(heard, turns()));
    EXPECT_EQ(heard, "on on on ");
}
