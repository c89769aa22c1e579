// An evening at home: a throw of the die, a lucky day from the shop, and what both bring.
#include "engine/scene/Scenes.h"
#include "engine/ui/Label.h"
#include "engine/ui/TouchArea.h"
#include "game/core/NumberText.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/Tuto_Data.h"
#include "tests/PlayerTest.h"

namespace {
// Starts each test in the lobby with the account's tutor_step set to mandatory. The account is
// changed before the restart, so that the game loads with it.
struct LuckyDayTest : PlayerTest {
    LuckyDayTest() {
        change([](Account& account) { account.tutor_step = Tuto_Step::mandatory; });
        restart();
        world.service<Scenes>().load("LobbyScene");
        EXPECT_TRUE(settles("LobbyLayer/drawerButton"));
    }
    // Waits until the path shows, then a little longer for movements to end. It tells whether the
    // path showed in time; the extra wait happens either way.
    bool settles(std::string_view path) {
        bool there = world.runUntil([&] { return world.shows(path); }, 10);
        world.run(1.5);
        return there;
    }
    // Compares the coins written on the bar with the user's own number, and then calls agree.
    void barsAgree() {
        EXPECT_EQ(world.text("TopBar/coinsLabel"), grouped(User::current()->coin));
        agree();
    }
};
} // namespace

TEST_F(LuckyDayTest, TheDieOfTheHomeIsThrownAndItsStreakCounts) {
    shot("home");
    EXPECT_TRUE(world.tap("LobbyLayer/drawerButton"));
    ASSERT_TRUE(settles("DrawDailyRewardLayer/drawButton"));
    EXPECT_TRUE(world.tap("drawButton"));
    ASSERT_TRUE(settles("DrawDailyRewardLayer/doneButton"));
    barsAgree();
    world.tap("doneButton");
    world.run(0.5);
    world.press(Key::Back);
    ASSERT_TRUE(settles("LobbyLayer/infoPanel"));
    world.run(1);
    shot("streak");
    // After one throw the first mark of the streak is there and the second is not.
    EXPECT_TRUE(world.shows("marks[0]"));
    EXPECT_FALSE(world.shows("marks[1]"));
}

TEST_F(LuckyDayTest, ABoughtDayOfDoubleFindsShowsAtHome) {
    // Makes sure that the badge is not there beforehand, so that finding it at the end proves the
    // purchase.
    EXPECT_FALSE(world.shows("LobbyLayer/buffD1"));
    auto& hub = LobbySceneController::GetInstance();
    hub.open("Shop2Layer", {{"tab", "Packages"}});
    ASSERT_TRUE(settles("shopPackageController/ShopSmallProduct"));
    shot("packages-lobby");
    // The product is found by its words, as the products share one template. Its button is clicked
    // directly and not through a point on the screen, so it need not be scrolled into view.
    for (auto* label : world.at("shopPackageController").componentsBelow<Label>())
        if (label->text() == localised("[[shop_product_25]]"))
            label->object().parent()->find("productBtn")->component<TouchArea>()->click();
    ASSERT_TRUE(settles("ProductInfoPopup/rightButton"));
    shot("luckyDay");
    world.tap("ProductInfoPopup/rightButton");
    ASSERT_TRUE(settles("GeneralPopup/okButton"));
    world.tap("GeneralPopup/okButton");
    world.run(1);
    // The badge belongs to the lobby, so the way leads home before it is looked for.
    hub.home();
    ASSERT_TRUE(settles("LobbyLayer/buffD1"));
    shot("badge");
    barsAgree();
}
