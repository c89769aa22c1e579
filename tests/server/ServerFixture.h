#pragma once
#include "engine/base/Log.h"
#include "engine/data/MessagePack.h"
#include "game/core/DatabaseZManager.h"
#include "game/core/InfoController.h"
#include "game/net/RequestEnvelope.h"
#include "server/Account.h"
#include "server/GameServer.h"
#include "tests/TestFolder.h"

#include <boost/json/serialize.hpp>
#include <gtest/gtest.h>

#include <httplib.h>

// A server with the real content and a folder of its own, and a client that posts plain forms.
struct ServerTest : testing::Test {
    TestFolder data;
    std::unique_ptr<GameServer> server;
    Secrets secrets = Secrets::make(); // which its clients share
    std::string token, device = "device";
    std::int64_t time = 1;
    std::optional<int> zone = 8 * 60 * 60; // where he is; else that of the machine
    // LUCK=number tries how a test fares with other draws
    static inline unsigned luck = static_cast<unsigned>(std::stoi(std::getenv("LUCK") ? std::getenv("LUCK") : "1"));
    static inline bool clockStands = false; // so that draws alone decide

    ServerTest() { start(); }
    void start(std::chrono::seconds later = std::chrono::seconds(0)) { // than the morning
        server.reset();
        GameServer::Options options{PACKED_CONTENT, data, secrets};
        options.luck = luck;
        options.clockStands = clockStands;
        options.zone = zone;
        options.later = toMorning() + later;
        options.patience = 60; // a machine that stands still isn't a lost client
        server = std::make_unique<GameServer>(options);
    }
    // Whenever the tests run, it is the same Wednesday morning: all lands are open, and no day ends while they play
    // through hours.
    static std::chrono::seconds toMorning() {
        using namespace std::chrono;
        constexpr sys_seconds morning = sys_days(2033y / May / 17) + 17h; // UTC; the game's day begins at 16
        static const auto wait = morning - floor<std::chrono::seconds>(system_clock::now());
        return wait;
    }
    Dict ask(const Dict& fields) {
        httplib::Client client(server->address());
        client.set_ca_cert_path(server->certificate().c_str());
        client.set_tcp_nodelay(true);
        client.set_read_timeout(60); // a busy machine isn't a lost connection
        Dict envelope = requestEnvelope(device, token, time, fields);
        std::string signature = requestSignature(envelope, secrets), form = "zz=" + signature;
        envelope["ts"] = std::to_string(time++);
        for (auto& [name, value] : envelope)
            form += "&" + std::string(name) + "=" + httplib::detail::encode_query_param(std::string(value.as_string()));
        auto reply = client.Post("/api.php", {{"User-Agent", "test"}}, form, "application/x-www-form-urlencoded");
        if (!reply || reply->status != 200) return {};
        return decodeMessagePack(reply->body).as_object();
    }
    Dict join() { // as a new player past the tutorial
        token = ask({{"i", {{"lb", {{"yyy", deviceProof("test", time, "device", secrets)}}}}}})
                    .at("i")
                    .at("lb")
                    .at("yyyy")
                    .as_string();
        Dict joined = ask({{"c", "u"},
                           {"a", "t"},
                           {"n", "Tess"},
                           {"g", 1},
                           {"z", 3},
                           {"h", 1},
                           {"i", {{"us", List()}, {"uh", List()}, {"ut", List()}}}});
        server->change(token, [](Account& account) { account.credit = 3000, account.coin = 10000; }); // to try things
        return joined;
    }
    void useServedTables() { // as a client that starts now
        DBFileNames served = *InfoController::GetInstance().getInstanceInfo<DBFileNames>();
        Dict reply = ask({{"i", {{"dh", List()}}}});
        for (auto& entry : reply.at("i").at("dh").at("list").as_array())
            if (auto made = data / "files" / std::string(entry.at("hash").as_string()); std::filesystem::exists(made))
                served.tableNameToHash[std::string(entry.at("table_name").as_string())] = made;
        InfoController::GetInstance().setInstanceInfo(std::move(served));
    }
    Dict user() { return ask({{"i", {{"us", List()}}}}).at("i").at("us").as_object(); }
};
