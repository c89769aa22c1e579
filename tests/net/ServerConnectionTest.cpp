// The client's way to the server, against the real one.
#include "ConnectionFixture.h"

#include "game/core/InfoController.h"

namespace {
struct ServerConnectionTest : ConnectionTest {
    std::optional<Dict> reply;
    RequestFailure failure;

    void post(Dict fields) {
        reply.reset();
        failure = {};
        world.start(connection.post(ActionName::ACTION_GETINFO, std::move(fields), true, reply, failure));
        world.run(5);
    }
    void ask(Dict fields) {
        reply.reset();
        world.start(connection.postWithPopups(ActionName::ACTION_GETINFO, std::move(fields), true, reply));
        world.run(10);
    }
};
const Dict userWanted{{"i", {{"us", List()}}}};
} // namespace

TEST_F(ServerConnectionTest, BringsRepliesAndWhatTheyCarry) {
    post(userWanted);
    ASSERT_TRUE(reply);
    EXPECT_EQ(reply->at("i").at("us").at("name"), "Tess");
    EXPECT_TRUE(InfoController::GetInstance().getInstanceInfo<Notice>());
    EXPECT_FALSE(InfoController::GetInstance().getInstanceInfo<ContentVersions>()->data.empty());
    EXPECT_EQ(screen->covers, 1);
    EXPECT_FALSE(screen->up);
    post({{"c", "u"}, {"a", "n"}, {"n", std::string(600, 'x')}, {"i", {{"us", List()}}}}); // in parts
    ASSERT_TRUE(reply);
    EXPECT_EQ(reply->at("i").at("us").at("name").as_string().size(), 600u);
}

TEST_F(ServerConnectionTest, TriesOnceMoreAndThenSaysWhy) {
    server->next({.httpStatus = 500});
    post(userWanted);
    EXPECT_TRUE(reply) << "the second try";
    server->next({.errorCode = "100002"});
    server->next({.errorCode = "100002"});
    post(userWanted);
    EXPECT_TRUE(!reply && !failure.noNetwork && !failure.message.empty());
    EXPECT_EQ(screen->told, "");
    server->next({.httpStatus = 500});
    server->next({.httpStatus = 500});
    ask(userWanted);
    EXPECT_EQ(screen->told, "message ");
    EXPECT_FALSE(reply || screen->up);
}

TEST_F(ServerConnectionTest, SomeFailuresStartTheGameAnew) {
    for (auto [code, told] : {std::pair("100000", "message logOut "), {"100001", "message reload "}}) {
        screen->told.clear();
        server->next({.errorCode = code});
        server->next({.errorCode = code});
        post(userWanted);
        EXPECT_FALSE(reply);
        EXPECT_EQ(screen->told, told);
        EXPECT_FALSE(screen->up);
    }
    screen->told.clear();
    server->setVersion("app_min", "9.0");
    post(userWanted);
    EXPECT_EQ(screen->told, "message reload ");
}

TEST_F(ServerConnectionTest, QuietRequestsDisturbNobody) {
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
    post(userWanted);
    EXPECT_TRUE(!reply && failure.noNetwork);
    ask(userWanted);
    EXPECT_EQ(screen->told, "lost lostAgain lostAgain ");
}

TEST_F(ServerConnectionTest, ForeignKeysAreRefused) {
    connection.http.trust.pinnedKeys = {"sha256//AAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAA="};
    post(userWanted);
    EXPECT_TRUE(!reply && failure.noNetwork);
}

TEST_F(ServerConnectionTest, DamagedRepliesFailAndRefusalsNeedNothingElse) {
    httplib::Server other;
    std::string body;
    other.Post("/api.php", [&](auto&, auto& response) { response.set_content(body, "application/x-msgpack"); });
    other.set_keep_alive_max_count(1); // so that it stops at once
    int port = other.bind_to_any_port("127.0.0.1");
    std::thread thread([&] { other.listen_after_bind(); });
    connection.address = "http://127.0.0.1:" + std::to_string(port);
    const Dict versions{{"data", "1"}, {"text", "1"}, {"asset", "1"}, {"sound", "1"}, {"app_min", "1.0"}};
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
        std::optional<Value> result;
        Request<Value> request{ActionName::ACTION_GETINFO, {}, [](const Dict& reply) { return reply.at("i"); }};
        auto asking = world.start(connection.ask(std::move(request), result));
        world.run(10);
        EXPECT_EQ(screen->told, told) << sent;
        EXPECT_FALSE(result || screen->up);
    }
    other.stop();
    thread.join();
}
