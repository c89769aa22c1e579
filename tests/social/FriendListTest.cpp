/*
 * Plays the friend screens as a player would, by taps and typing in a simulated world, and
 * compares the screen with the account that the server holds. FriendScreen opens the search and
 * puts the friend list on top of it, so most tests start with a loaded list. Answers queued with
 * server->next have to be queued before the tap that they should meet. The server's account is
 * edited with change, the player's own copy with setInstanceInfo, and several tests live from a
 * difference between the two. The tests built on SocialTest directly open their screens
 * themselves.
 */
#include "game/features/social/FriendListLayer.h"
#include "game/features/social/InviteFriendLayer.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/User.h"
#include "tests/social/SocialTest.h"

#include <gtest/gtest.h>

namespace {
struct FriendScreen : SocialTest {
    struct Messages : ConnectionScreen { // what the player is told, and whether the game starts anew
        // Comes back with an empty routine, so whoever shows the message waits for no tap. A later
        // text replaces the earlier one.
        Routine showMessage(std::string text) override {
            told = text;
            return {};
        }
        // Counted and not carried out, so the scene stays as it is and the test can go on looking
        // at it.
        void reloadGame() override { ++reloads; }
        std::string told;
        int reloads = 0;
    };
    LobbySceneController& hub = LobbySceneController::GetInstance();
    FriendScreen() {
        hub.open("SearchFriendLayer"); // to which Back leads
        world.run(1);
        hub.push("FriendListLayer");
        world.run(3);
    }
    // Those that the window shows
    std::vector<int> rows(std::string_view page) {
        std::vector<int> ids;
        // A long list has rows for its window alone, so this can be a part of the page. The ids
        // come in the order in which the rows are found, which the tests take for the order on the
        // screen.
        for (auto* row : world.at(page).componentsBelow<UI_FriendListNode>())
            ids.push_back(row->userFriend()->accountId);
        return ids;
    }
};
} // namespace

TEST_F(FriendScreen, ThreeFriendsAreRemovedInARow) {
    shot("friends");
    auto before = rows("pages[0]");
    int friends = Friends::count();
    ASSERT_EQ(world.text("friendAmountLabel"), fmt::format("{}/20", friends));
    // The next answer is held back for 50 ms, so that the server doesn't reply at once.
    server->next({.delay = std::chrono::milliseconds(50)});
    for (int i = 0; i < 3; ++i) {
        // It is the first row's button in every round: the next friend has moved up by then, so
        // the rounds remove before[0], before[1] and before[2].
        EXPECT_TRUE(world.tap("pages[0]/leaveBtn"));
        world.run(0.5);
        if (i == 0) shot("removing");
        EXPECT_TRUE(world.tap("GeneralPopup/rightButton"));
        world.run(0.5);
    }
    // The count falls and the limit stays: "10/20" would become "7/20".
    EXPECT_EQ(world.text("friendAmountLabel"), fmt::format("{}/20", friends - 3));
    auto left = rows("pages[0]");
    // What was fourth is first now. The three-iterator form reads before.size() - 3 entries of
    // left, so left has to be at least that long. It may be longer, as rows from further down can
    // move into the window.
    EXPECT_TRUE(std::equal(before.begin() + 3, before.end(), left.begin()));
    hub.back();
    EXPECT_TRUE(world.runUntil([&] { return hub.isOpen("SearchFriendLayer"); }, 5));
    // The label and the rows show the player's copy. This asks the server's account for the same
    // three players, so a removal that changed the screen alone would be noticed.
    for (int i = 0; i < 3; ++i) EXPECT_EQ(onServer(before[static_cast<std::size_t>(i)]), FriendStatus::NotFriend);
}

TEST_F(FriendScreen, ARefusedListCanBeAskedForAgain) {
    hub.back();
    world.run(1);
    // The refusals have to reach the player as popups here, because the test answers them by
    // tapping GeneralPopup.
    ServerConnection::GetInstance().screen = std::make_unique<ConnectionPopups>();
    // The fixture has loaded the list already. It is forgotten here so that opening the screen has
    // to ask for it, and the request meets the refusals.
    InfoController::GetInstance().resetInstanceInfo<UserFriendList>();
    auto openRefused = [this](const char* answer) {
        // Two refusals use up the first try and its repetition. After a single one the repetition
        // would succeed and no popup would come. The six seconds below leave time for both.
        for (int i = 0; i < 2; ++i) server->next({.errorCode = "2000"}); // once more by itself
        hub.push("FriendListLayer");
        world.run(6);
        press(answer);
        world.run(2);
    };
    openRefused("GeneralPopup/leftButton"); // not now
    EXPECT_EQ(world.text("pages[0]/emptyLabel"), localised("[[message_no_friends]]"));
    EXPECT_TRUE(world.tap("findButton"));
    world.run(1);
    // Now the player wants another try. Both refusals are spent by then, so this third request
    // brings the real list.
    openRefused("GeneralPopup/rightButton");
    EXPECT_FALSE(rows("pages[0]").empty());
}

TEST_F(FriendScreen, LongListsHaveRowsForTheirWindowOnly) {
    UserFriendList many;
    for (int i = 0; i < 500; ++i) {
        // A copy for each entry: the list holds shared pointers, so one object put in 500 times
        // would have the same number everywhere.
        auto player = std::make_shared<UserFriend>(*anybody(FriendStatus::Friend));
        player->accountId = i;
        // Falls from 1000 for number 0 to 501 for number 499. Those seen last come first, so the
        // order of the rows is the order of the numbers.
        player->lastActiveTs = 1000 - i;
        many.push_back(player);
    }
    InfoController::GetInstance().setInstanceInfo(many);
    world.run(1);
    EXPECT_LT(rows("pages[0]").size(), 12u); // tall phones show more
    EXPECT_EQ(rows("pages[0]").front(), 0);
    // Progress 1 is the lower end of the list, where the last row has to be number 499.
    world.at("pages[0]").component<RecordList>()->view->setProgress({0, 1});
    world.run(1);
    shot("lastFriend");
    EXPECT_EQ(rows("pages[0]").back(), 499);
    EXPECT_LT(rows("pages[0]").size(), 24u);

    // The view still stands at the end of 500 rows when the list shrinks to two. If it kept that
    // place, it would look far below both of them.
    InfoController::GetInstance().setInstanceInfo(UserFriendList{many[0], many[1]});
    world.run(1);
    EXPECT_EQ(rows("pages[0]"), (std::vector{0, 1})) << "a list that becomes short is back at its top";
}

TEST_F(FriendScreen, ARefusedRemovalStartsTheGameAnew) {
    auto* messages = new Messages;
    // The connection owns the object from here on. The plain pointer serves for reading only and
    // is good as long as this screen isn't replaced.
    ServerConnection::GetInstance().screen.reset(messages);
    int gone = rows("pages[0]")[0];
    // Taken out of the server's account only. The player's list still shows the row, so its button
    // sends a removal that the server has to refuse.
    change([gone](Account& account) { account.friends.erase(gone); }); // the other one was faster
    press("pages[0]/leaveBtn");
    press("GeneralPopup/rightButton");
    world.run(5);
    EXPECT_FALSE(messages->told.empty());
    EXPECT_EQ(messages->reloads, 1);
}

TEST_F(FriendScreen, RequestsAreAnswered) {
    press("tabs[1]");
    shot("requests");
    auto asking = rows("pages[1]");
    // One request is accepted in the popup, one is refused there and one is accepted by a direct
    // call, so three are needed.
    ASSERT_GE(asking.size(), 3u);
    press("pages[1]/confirmBtn");
    shot("answer");
    press("FriendRequestConfirmLayer/confirmBtn");
    world.run(1);
    ASSERT_TRUE(hub.isOpen("FriendListLayer"));
    EXPECT_EQ(onServer(asking[0]), FriendStatus::Friend);
    // The accepted one has left and the rest kept their order. This compares the whole tab, so all
    // requests have to fit into the window.
    EXPECT_EQ(rows("pages[1]"), std::vector(asking.begin() + 1, asking.end())) << "still on the requests' tab";
    // The first row belongs to asking[1] now, since asking[0] has gone to the friends.
    press("pages[1]/confirmBtn");
    press("FriendRequestConfirmLayer/cancelBtn");
    EXPECT_EQ(onServer(asking[1]), FriendStatus::NotFriend);
    // Goes past the popup and calls the layer's handler with the number alone.
    world.at("FriendListLayer").component<FriendListLayer>()->onAcceptFriendRequest(asking[2]);
    world.run(1);
    // Unlike onServer above, this looks at the player's own copy, which must have learned of both
    // ways of accepting.
    for (int accepted : {asking[0], asking[2]}) EXPECT_EQ(Friends::statusOf(accepted), FriendStatus::Friend);
}

TEST_F(FriendScreen, AnInvitationIsTakenBackAndAPlaceIsBought) {
    giveCredit(100);
    int invited = anybody(FriendStatus::NotFriend)->accountId;
    // Sent through the connection and not through a screen. The list is open already and must
    // still show the new invitation in its third tab.
    ServerConnection::GetInstance().ask(ActionInviteFriend(invited));
    world.run(1);
    press("tabs[2]");
    shot("invited");
    ASSERT_EQ(rows("pages[2]"), std::vector{invited});
    press("pages[2]/leaveBtn");
    press("GeneralPopup/rightButton");
    EXPECT_TRUE(world.at("pages[2]").componentsBelow<UI_FriendListNode>().empty());
    EXPECT_EQ(onServer(invited), FriendStatus::NotFriend);

    press("addButton");
    press("GeneralPopup/rightButton");
    // One purchase adds five places, from 20 to 25, and takes 20 of the 100 credits, which leaves
    // 80.
    EXPECT_TRUE(world.text("friendAmountLabel").ends_with("/25"));
    EXPECT_EQ(User::current()->credit, 80);
}

TEST_F(FriendScreen, WhoIsInvitedComesWhenThereIsAPlace) {
    giveCredit(100);
    int friends = Friends::count();
    // With F friends at the start the limit is F + 1, so of three invited players one finds a
    // place and two have to wait.
    change([&](Account& account) { account.friend_limit = friends + 1; });
    auto invite = [&] {
        // The player is looked up anew by his status in each call. The counts below rely on three
        // calls reaching three different people.
        auto asked =
            ServerConnection::GetInstance().ask(ActionInviteFriend(anybody(FriendStatus::NotFriend)->accountId));
        world.runUntil([&] { return !asked.running(); });
        world.run(0.5);
        // A request that was refused ends without a value, so this is false for it.
        return bool(asked.value());
    };
    for (int i = 0; i < 3; ++i) EXPECT_TRUE(invite());
    later(std::chrono::minutes(2));
    hub.back();
    world.run(1);
    hub.push("FriendListLayer");
    world.run(3);
    press("tabs[2]");
    // Once two minutes have passed one of the three is a friend, which fills the limit of F + 1,
    // and two are still waiting.
    EXPECT_EQ(rows("pages[2]").size(), 2u);
    EXPECT_EQ(Friends::count(), friends + 1);

    auto* messages = new Messages;
    std::unique_ptr<ConnectionScreen> popups(messages);
    // The swap keeps the popups in the local pointer, because the purchase at the end needs them
    // again. After the second swap that pointer owns the Messages object until the test ends.
    std::swap(ServerConnection::GetInstance().screen, popups);
    EXPECT_FALSE(invite());
    EXPECT_EQ(messages->told, localised("[[error_friends_full]]"));
    change([&](Account& account) {
        account.friend_limit = LocalSettingData::current()->maxFriendLimit;
        // The index operator creates the entries that aren't there yet, so numbers 1 up to the
        // limit all count as friends.
        for (int id = 1; id <= account.friend_limit; ++id) account.friends[id].status = 1;
    });
    EXPECT_FALSE(invite());
    EXPECT_EQ(messages->told, localised("[[popup_reach_fd_limit]]")) << "the shop has no more";
    change([&](Account& account) {
        account.friend_limit = friends + 1;
        // Takes the invented friends out again. It reaches as far as number 100, so the highest
        // limit may not be above that, and a real player with such a low number would go as well.
        for (int id = 1; id <= 100; ++id) account.friends.erase(id);
    });
    std::swap(ServerConnection::GetInstance().screen, popups);

    press("addButton");
    press("GeneralPopup/rightButton");
    press("okButton");
    EXPECT_TRUE(rows("pages[2]").empty());
    // The purchase raises F + 1 places to F + 6. The two who were waiting come in, which makes F +
    // 1 + 2 = F + 3 friends.
    EXPECT_EQ(world.text("friendAmountLabel"), fmt::format("{}/{}", friends + 3, friends + 6));
}

// Marks that colour texts are only letters there.
TEST_F(FriendScreen, NamesAreShownAsTyped) {
    addSystemFonts(world.service<Fonts>());
    UserFriendList players;
    for (auto& known : *Friends::all()) {
        // The known players stay untouched, the new name goes into copies.
        auto player = std::make_shared<UserFriend>(*known);
        player->userName = "[-]";
        players.push_back(player);
    }
    InfoController::GetInstance().setInstanceInfo(players);
    world.run(1);
    // The label must hold the name with something around it that keeps "[-]" from being read as a
    // mark. Stripped and set again, the bare "[-]" is taken for a mark and takes no room, so the
    // text gets narrower. If the width stayed the same, the name wasn't drawn before either. The
    // label is changed by this, so look at it for other things first.
    auto check = [this](std::string_view path) {
        auto& label = *world.at(path).component<Label>();
        EXPECT_NE(withoutMarkUp(label.text()), label.text());
        float width = label.textSize().x;
        label.setText(withoutMarkUp(label.text()));
        EXPECT_LT(label.textSize().x, width) << path;
    };
    check("pages[0]/userNameLabel");
    press("pages[0]/leaveBtn");
    EXPECT_TRUE(withoutMarkUp(world.text("GeneralPopup/textDesc")).ends_with("[-]?"));
    press("GeneralPopup/leftButton");
    for (auto* screen : {"FriendRequestConfirmLayer", "InviteSingleFriendLayer"}) {
        hub.push(screen, {{"userFriend", toValue(*players[0])}});
        world.run(1);
        check(fmt::format("{}/descriptionLabel", screen));
        hub.back();
        world.run(1);
    }
}

TEST_F(FriendScreen, TheFilterIsKeptForAllTabs) {
    press("FriendListLayer/filter");
    shot("filter");
    press("PlayerFilter/elementCheckBoxes[1]");
    press("PlayerFilter/sortOptions[9]");
    press("PlayerFilter/confirmBtn");
    // Higher than the levels of the players, so the first row passes and each further one is
    // compared with the row above it.
    int last = 1000;
    for (auto* row : world.at("pages[0]").componentsBelow<UI_FriendListNode>()) {
        // Every row shown needs a hero here, or this would follow a null pointer.
        EXPECT_NE(row->userFriend()->userHero->heroData->real_element, Element::Water);
        EXPECT_LE(row->userFriend()->userLevel, last);
        last = row->userFriend()->userLevel;
    }
}

TEST_F(FriendScreen, APlayerIsFoundByHisNumber) {
    hub.back();
    world.run(1);
    shot("search");
    auto id = [&](FriendStatus status) { return std::to_string(anybody(status)->accountId); };
    // The player's own number is answered like an empty field. The popup of each case is closed
    // before the next number is typed.
    std::pair<std::string, std::string> cases[] = {
        {"", "[[popup_fill_in_friend_id]]"},
        {std::to_string(User::current()->account_id), "[[popup_fill_in_friend_id]]"},
        {"77", "[[popup_id_not_found]]"},
        {id(FriendStatus::Friend), "[[message_already_friends]]"}};
    for (auto& [number, told] : cases) {
        world.type("searchAccountId", number);
        press("searchButton");
        EXPECT_EQ(world.text("GeneralPopup/textDesc"), localised(told)) << number;
        press("GeneralPopup/okButton");
    }
    // Both failures fall on the search for the stranger, the first try and its repetition. The
    // second number is found without a detour.
    server->next({.httpStatus = 500});
    server->next({.httpStatus = 500});
    // Both numbers are taken before the loop, because confirming changes the status by which they
    // are looked up.
    std::string stranger = id(FriendStatus::NotFriend), asking = id(FriendStatus::Being_invited);
    for (auto& number : {stranger, asking}) { // whoever has asked already is a friend at once
        world.type("searchAccountId", number);
        EXPECT_TRUE(world.tap("searchButton"));
        world.run(8);
        if (!hub.isOpen("FriendRequestConfirmLayer")) { // a failed search can be tried again
            press("okButton");
            // The number is still in the field after the failure, so the search button alone is
            // enough for another try.
            EXPECT_EQ(world.at("searchAccountId").component<InputField>()->text(), number);
            press("searchButton");
        }
        press("FriendRequestConfirmLayer/confirmBtn");
        ASSERT_TRUE(hub.isOpen("SearchFriendLayer"));
    }
    EXPECT_EQ(onServer(std::stoi(stranger)), FriendStatus::Invited);
    EXPECT_EQ(Friends::statusOf(std::stoi(asking)), FriendStatus::Friend);
}

TEST_F(FriendScreen, TheSingleInvitationClosesOnceItIsSent) {
    auto stranger = anybody(FriendStatus::NotFriend);
    hub.push("InviteSingleFriendLayer", {{"userFriend", toValue(*stranger)}});
    world.run(1);
    press("InviteSingleFriendLayer/confirmBtn");
    // The invitation was pushed on top of the list, so closing it uncovers the list again.
    EXPECT_TRUE(hub.isOpen("FriendListLayer"));
    EXPECT_EQ(onServer(stranger->accountId), FriendStatus::Invited);
}

TEST_F(SocialTest, CodesSurviveEveryMishap) {
    everyMishap([this] {
        later(std::chrono::minutes(1)); // the same code in the same second would be the same request
        LobbySceneController::GetInstance().open("InviteFriendLayer");
        world.run(1);
        attempt("tabs[2]");
        world.type("redeemCode", "LUCKYSEVEN");
        attempt("redeemPage/okRedeem");
    });
}

TEST_F(SocialTest, CodesBringGifts) {
    LobbySceneController::GetInstance().open("InviteFriendLayer");
    world.run(1);
    shot("codes");
    press("tabs[2]");
    shot("redeem");
    press("redeemPage/okRedeem");
    EXPECT_EQ(world.text("GeneralPopup/textDesc"), localised("[[popup_fill_redeem_code]]"));
    press("GeneralPopup/okButton");
    int credit = User::current()->credit;
    world.type("redeemCode", "LUCKYSEVEN");
    press("redeemPage/okRedeem");
    // The code is worth 77 credits, counted from what the player had just before.
    EXPECT_EQ(User::current()->credit, credit + 77);
    press("GeneralPopup/okButton");

    press("tabs[1]");
    world.type("referralCode", User::current()->referral_code);
    press("referralPage/okReferral");
    world.run(5);
    press("GeneralPopup/okButton"); // his own code doesn't count
    EXPECT_EQ(world.at("referralCode").component<InputField>()->text(), User::current()->referral_code);
    // Changed in the player's copy only. The open screen has to follow at once: the second tab
    // goes, referPage appears and the third tab moves.
    User referred = *User::current();
    referred.referred = 1;
    InfoController::GetInstance().setInstanceInfo(referred);
    world.run(1);
    EXPECT_FALSE(world.shows("tabs[1]"));
    EXPECT_TRUE(world.shows("referPage"));
    EXPECT_NEAR(world.at("tabs[2]").position().x, -163, 1);
}

TEST_F(SocialTest, FriendshipsSurviveEveryMishap) {
    everyMishap([this] {
        auto& hub = LobbySceneController::GetInstance();
        // The search has to lie under the list, because hub.back() below leads to it and the
        // number is typed there.
        hub.open("SearchFriendLayer");
        world.run(1);
        hub.push("FriendListLayer");
        world.run(2);
        attempt("pages[0]/leaveBtn");
        attempt("GeneralPopup/rightButton");
        attempt("tabs[1]");
        attempt("pages[1]/confirmBtn");
        attempt("FriendRequestConfirmLayer/confirmBtn");
        hub.back();
        world.run(1);
        // Looked up in every run, since an earlier run may have invited the one who was found
        // before.
        world.type("searchAccountId", std::to_string(anybody(FriendStatus::NotFriend)->accountId));
        attempt("searchButton");
        attempt("FriendRequestConfirmLayer/confirmBtn");
    });
}
