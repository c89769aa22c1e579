#pragma once
#include "game/features/social/FriendRequests.h"
#include "tests/PlayerTest.h"

struct SocialTest : PlayerTest {
    SocialTest() { load(); }
    UserFriendList load() { // all whom the server knows, as after opening the friends
        auto players = answer(ActionFriendList({.randomUser = true}));
        InfoController::GetInstance().setInstanceInfo(*players);
        return *players;
    }
    template <class Result> std::optional<Result> answer(Request<Result> request) {
        auto asked = ServerConnection::GetInstance().ask(std::move(request));
        world.runUntil([&] { return !asked.run.running(); });
        return std::move(asked.answer->result);
    }
    int whoIs(FriendStatus status) {
        auto all = Friends::all();
        return (*std::ranges::find(*all, status, [](auto& player) { return player->friendStatus; }))->accountId;
    }
    FriendStatus onServer(int accountId) {
        return (*answer(ActionSearchFriendByAid(std::to_string(accountId))))->friendStatus;
    }
};
