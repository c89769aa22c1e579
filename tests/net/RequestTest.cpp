/*
 * Checks on plain values what surrounds a request: the envelope and its signature, the proof for a
 * device, the masked text for the log, and what a failure or an old version leads to. The last
 * test needs a World as well, since the access token is kept in files and tied to the id of the
 * device.
 */
#include "engine/device/Device.h"
#include "game/core/HashHelper.h"
#include "game/core/UserDefaultZManager.h"
#include "game/net/ReplyOutcome.h"
#include "game/net/RequestEnvelope.h"
#include "game/net/ServerConnection.h"

#include <boost/json/serialize.hpp>
#include <gtest/gtest.h>

TEST(RequestEnvelope, IsSignedOverItsPlainText) {
    Secrets secrets{.requestSalt = "salt", .requestTimeDifference = 1000000, .accessTokenTimeDifference = 3};
    Dict fields{{"c", "u"}, {"n", "Zoë \"Z\"\n𝄞/"}, {"m", 7}, {"i", {{"us", List()}}}};
    Dict envelope = requestEnvelope("dev", "tok", 1700000000, fields);
    EXPECT_EQ(boost::json::serialize(envelope.at("i")), R"("{\"us\":[]}")");
    EXPECT_EQ(
        requestSignature(envelope, secrets),
        HashHelper::SHA1::getHashByString(
            R"({d:dev,e:m,ts:1700000000,t:tok,c:u,n:Zo\u00eb \Z\\n\ud834\udd1e/,m:7,i:{\us\:[]}}1699000000salt)"));
    EXPECT_FALSE(requestEnvelope("dev", "", 1, {}).contains("t"));
    EXPECT_THROW(requestEnvelope("dev", "tok", 1, {{"t", 7}}), std::invalid_argument) << "it would log the player out";
    // Quotes are dropped here too, and the time is 10 - 3 = 7.
    EXPECT_EQ(deviceProof("KT/1 \"x\"", 10, "dev", secrets), HashHelper::SHA1::getHashByString("KT/1 x7dev"));
    EXPECT_EQ(describeRequest({{"t", "token"}, {"p", "word"}, {"k", "key"}, {"a", "l"}}),
              R"({"t":"***","p":"***","k":"***","a":"l"})");
}

TEST(ReplyOutcome, FollowsTheFailure) {
    using enum FailureOutcome;
    using enum RequestFailure::Kind;
    struct {
        RequestFailure failure;
        FailureOutcome handled, alone;
    } cases[] = {{{Refused, "100002", "busy"}, Handler, Message},
                 {{Unreadable, "", ""}, Handler, Message},
                 {{Lost, "", "lost"}, NoNetwork, NoNetwork},
                 {{Refused, "100000", ""}, LoginAgain, LoginAgain},
                 {{Refused, "100001", ""}, Maintenance, Maintenance}};
    // An ordinary refusal and an unreadable reply depend on the flag; in the other rows both
    // columns agree.
    for (auto& [failure, handled, alone] : cases) {
        EXPECT_EQ(outcomeOf(failure, true), handled) << failure.code;
        EXPECT_EQ(outcomeOf(failure, false), alone) << failure.code;
    }
    for (auto [version, than, older] : {std::tuple("1.1.9", "1.1.10", true),
                                        {"1.1.9", "1.1.9", false},
                                        {"1.1.9", "1.1.9.0", true},
                                        {"1.2", "1.1.9", false},
                                        {"2", "10", true}})
        EXPECT_EQ(isOlderVersion(version, than), older) << version << " " << than;
}

TEST(AccessToken, IsGoodOnItsOwnDeviceAlone) {
    World world;
    auto& files = UserDefaultZManager::GetInstance();
    files.Save(true, "7", FileType::MapCompletion);
    EXPECT_EQ(ServerConnection::accessToken(), "");
    EXPECT_TRUE(files.Load<bool>("7", FileType::MapCompletion)) << "an unreadable file says nothing of a device";
    ServerConnection::setAccessToken("token");
    EXPECT_EQ(ServerConnection::accessToken(), "token");
    // The token was saved under the former id, so reading it now yields nothing and takes the map
    // completion with it.
    world.service<Device>().id = "another";
    EXPECT_EQ(ServerConnection::accessToken(), "");
    EXPECT_FALSE(files.Load<bool>("7", FileType::MapCompletion));
}
