#include "game/core/UserDefaultZManager.h"
#include "game/features/social/AddFriendPopupController.h"
#include "game/features/social/FriendDetailLayer.h"
#include "game/features/social/FriendRequests.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/Tuto_Data.h"
#include "tests/PlayerTest.h"

#include <gtest/gtest.h>

namespace {
struct Helpers : PlayerTest {
    UserFriendList offered() { // by the server, for a stage
        auto asked = ServerConnection::GetInstance().ask(ActionFriendList({.randomUser = true}));
        world.runUntil([&] { return !asked.run.running(); });
        return asked.answer->result.value();
    }
    std::shared_ptr<const UserFriend> stranger() {
        auto all = offered();
        return *std::ranges::find(all, FriendStatus::NotFriend, [](auto& player) { return player->friendStatus; });
    }
};
} // namespace

TEST_F(Helpers, APlayerIsChosenForAStage) {
    open("FriendDetailLayer", FriendDetailLayer::FriendDetailLayerInfo());
    shot("helpers");
    auto cards = world.at("friendGrid").componentsBelow<UI_FriendNode>();
    ASSERT_GE(cards.size(), 5u);
    EXPECT_TRUE(world.tap("friendGrid/UI_FriendNode"));
}

TEST_F(Helpers, AStrangerIsInvitedAfterTheMission) {
    Tuto_Data tutorial;
    tutorial.FinishTutor(Tuto_Step::Finished_FIRST_DRAW);
    InfoController::GetInstance().setInstanceInfo(tutorial);
    bool goOn = true;
    auto ask = [](std::shared_ptr<const UserFriend> helper, bool& goOn) -> Routine {
        co_await offerFriendship(helper, goOn);
    };
    auto helper = stranger();
    auto asking = world.start(ask(helper, goOn));
    world.run(1);
    shot("offer");
    world.tap("AddFriendPopup/confirmBtn");
    world.runUntil([&] { return !asking.running(); }, 5);
    EXPECT_FALSE(asking.running());
    EXPECT_TRUE(goOn);
    EXPECT_EQ(Friends::statusOf(helper->accountId), FriendStatus::Invited);
}
