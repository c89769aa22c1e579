/*
 * Compares the fields of account requests, as serialized JSON, with what the server is to receive,
 * above all that absent values are left out.
 */
#include "game/model/AccountRequests.h"

#include "game/core/UserDefaultZManager.h"

#include <boost/json/serialize.hpp>
#include <gtest/gtest.h>

TEST(AccountRequests, SendOnlyWhatThereIs) {
    World world;
    auto sent = [](const auto& request) { return boost::json::serialize(request.fields); };
    // The step travels as JSON inside a string, hence the escaped quotes around s.
    EXPECT_EQ(sent(ActionAddTrack(TrackType::User, 12)),
              R"({"c":"t","a":"a","x":"user_newbie_step","p":"{\"s\":12}"})");
    EXPECT_EQ(sent(ActionUpdateNotificationToken({}, "[1,2]", {})), R"({"c":"n","a":"n","y":"[1,2]"})");
    EXPECT_EQ(sent(ActionCreateUser({.facebookId = "7", .loginName = "anna", .password = "word"})),
              R"({"c":"u","a":"r","l":"","o":"anna","p":"word"})");
    // Without a password the login name is not sent either.
    EXPECT_FALSE(ActionLogin({.loginName = "anna"}).fields.contains("o"));

    // A token for the device itself is asked for only where nobody has ever logged out.
    auto wanted = [](bool tryGetT) {
        return std::string(ActionGetLoadBalancerInfo(tryGetT).fields.at("i").as_string());
    };
    EXPECT_NE(wanted(true).find("yyy"), std::string::npos);
    EXPECT_EQ(wanted(false), R"({"lb":[]})");
    // Saved last, because the flag also changes what later requests contain.
    UserDefaultZManager::GetInstance().Save(true, "global_logout_flag", FileType::GlobalDefault);
    EXPECT_EQ(wanted(true), R"({"lb":[]})");
}
