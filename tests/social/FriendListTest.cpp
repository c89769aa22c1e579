#include "game/features/social/FriendListLayer.h"
#include "tests/social/SocialTest.h"

#include <gtest/gtest.h>

TEST_F(SocialTest, Look) {
    open("FriendListLayer", FriendListLayer::FriendListLayerInfo());
    shot("friends");
    world.tap("tabs[1]");
    world.run(1);
    shot("requests");
    world.tap("tabs[2]");
    world.run(1);
    shot("invited");
    world.tap("filter");
    world.run(1);
    shot("filter");
    world.tap("PlayerFilter/confirmBtn");
    world.run(1);
    world.tap("tabs[1]");
    world.run(1);
    world.tap("confirmBtn");
    world.run(1);
    shot("answer");
}
TEST_F(SocialTest, Look2) {
    open("SearchFriendLayer");
    shot("search");
}
TEST_F(SocialTest, Look3) {
    open("InviteFriendLayer");
    shot("codes");
    world.tap("tabs[1]");
    world.run(1);
    shot("codes2");
    world.tap("tabs[2]");
    world.run(1);
    shot("codes3");
}
