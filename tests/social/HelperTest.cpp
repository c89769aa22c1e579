#include "game/core/UserDefaultZManager.h"
#include "game/features/social/AddFriendPopupController.h"
#include "game/features/social/FriendDetailLayer.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/Tuto_Data.h"
#include "tests/social/SocialTest.h"

#include <gtest/gtest.h>

namespace {
struct Offer : SocialTest { // after a mission with a stranger's hero
    std::shared_ptr<const UserFriend> helper;
    bool goOn = true;
    RoutineHandle asking;

    Offer() {
        Tuto_Data tutorial;
        tutorial.FinishTutor(Tuto_Step::Finished_FIRST_DRAW);
        InfoController::GetInstance().setInstanceInfo(tutorial);
        auto all = Friends::all();
        helper = *std::ranges::find(*all, FriendStatus::NotFriend, [](auto& player) { return player->friendStatus; });
        asking = world.start([](Offer& self) -> Routine { co_await offerFriendship(self.helper, self.goOn); }(*this));
        world.run(1);
    }
};
} // namespace

TEST_F(SocialTest, APlayerIsChosenForAStage) {
    LobbySceneController::GetInstance().open("FriendDetailLayer", {{"map_id", 1}, {"missionThemeType", "Normal"}});
    world.run(3);
    shot("helpers");
    EXPECT_TRUE(world.tap("players/UI_FriendNode"));
    EXPECT_EQ(UserDefaultZManager::GetInstance().Load<std::string>("VistedMap", FileType::UserDefault), "1");
}

TEST_F(Offer, HeIsInvited) {
    shot("offer");
    world.tap("AddFriendPopup/confirmBtn");
    world.runUntil([&] { return !asking.running(); }, 5);
    EXPECT_FALSE(asking.running());
    EXPECT_TRUE(goOn);
    EXPECT_EQ(onServer(helper->accountId), FriendStatus::Invited);
}
