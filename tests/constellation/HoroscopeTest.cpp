/*
 * Opens the horoscope tab as a player would and reads its labels: first with a server that
 * answers, then with one that refuses, then once more after calmDown. The description has to stay
 * empty through the failures and come back when the tab is next opened.
 */
#include "engine/text/TextStore.h"
#include "game/features/constellation/HoroscopeInfoController.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/User.h"
#include "tests/PlayerTest.h"

#include <gtest/gtest.h>

namespace {
struct HoroscopeTab : PlayerTest {
    void press(std::string_view path) {
        EXPECT_TRUE(world.tap(path)) << path;
        world.run(1);
    }
    std::string description() { return world.text("HoroscopeInfoController/descriptionLabel"); }
};
} // namespace

TEST_F(HoroscopeTab, TellsOfThePlayersSignEachTimeItIsOpened) {
    change([](Account& account) { account.zodiac = 10; });
    restart();
    LobbySceneController::GetInstance().open("NotificationLayer");
    world.run(2);
    EXPECT_FALSE(world.shows("HoroscopeInfoController"));
    press("NotificationLayer/tabs[1]");
    shot("horoscope");
    EXPECT_EQ(description(), localised("[[horoscope_10]]"));
    EXPECT_EQ(world.text("HoroscopeInfoController/signLabel"), localised("[[common_capricornus]]"));

    press("NotificationLayer/tabs[0]");
    // The refusals have to last for the first request and for the repeat that rightButton asks
    // for, since the text is still expected to be empty after both.
    for (int i = 0; i < 4; ++i) server->next({.errorCode = "2000"});
    press("NotificationLayer/tabs[1]");
    world.run(6);
    EXPECT_EQ(description(), "");
    press("GeneralPopup/rightButton"); // once more
    world.run(6);
    press("GeneralPopup/leftButton");
    server->calmDown();
    EXPECT_EQ(description(), "") << "not now";
    press("NotificationLayer/tabs[0]");
    press("NotificationLayer/tabs[1]");
    EXPECT_EQ(description(), localised("[[horoscope_10]]"));
}
