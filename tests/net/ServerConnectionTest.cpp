// The client's way to the server, against the real one.
#include "ConnectionFixture.h"

#include "game/core/InfoController.h"
#include "game/net/ActionName.h"

namespace {
using Kind = RequestFailure::Kind;

// post() uses send() and gets the failure back; ask() uses the connection's ask(), which also
// tells the player of it. Both run the world for a fixed time and then read the answer, so that
// time has to cover the second try.
struct ServerConnectionTest : ConnectionTest {
    static Request<Dict> request(Dict fields) {
        return {ActionName::ACTION_GETINFO, std::move(fields), [](const Dict& reply) { return reply; }};
    }
    Answer<Dict> post(Dict fields) { // for somebody who handles failures himself
        auto asked = connection.send(request(std::move(fields)));
        world.run(5);
        return asked.value();
    }
    Answer<Dict> ask(Dict fields, IfRefused ifRefused = IfRefused::Tell) {
        auto asked = connection.ask(request(std::move(fields)), ifRefused);
        world.run(10);
        return asked.value();
    }
};
const Dict userWanted{{"i", {{"us", List()}}}};
} // namespace

TEST_F(ServerConnectionTest, BringsRepliesAndWhatTheyCarry) {
    auto reply = post(userWanted);
    ASSERT_TRUE(reply);
    EXPECT_EQ(reply->at("i").at("us").at("name"), "Tess");
    // The request named only us, yet the notice and the content versions are expected in
    // InfoController as well.
    EXPECT_TRUE(InfoController::GetInstance().getInstanceInfo<Notice>());
    EXPECT_FALSE(InfoController::GetInstance().getInstanceInfo<ContentVersions>()->data.empty());
    EXPECT_EQ(screen->covers, 1);
    EXPECT_FALSE(screen->up);
    reply = post({{"c", "u"}, {"a", "n"}, {"n", std::string(600, 'x')}, {"i", {{"us", List()}}}}); // in parts
    ASSERT_TRUE(reply);
    EXPECT_EQ(reply->at("i").at("us").at("name").as_string().size(), 600u);
}

TEST_F(ServerConnectionTest, TriesOnceMoreAndThenSaysWhy) {
    // One trouble is used up by the first try, so the repetition meets a healthy server.
    server->next({.httpStatus = 500});
    EXPECT_TRUE(post(userWanted)) << "the second try";
    // A request is sent twice before it counts as failed, so the trouble has to be queued twice.
    auto fails = [this](GameServer::Trouble trouble) {
        server->next(trouble);
        server->next(trouble);
    };
    fails({.errorCode = "100002"});
    auto refused = post(userWanted);
    EXPECT_TRUE(!refused && refused.failure.kind == Kind::Refused && !refused.failure.message.empty());
    EXPECT_EQ(refused.failure.code, "100002");
    EXPECT_EQ(screen->told, "");
    fails({.httpStatus = 500});
    auto unreadable = ask(userWanted);
    EXPECT_TRUE(!unreadable && unreadable.failure.kind == Kind::Unreadable);
    fails({.errorCode = "100002"});
    EXPECT_TRUE(ask(userWanted, IfRefused::AskAgain)) << "the player wants it";
    // The text has gathered since the start: "message" comes from the unreadable reply above and
    // "again?" from this refusal, after which the next sending finds no trouble left.
    EXPECT_EQ(screen->told, "message again? ");
    EXPECT_FALSE(screen->up);
}

TEST_F(ServerConnectionTest, SomeFailuresStartTheGameAnew) {
    // The connection acts on these two codes itself, even for send(), which gave the refusal
    // 100002 back to its caller without a word.
    for (auto [code, told] : {std::pair("100000", "message logOut "), {"100001", "message reload "}}) {
        screen->told.clear();
        server->next({.errorCode = code});
        server->next({.errorCode = code});
        EXPECT_FALSE(post(userWanted));
        EXPECT_EQ(screen->told, told);
        EXPECT_FALSE(screen->up);
    }
    screen->told.clear();
    // The reply itself is fine here; the required version alone brings the reload.
    server->setVersion("app_min", "9.0");
    post(userWanted);
    EXPECT_EQ(screen->told, "message reload ");
}

TEST_F(ServerConnectionTest, ADeedIsDoneOnceHoweverOftenItIsSent) {
    int coin = static_cast<int>(user().at("coin").as_int64());
    // Sending this one object twice is one deed, while two objects with equal fields are two. Say
    // 1000 coins fall to 900 in the first loop: the price is 100, and the second loop must leave
    // 700. Had the first loop been charged twice, the price would come out as 200 and the second
    // loop would take 200 instead of the 400 expected.
    auto buy = request({{"c", "b"}, {"a", "b"}, {"p", 40}, {"q", 1}});
    for (int time = 0; time < 2; ++time) {
        auto asked = connection.send(buy);
        world.run(1);
        EXPECT_TRUE(asked.value());
    }
    int left = static_cast<int>(user().at("coin").as_int64()), price = coin - left;
    EXPECT_GT(price, 0);
    for (int time = 0; time < 2; ++time) connection.send(request({{"c", "b"}, {"a", "b"}, {"p", 40}, {"q", 1}}));
    world.run(1);
    EXPECT_EQ(left - user().at("coin").as_int64(), 2 * price) << "two wishes within a second";
}

TEST_F(ServerConnectionTest, LateRepliesOfAnotherAccountAreDropped) {
    bool parsed = false, waiterWentOn = false;
    // The delay keeps the reply under way while the token changes below. It then belongs to an
    // account that is no longer playing, so neither the parser nor the waiting routine may hear of
    // it.
    server->next({.delay = std::chrono::milliseconds(50)});
    auto asked = connection.ask({ActionName::ACTION_GETINFO, userWanted, [&](const Dict&) { parsed = true; }});
    world.start([](auto asked, bool& waiterWentOn) -> Routine {
        co_await asked;
        waiterWentOn = true;
    }(asked, waiterWentOn));
    ServerConnection::setAccessToken("another");
    world.run(5);
    EXPECT_FALSE(parsed || waiterWentOn || screen->up);
}

TEST_F(ServerConnectionTest, QuietRequestsDisturbNobody) {
    // The quiet request uses up two troubles with its two tries. The third is left for the direct
    // ask() below, whose code 100000 shows that there was no third try.
    for (auto* code : {"100001", "100001", "100000"}) server->next({.errorCode = code});
    connection.sendQuietly({ActionName::ACTION_ADD_TRACK, {{"c", "u"}, {"a", "n"}, {"n", "Tom"}}, {}});
    world.run(5);
    EXPECT_EQ(ServerTest::ask(userWanted).at("err_code"), "100000") << "both tries were refused before";
    connection.sendQuietly({ActionName::ACTION_ADD_TRACK, {{"c", "u"}, {"a", "n"}, {"n", "Tom"}}, {}});
    world.run(2);
    EXPECT_EQ(user().at("name"), "Tom");
    EXPECT_EQ(screen->told, "");
    EXPECT_EQ(screen->covers, 0);
}

TEST_F(ServerConnectionTest, ALostServerIsFoundAgain) {
    connection.address = "https://127.0.0.1:1";
    EXPECT_EQ(post(userWanted).failure.kind, Kind::Lost);
    ask(userWanted);
    EXPECT_EQ(screen->told, "lost lostAgain lostAgain ");
}

TEST_F(ServerConnectionTest, ForeignKeysAreRefused) {
    connection.http.trust.pinnedKeys = {"sha256//AAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAA="};
    // A key that doesn't match the pin counts as Lost, the same as a server that can't be reached.
    EXPECT_EQ(post(userWanted).failure.kind, Kind::Lost);
}

TEST_F(ServerConnectionTest, DamagedRepliesFailAndRefusalsNeedNothingElse) {
    httplib::Server other;
    std::string body;
    // The handler reads body by reference, so each case fills it before asking.
    other.Post("/api.php", [&](auto&, auto& response) { response.set_content(body, "application/x-msgpack"); });
    other.set_keep_alive_max_count(1); // so that it stops at once
    int port = other.bind_to_any_port("127.0.0.1");
    std::thread thread([&] { other.listen_after_bind(); });
    connection.address = "http://127.0.0.1:" + std::to_string(port);
    const Dict versions{{"data", "1"}, {"text", "1"}, {"asset", "1"}, {"sound", "1"}, {"app_min", "1.0"}};
    // The refusals carry neither versions nor time, and their code may be text or a number. The
    // others claim success but lack the versions, have a time that is no number, or lack the i
    // that the request's parser looks up.
    struct {
        Dict reply;
        const char* told;
    } cases[] = {{{{"suc", 0}, {"err_code", "100000"}}, "message logOut "},
                 {{{"suc", 0}, {"err_code", 100001}}, "message reload "},
                 {{{"suc", 1}}, "message "},
                 {{{"suc", 1}, {"ver", versions}, {"ts", "soon"}}, "message "},
                 {{{"suc", 1}, {"ver", versions}, {"ts", 5}}, "message "}}; // the parser finds nothing
    for (auto& [sent, told] : cases) {
        screen->told.clear();
        body = encodeMessagePack(sent);
        Request<Value> request{ActionName::ACTION_GETINFO, {}, [](const Dict& reply) { return reply.at("i"); }};
        auto asked = connection.ask(std::move(request));
        world.run(10);
        EXPECT_EQ(screen->told, told) << sent;
        EXPECT_FALSE(asked.value() || screen->up);
    }
    // stop() makes listen_after_bind() return; without it join() would wait for ever. The checks
    // above are EXPECTs, since an ASSERT would leave before the join, and destroying a joinable
    // std::thread ends the program.
    other.stop();
    thread.join();
}
