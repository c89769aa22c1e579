/*
 * Follows the player who borrows somebody's hero for a stage, and the offer of friendship that
 * comes after the mission. Offer starts offerFriendship as a routine of the world, and its answer
 * lands in goOn: whether the player goes on or is back at the results. A confirmed offer ends in
 * an invitation on the server, and with a full list places have to be bought first.
 */
#include "engine/scene/Scenes.h"
#include "game/core/Texts.h"
#include "game/core/UserDefaultZManager.h"
#include "game/features/social/AddFriendLayer.h"
#include "game/features/social/AddFriendPopupController.h"
#include "game/features/social/FriendDetailLayer.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/ShopProduct.h"
#include "game/model/Tuto_Data.h"
#include "tests/social/SocialTest.h"

#include <gtest/gtest.h>

TEST_F(SocialTest, APlayerIsChosenForAStage) {
    auto& hub = LobbySceneController::GetInstance();
    hub.open("SearchFriendLayer");
    world.run(1);
    // Two refusals, for the first try and its repetition, so the screen ends up without helpers
    // and says so.
    server->next({.errorCode = "2000"});
    server->next({.errorCode = "2000"});
    Dict stage{{"map_id", 12}, {"missionThemeType", "Normal"}};
    hub.open("FriendDetailLayer", stage);
    world.run(8);
    press("GeneralPopup/okButton");
    EXPECT_TRUE(hub.isOpen("SearchFriendLayer")) << "without helpers it goes back";

    hub.open("FriendDetailLayer", stage);
    world.run(3);
    shot("helpers");
    press("players/UI_FriendNode");
    hub.open("FriendDetailLayer", stage);
    // The number 12 of the stage is kept as text.
    EXPECT_EQ(UserDefaultZManager::GetInstance().Load<std::string>("VistedMap", FileType::UserDefault), "12");
}

namespace {
struct Offer : SocialTest { // after a mission with somebody else's hero
    bool goOn = true;
    RoutineHandle asking;

    void finishFirstSummon() {
        Tuto_Data tutorial;
        tutorial.FinishTutor(Tuto_Step::Finished_FIRST_DRAW);
        InfoController::GetInstance().setInstanceInfo(tutorial);
    }
    void ask(std::shared_ptr<const UserFriend> helper) {
        finishFirstSummon();
        // Set back for every offer, since the one before may have left false.
        goOn = true;
        // The routine gets what it needs as parameters and captures nothing. A capture would live
        // in this local lambda, which is gone when ask returns, while the routine may still wait
        // for a tap. goOn is a member of the fixture and outlives it.
        auto run = [](std::shared_ptr<const UserFriend> helper, bool& goOn) -> Routine {
            goOn = co_await offerFriendship(helper);
        };
        asking = world.start(run(helper, goOn));
        world.run(1);
    }
    // Sets the limit to the present number of friends on both sides: in the player's copy, by
    // which the screen sees that the list is full, and in the server's account, so that both
    // agree.
    void fillPlaces() {
        User user = *User::current();
        user.friend_limit = Friends::count();
        InfoController::GetInstance().setInstanceInfo(user);
        change([&](Account& account) { account.friend_limit = user.friend_limit; });
    }
};
} // namespace

TEST_F(Offer, StrangersMayBeInvited) {
    ask(anybody(FriendStatus::Friend));
    EXPECT_FALSE(asking.running()) << "he is a friend already";
    auto stranger = anybody(FriendStatus::NotFriend);
    // Confirming has to come last. Once he is invited he is no stranger any more, and the other
    // two buttons could not be tried on him.
    for (auto [button, goesOn] : {std::pair("closeButton", false), {"cancelBtn", true}, {"confirmBtn", true}}) {
        ask(stranger);
        shot("offer");
        press("AddFriendPopup/" + std::string(button));
        EXPECT_FALSE(asking.running()) << button;
        EXPECT_EQ(goOn, goesOn) << button;
    }
    EXPECT_EQ(onServer(stranger->accountId), FriendStatus::Invited);
}

TEST_F(Offer, TheScreenOfItsOwnLeadsToTheLobby) {
    finishFirstSummon();
    int left = 0;
    // Stands in for the real scene and counts how often the game goes there.
    world.service<Scenes>().define("DownloadScene", [&](Object&) { ++left; });
    AddFriendLayer::AddFriendLayerInfo info;
    info.userFriend = anybody(FriendStatus::NotFriend);
    open("AddFriendLayer", info);
    press("AddFriendPopup/confirmBtn");
    EXPECT_TRUE(world.runUntil([&] { return left == 1; }, 5));
    EXPECT_EQ(onServer(info.userFriend->accountId), FriendStatus::Invited);
}

TEST_F(Offer, AFullListSellsPlacesFirst) {
    auto stranger = anybody(FriendStatus::NotFriend);
    fillPlaces();
    giveCredit(0);
    ask(stranger);
    press("AddFriendPopup/confirmBtn");
    shot("places");
    press("GeneralPopup/rightButton"); // yes, but there are no crystals
    EXPECT_EQ(world.text("GeneralPopup/textDesc"), filled(localised("[[popup_buy_zephra]]"), {"20"}));
    press("GeneralPopup/leftButton");
    EXPECT_FALSE(asking.running());
    // Without the purchase no invitation is sent, so the same stranger can be used again below.
    EXPECT_FALSE(goOn) << "back at the results";

    giveCredit(50);
    ask(stranger);
    press("AddFriendPopup/confirmBtn");
    press("GeneralPopup/rightButton");
    press("GeneralImagePopup/okButton");
    world.run(1);
    EXPECT_FALSE(asking.running());
    EXPECT_TRUE(goOn);
    // The place costs 20 of the 50 credits. The invitation follows the purchase without another
    // question.
    EXPECT_EQ(User::current()->credit, 30);
    EXPECT_EQ(onServer(stranger->accountId), FriendStatus::Invited);

    InfoController::GetInstance().resetInstanceInfo<ShopProductList>();
    // The purchase above has made room, so the list is filled again. With no products in the shop
    // the popup can only tell that the limit is reached.
    fillPlaces();
    ask(anybody(FriendStatus::NotFriend));
    press("AddFriendPopup/confirmBtn");
    EXPECT_EQ(world.text("GeneralPopup/textDesc"), localised("[[popup_reach_fd_limit]]"));
}
