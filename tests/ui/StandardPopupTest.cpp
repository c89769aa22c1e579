/*
 * Plays the ready-made popups the way a player meets them: a routine or a plain call asks, the
 * test finds buttons by their path and taps them, and the answer comes back through co_await. Time
 * has to pass between the steps, since a popup takes no tap right after it appears and needs a
 * moment to go away. Further tests look at what a popup keeps between two showings and how it fits
 * its content.
 */
#include "engine/draw/Camera.h"
#include "engine/ui/TouchArea.h"
#include "game/ui/GeneralImagePopupController.h"
#include "game/ui/PopupZManager.h"
#include "tests/ui/Content.h"

#include <gtest/gtest.h>

TEST(StandardPopups, AQuestionIsALine) {
    ContentWorld world;
    // This text is expected twice: on the right button of Ask, which is given no button text, and
    // on that of Choose, which is given the key.
    world.service<TextStore>().set("en", "[[common_ok_button]]", "Fine");
    std::vector<PopupButton> answers;
    auto ask = [](std::vector<PopupButton>& answers) -> Routine {
        answers.push_back(co_await GeneralPopupController::Ask("Leave the game?"));
        answers.push_back(co_await GeneralPopupController::Tell("See you."));
        answers.push_back(co_await GeneralPopupController::Choose("And now?", "Stay", "[[common_ok_button]]"));
        // With popups switched off the question is not shown but answered with BACK at once, so
        // the routine does not hang. That is the fourth answer below.
        PopupZManager::GetInstance().ENABLE_POPUP = false;
        answers.push_back(co_await GeneralPopupController::Tell("Nobody sees this."));
    };
    world.start(ask(answers));
    world.run(0.1);
    EXPECT_EQ(world.text("GeneralPopup/textDesc"), "Leave the game?");
    EXPECT_EQ(world.text("rightButton"), "Fine");
    EXPECT_FALSE(world.shows("okPanel"));
    // Refused after 0.1 seconds, taken after 0.2.
    EXPECT_FALSE(world.tap("GeneralPopup/rightButton")) << "a quick second tap was meant for what lay there";
    world.run(0.1);
    EXPECT_TRUE(world.tap("GeneralPopup/rightButton"));
    world.run(0.3);
    EXPECT_FALSE(world.shows("confirmPanel"));
    EXPECT_TRUE(world.tap("GeneralPopup/okButton"));
    world.run(0.3);
    EXPECT_EQ(world.text("leftButton"), "Stay");
    EXPECT_EQ(world.text("rightButton"), "Fine");
    EXPECT_TRUE(world.tap("GeneralPopup/leftButton"));
    world.run(0.1);
    EXPECT_EQ(answers, (std::vector{PopupButton::RIGHT, PopupButton::CENTER, PopupButton::LEFT, PopupButton::BACK}));
    EXPECT_FALSE(world.shows("GeneralPopup"));
}

TEST(StandardPopups, AReplacedButtonTextLastsUntilThePopupIsGivenBack) {
    ContentWorld world;
    auto& popup = PopupZManager::Create<GeneralCheckBoxPopupController>("GeneralCheckBoxPopup");
    popup.popupName = PopupName::POPUP_GENERAL_CONFIRM;
    popup.rightButtonText->setText("Go on");
    for (int time = 0; time < 2; ++time) {
        PopupZManager::ShowPopUp(&popup, true);
        world.run(0.1);
        EXPECT_EQ(world.text("rightButton"), "Go on");
        EXPECT_EQ(popup.isChecked(), time == 1);
        world.tap("checkBox");
        popup.close(true);
        world.run(0.1);
        // Settles the tick whatever the tap before did, so that the second round can expect to
        // find it still set.
        if (time == 0) popup.checkBox->set(true);
    }
    popup.checkBox->set(true);
    // Destroying the object is what gives it back. Closing alone keeps the text and the tick, as
    // the loop has shown.
    popup.object().destroy();
    auto& next = PopupZManager::ShowPopUp<GeneralCheckBoxPopupController>("GeneralCheckBoxPopup", true);
    EXPECT_NE(next.rightButtonText->text(), "Go on");
    EXPECT_FALSE(next.isChecked());
}

TEST(StandardPopups, TwoTapsWhileTheGameHangsAnswerNothing) {
    ContentWorld world;
    auto& input = world.service<Input>();
    auto ask = [] { GeneralPopupController::Ask("Really?"); };
    ask();
    world.run(0.3);
    // The place is taken while the popup is open, because the second tap has to hit exactly where
    // its right button will appear.
    glm::vec2 finger(
        UIRoot::GetInstance().camera().worldToScreen(world.at("GeneralPopup/rightButton").worldPosition()));
    EXPECT_TRUE(world.tap("GeneralPopup/rightButton"));
    world.run(0.3);
    auto& button = UIRoot::GetInstance().scene().addChild("button").add<TouchArea>();
    button.setBox({0, 0}, {3000, 3000});
    button.clicks.add(ask);
    input.touchDown(0, finger);
    world.step();
    input.touchUp(0, finger);
    // The second tap arrives in the same frame as the end of the first, so it was made before the
    // popup could be seen. The one long step of 0.3 seconds would be time enough for a normal
    // opening, and still the tap must not count.
    input.touchDown(0, finger);
    input.touchUp(0, finger);
    world.step(0.3);
    // An answered popup is gone after 0.1 seconds in the first test, so this wait would show a
    // wrong answer.
    world.run(0.15);
    EXPECT_TRUE(world.shows("GeneralPopup"));
}

TEST(StandardPopups, TheWindowEndsAroundItsText) {
    ContentWorld world;
    std::string text;
    float least = 0, last = 0;
    for (int lines : {1, 2, 5, 9, 30}) {
        text.clear();
        for (int line = 0; line < lines; ++line) text += "A line.\n";
        auto answer = GeneralPopupController::Ask(text);
        world.run(0.3);
        float height = world.at("GeneralPopup/Window").component<Widget>()->size().y;
        if (least == 0) least = height;
        EXPECT_GE(height, last);
        // The buttons stay at least 40 above the lower edge of a window centred on zero: at a
        // height of 760 the edge lies at -380, and the panel must be above -340.
        EXPECT_GT(world.at("GeneralPopup/confirmPanel").position().y, 40 - height / 2) << "inside";
        last = height;
        EXPECT_TRUE(world.tap("GeneralPopup/rightButton"));
        world.run(0.1);
    }
    EXPECT_LT(least, 500);
    // Thirty lines would need more, so this is where the window stops growing.
    EXPECT_EQ(last, 760);
}

TEST(StandardPopups, PicturesOfAReward) {
    ContentWorld world;
    auto& popup = PopupZManager::Create<GeneralImagePopupController>("GeneralImagePopup");
    auto cells = [&] { return popup.uiGrid->object().children().size(); };
    popup.gainedReward = Reward(Dict{{"coin", 5}, {"exp", 9}, {"power", 1}});
    PopupZManager::ShowPopUp(&popup, false);
    EXPECT_EQ(cells(), 2u);
    popup.close(false);
    popup.reset();
    auto hero = std::make_shared<HeroData>();
    auto owned = std::make_shared<UserHero>();
    owned->heroData = hero;
    // The same hero twelve times: entries are counted without merging equal ones, and the grid
    // stops at ten cells.
    popup.userHeroList.assign(12, owned);
    PopupZManager::ShowPopUp(&popup, false);
    EXPECT_EQ(cells(), 10u);
}
