/*
 * Checks that star power grows with time alike in the client and on the server, and that the
 * buttons which cost it open once there is enough. The fixture moves the clock, prepares the
 * account without any power and enters the lobby; the tests then open screens and let time pass.
 * Both read the length of one refill step from the settings, so they hold for any step.
 */
#include "engine/scene/Scenes.h"
#include "engine/ui/TouchArea.h"
#include "game/features/constellation/SelectConstellationLayer.h"
#include "game/features/constellation/UI_ConstellationStarNode.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/LocalSettingData.h"
#include "game/model/Tuto_Data.h"
#include "tests/PlayerTest.h"

namespace {
struct StarPowerTest : PlayerTest {
    StarPowerTest() {
        constexpr std::int64_t friendsAreBusy = 1999997820;
        // The clock moves first. A refill time taken before this jump would make the whole jump
        // count as time to refill.
        later(std::chrono::seconds(friendsAreBusy - DateTimeHelper::getCurrentTimeStamp()));
        change([](Account& account) {
            account.wins[3] = 1; // which opens the sky
            account.tutor_step |=
                Tuto_Step::Finished_STAR_EXTRACTION_SINGLE | Tuto_Step::Finished_STAR_EXTRACTION_GROUP;
            account.power = 0;
            account.power_refill_ts = DateTimeHelper::getCurrentTimeStamp();
        });
        restart();
        world.service<Scenes>().load("LobbyScene");
        world.runUntil([&] { return world.shows("LobbyLayer"); }, 10);
        world.run(4);
    }
    void open(const char* screen, const Dict& values = {}) {
        auto& hub = LobbySceneController::GetInstance();
        hub.open(screen, values);
        world.run(4);
        EXPECT_TRUE(hub.isOpen(screen)) << screen;
    }
};
} // namespace

TEST_F(StarPowerTest, ComesBackOnEveryScreenAsTheServerCounts) {
    std::chrono::seconds step(LocalSettingData::current()->autoRefillTime);
    int power = 0;
    for (auto* screen :
         {"LobbyLayer", "HeroInventoryLayer", "Shop2Layer", "ConstellationLayer", "FriendExtractLayer"}) {
        SCOPED_TRACE(screen);
        open(screen);
        // One step a round, so power must read 1 to 5 over the five screens. The server is asked
        // only after the client has counted by itself.
        later(step);
        world.run(1);
        EXPECT_EQ(User::current()->power, ++power);
        Dict told = ask({{"i", {{"us", List()}}}}).at("i").at("us").as_object();
        EXPECT_EQ(told.at("power").as_int64(), power);
    }
}

TEST_F(StarPowerTest, OpensWhatItIsFor) {
    auto step = std::chrono::seconds(LocalSettingData::current()->autoRefillTime);
    auto opens = [&](const char* button) { return world.at(button).component<TouchArea>()->touchable(); };
    open("SelectConstellationLayer", {{"constellationId", 1}});
    auto& sky = *world.find<SelectConstellationLayer>();
    sky.inputController().SnapTo(sky.FindStar({-8, 18})->starData()->starId);
    world.run(2);
    // The closed button is checked first; otherwise the check after eight steps would prove
    // little.
    EXPECT_FALSE(opens("extractButton"));
    later(step * 8);
    world.run(1);
    EXPECT_TRUE(opens("extractButton"));

    // Back to nothing, with the refill counted from now, so that the nine steps below give exactly
    // 9.
    give([](Account& account) { account.power = 0, account.power_refill_ts = DateTimeHelper::getCurrentTimeStamp(); });
    open("FriendExtractLayer", {{"tabIdx", 1}});
    shot("help_without_power");
    EXPECT_FALSE(world.tap("requestButton"));
    later(step * 9);
    world.run(1);
    EXPECT_EQ(world.text("starPower/powerLabel"), "9/10");
    EXPECT_TRUE(opens("requestButton"));
}
