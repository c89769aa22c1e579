/*
 * Lets a test ask the server and read the reply in one line, as if the request were a plain
 * function call. The constructor fetches a friend list with random users, anybody() then picks
 * from the client's list, and onServer() asks the server for the same status, so that both sides
 * can be compared.
 */
#pragma once
#include "game/features/social/FriendRequests.h"
#include "game/model/User.h"
#include "tests/PlayerTest.h"

// A player who knows all players whom the server has
struct SocialTest : PlayerTest {
    SocialTest() { InfoController::GetInstance().setInstanceInfo(*answer(ActionFriendList({.randomUser = true}))); }

    template <class Result> std::optional<Result> answer(Request<Result> request) {
        auto asked = ServerConnection::GetInstance().ask(std::move(request));
        world.runUntil([&] { return !asked.running(); });
        world.run(0.5); // the overlay goes
        return asked.value().result;
    }
    // At least one player in the list must have this status.
    std::shared_ptr<const UserFriend> anybody(FriendStatus status) {
        auto all = Friends::all();
        return *std::ranges::find(*all, status, [](auto& player) { return player->friendStatus; });
    }
    FriendStatus onServer(int accountId) {
        return (*answer(ActionSearchFriendByAid(std::to_string(accountId))))->friendStatus;
    }
    void press(std::string_view path) {
        EXPECT_TRUE(world.tap(path)) << path;
        world.run(1);
    }
    void attempt(std::string_view path) { // which a popup may cover
        world.tap(path);
        world.run(1);
    }
    // Client and server each keep the credit, so both are set.
    void giveCredit(int credit) {
        User user = *User::current();
        user.credit = credit;
        InfoController::GetInstance().setInstanceInfo(user);
        change([credit](Account& account) { account.credit = credit; });
    }
};
