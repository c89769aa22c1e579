/*
 * Drives popups through opening, answering and closing, with time moved on by hand. The fixture
 * registers two templates and is itself the popups' callback, so a press that counts ends up in
 * `heard`. A test opens popups through PopupZManager, mostly runs the world for 0.3 seconds so
 * that the opening ends, then presses something and reads state, alpha or depth. A press before
 * that is ignored, which some tests try on purpose.
 */
#include "engine/draw/Camera.h"
#include "engine/input/Input.h"
#include "engine/template/Templates.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/UIRoot.h"

#include <gmock/gmock.h>

namespace {
struct SmallPopup : PopupBaseControllerV2 {
    int opened = 0;
    void showComplete() override { ++opened; }
};
struct OtherPopup : PopupBaseControllerV2 {
    int sortingOrderBuffer() const override { return 2; }
};
COMPONENT(SmallPopup)
COMPONENT(OtherPopup)

struct Popups : testing::Test, IPopupCallBack {
    World world;
    PopupZManager& manager = PopupZManager::GetInstance();
    std::string heard;
    Popups() {
        // Template and component share one name, so open<T>() finds a T on the object it makes.
        // Root and popupPanel are two panels: the first popup takes depths 10000 and 10001, the
        // next one starts at 10002.
        for (std::string name : {"SmallPopup", "OtherPopup"})
            world.service<Templates>().add(
                R"({"name": ")" + name + R"(", "component": ")" + name +
                    R"(", "panel": {}, "children": [{"name": "popupPanel", "panel": {"depth": 1}}]})",
                name);
    }
    void onPopupBtnClick(PopupBaseControllerV2& popup, PopupButton button) override {
        // RIGHT from a SmallPopup becomes "SRIGHT ", so one string tells who answered, with what
        // and in which order.
        heard += popup.object().name[0] + std::string(enumName(button)) + " ";
    }
    template <class T> T* open(const char* name) {
        T* popup = &PopupZManager::ShowPopUp<T>(name, true);
        popup->popupCallBack = this;
        return popup;
    }
    void back() {
        world.service<Input>().keyDown(Key::Back);
        world.step();
    }
};
} // namespace

TEST_F(Popups, AButtonCountsOnceAndOnlyWhileOpen) {
    auto* popup = open<SmallPopup>("SmallPopup");
    popup->onRightBtnClick(); // still opening
    world.run(0.3);
    EXPECT_EQ(popup->popStatus(), PopupState::NORMAL);
    popup->onRightBtnClick();
    popup->onRightBtnClick();
    EXPECT_EQ(heard, "SRIGHT ");
    world.run(0.3);
    EXPECT_FALSE(popup->object().active());

    PopupZManager::ShowPopUp(popup, true); // again, while it opens it is closed
    popup->close(true);
    // No frame passed between opening and closing, so alpha is still near zero, and the closing
    // has to go on from there instead of flashing up.
    world.run(0.1);
    EXPECT_EQ(popup->popStatus(), PopupState::CLOSING);
    EXPECT_LT(popup->popupPanel->alpha(), 0.1f) << "it was hardly there";
    world.run(0.3);
    EXPECT_EQ(popup->popStatus(), PopupState::INACTIVE);
}

TEST_F(Popups, NoLightComesBetweenAPopupAndTheOneThatItOpens) {
    auto* first = open<SmallPopup>("SmallPopup");
    world.run(0.3);
    first->onRightBtnClick();
    auto* second = open<OtherPopup>("OtherPopup");
    for (int frame = 0; frame < 12; ++frame) {
        world.step();
        // The two fades have to make up for each other in each frame, such as 0.7 with 0.3; a dip
        // in the sum would let the scene behind shine through.
        EXPECT_GT(first->popupPanel->alpha() + second->popupPanel->alpha(), 0.99f) << frame;
    }
    EXPECT_EQ(first->popStatus(), PopupState::INACTIVE);
}

TEST_F(Popups, TheNewestLiesOnTopAndTakesTheBackKey) {
    auto* first = open<OtherPopup>("OtherPopup");
    auto* second = open<SmallPopup>("SmallPopup");
    EXPECT_EQ(first->basePanel()->depth(), 10000);
    EXPECT_EQ(first->popupPanel->depth(), 10001);
    EXPECT_EQ(second->basePanel()->depth(), 10002);
    EXPECT_EQ(second->basePanel()->sortingOrder(), 12);
    back(); // nobody is open yet
    world.run(0.3);
    back();
    EXPECT_EQ(heard, "SBACK ");
    // While the second popup closes, the key must not fall through to the first.
    back(); // the second is closing
    world.run(0.3);
    {
        InputLock step;
        back();
    }
    back();
    EXPECT_EQ(heard, "SBACK OBACK ");
}

TEST_F(Popups, TheAnswerCanBeAwaited) {
    std::vector<PopupButton> answers;
    // What the routine needs comes in as parameters, which a coroutine keeps in its own frame.
    // `answers` is a reference, so the routines have to end before the test does.
    auto ask = [](std::vector<PopupButton>& answers, Ref<SmallPopup> popup) -> Routine {
        answers.push_back(co_await popup->answer());
    };
    auto* popup = open<SmallPopup>("SmallPopup");
    world.start(ask(answers, popup));
    world.run(0.3);
    popup->onCenterBtnClick();
    world.run(0.3);
    PopupZManager::ShowPopUp(popup, false);
    world.start(ask(answers, popup));
    // Nobody presses a button here, yet the waiting routine must go on: being closed from outside
    // counts as BACK, and so does the destroyed scene further down.
    PopupZManager::CloseAllPopups(true);
    world.run(0.3);
    PopupZManager::ShowPopUp(popup, false);
    world.start(ask(answers, popup));
    UIRoot::GetInstance().scene().destroy();
    world.run(0.1);
    EXPECT_THAT(answers, testing::ElementsAre(PopupButton::CENTER, PopupButton::BACK, PopupButton::BACK));
}

TEST_F(Popups, WhatOpensAboveAHeroPopupStandsBesideTheScreensToo) {
    auto& root = UIRoot::GetInstance();
    auto& sky = root.scene().addChild("Sky camera").add<Camera>();
    auto& hero = PopupZManager::Create<SmallPopup>("SmallPopup");
    hero.besideScreens = true;
    PopupZManager::ShowPopUp(&hero, false);
    // This popup never asks for the side place. It goes there because the camera has moved to the
    // hero popup, and must come back when that one closes.
    auto* question = open<OtherPopup>("OtherPopup");
    EXPECT_EQ(question->object().worldPosition(), SideCanvas::place);
    EXPECT_EQ(root.camera().object().worldPosition(), SideCanvas::place);
    EXPECT_FALSE(sky.active());
    hero.close(false);
    EXPECT_EQ(question->object().worldPosition(), glm::vec3(0)) << "it would wait for an answer unseen";
    EXPECT_TRUE(sky.active() && root.camera().object().worldPosition() == glm::vec3(0));
}

TEST_F(Popups, GivenBackItTakesItsOwnAlong) {
    auto* popup = open<SmallPopup>("SmallPopup");
    auto* child = open<OtherPopup>("OtherPopup");
    popup->addChildPopupController(*child);
    EXPECT_EQ(popup->panelCount(), 4);
    PopupZManager::DespawnPopup(popup);
    // DespawnPopup clears the caller's own pointer. The child is only switched off, so its pointer
    // can still be read below.
    EXPECT_EQ(popup, nullptr);
    EXPECT_FALSE(child->object().active());
    EXPECT_THROW(PopupZManager::Create<OtherPopup>("SmallPopup"), std::logic_error) << "of another class";
    EXPECT_THROW(PopupZManager::Create<OtherPopup>("NoPopup"), std::logic_error);
    manager.ENABLE_POPUP = false;
    EXPECT_FALSE(PopupZManager::ShowPopUp<OtherPopup>("OtherPopup", true).isActive());
}
