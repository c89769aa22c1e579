#include "server/GameServer.h"

#include "engine/base/Log.h"
#include "engine/data/MessagePack.h"
#include "engine/scene/World.h"
#include "game/core/DatabaseZManager.h"
#include "game/core/HashHelper.h"
#include "game/core/InfoController.h"
#include "game/core/ObjectExtensions.h"
#include "game/core/WholeFile.h"
#include "server/Certificate.h"
#include "server/Replies.h"
#include "server/Requests.h"

#include <boost/json/parse.hpp>
#include <boost/json/serialize.hpp>

#include <httplib.h>

#include <deque>
#include <mutex>
#include <thread>

namespace fs = std::filesystem;

namespace {
// The manifest's lists by the names that the client uses; each caller has names of its own.
struct ManifestList {
    std::string_view kind, name, otherName;
};
constexpr ManifestList manifestLists[] = {{"data", "dh", "data_db_hash_list"},
                                          {"text", "th", "text_zip_hash_list"},
                                          {"asset", "ah", "asset_bundle_hash_list"}};
} // namespace

struct GameServer::State {
    Options options;
    Certificate certificate;
    httplib::SSLServer secure;
    httplib::Server files;
    int securePort = 0, filePort = 0;
    std::thread secureThread, fileThread;

    std::mutex lock; // one request at a time: they share the accounts
    std::unique_ptr<World> world;
    std::unique_ptr<Rules> rules;
    std::unique_ptr<AccountStore> accounts;
    Dict manifest, versions;
    std::deque<Trouble> troubles;
    std::deque<std::pair<std::string, std::string>> answered; // the latest replies by what was asked

    explicit State(const Options& options)
        : options(options),
          certificate(options.data),
          secure(certificate.x509(), certificate.key()) {}

    // Runs on a thread of its own, since a new world becomes the current one of its thread.
    void load() {
        world = std::make_unique<World>();
        World::Use use(*world);
        manifest = boost::json::parse(readWholeFile(options.content / "manifest.json").value_or("")).as_object();
        DBFileNames names{options.content / "files", {}};
        for (auto& entry : manifest.at("data").as_array())
            names.tableNameToHash[std::string(entry.at("table_name").as_string())] = entry.at("hash").as_string();
        InfoController::GetInstance().setInstanceInfo(std::move(names));
        LocalSettingData settings;
        settings.setupLocalSettingData();
        InfoController::GetInstance().setInstanceInfo(std::move(settings));
        rules = std::make_unique<Rules>(options.content / "server");
        accounts = std::make_unique<AccountStore>(options.data / "accounts.sqlite");
        for (auto& list : manifestLists)
            versions[list.kind] =
                HashHelper::SHA1::getHashByString(boost::json::serialize(manifest.at(list.kind))).substr(0, 8);
        versions["sound"] = versions["asset"];
        versions["app_min"] = "1.0.0";
    }

    std::optional<Trouble> trouble() {
        std::lock_guard guard(lock);
        if (troubles.empty()) return {};
        auto next = troubles.front();
        troubles.pop_front();
        return next;
    }

    std::string answer(const Dict& fields);
    Dict sections(const Dict& wanted, std::optional<Account>& account, const std::string& device);
    void api(const httplib::Request& request, httplib::Response& response);
    void file(const httplib::Request& request, httplib::Response& response);
};

Dict GameServer::State::sections(const Dict& wanted, std::optional<Account>& account, const std::string& device) {
    Dict made;
    std::string host = "http://127.0.0.1:" + std::to_string(filePort) + "/";
    for (auto& [name, parameter] : wanted) {
        if (name == "lb") {
            if (parameter.is_object() && parameter.get_object().contains("yyy"))
                made[name] = {{"yyyy", accounts->newToken(accounts->ofDevice(device))}};
            else
                made[name] = {{"url", "https://127.0.0.1:" + std::to_string(securePort)},
                              {"lang", account ? account->language : "en"}};
            continue;
        }
        auto list = std::ranges::find_if(manifestLists,
                                         [&](auto& list) { return list.name == name || list.otherName == name; });
        if (list != std::end(manifestLists))
            made[list->name] = {{"url", host}, {"list", manifest.at(list->kind)}};
        else if (account)
            if (auto section = makeSection(name, *rules, *account, parameter)) made[name] = std::move(*section);
    }
    return made;
}

std::string GameServer::State::answer(const Dict& fields) {
    std::lock_guard guard(lock);
    World::Use use(*world);
    // An action that failed on its way is sent again unchanged: it gets the stored answer and isn't done twice.
    std::string asked = fields.contains("c") ? boost::json::serialize(fields) : "";
    for (auto& [known, reply] : answered)
        if (known == asked) return reply;

    std::optional<Account> account;
    RequestContext context{fields, *rules, *accounts, account, {}};
    Dict reply;
    try {
        if (std::string token = context.text("t"); !token.empty()) {
            account = accounts->byToken(token);
            if (!account) throw Refusal("[[popup_login_again]]", "100000");
            rules->pass(*account, std::time(nullptr));
        }
        answerRequest(context);
        reply = std::move(context.reply);
        if (fields.contains("i")) {
            Value wanted = context.json("i");
            if (!wanted.is_object()) throw Refusal("[[popup_error]]", "100003");
            reply["i"] = sections(wanted.get_object(), account, context.text("d"));
        }
        reply["suc"] = 1;
        reply["notice"] = Replies::notice(*rules, account.value_or(Account()));
        if (account) accounts->save(*account);
    } catch (const Refusal& refusal) {
        reply = {{"suc", 0}, {"err_code", refusal.code}, {"err_msg", refusal.what()}};
    } catch (const std::exception& error) {
        logWarning("a request can't be answered: {}", error.what());
        reply = {{"suc", 0}, {"err_code", "100003"}, {"err_msg", "[[popup_error]]"}};
    }
    reply["ts"] = std::time(nullptr);
    reply["ver"] = versions;
    std::string packed = encodeMessagePack(reply);
    if (reply["suc"] == 1 && !asked.empty()) {
        constexpr std::size_t remembered = 100;
        answered.emplace_front(std::move(asked), packed);
        if (answered.size() > remembered) answered.pop_back();
    }
    return packed;
}

void GameServer::State::api(const httplib::Request& request, httplib::Response& response) {
    auto next = trouble();
    if (next) std::this_thread::sleep_for(next->delay);
    if (next && next->httpStatus) {
        response.status = next->httpStatus;
        return;
    }
    if (next && !next->errorCode.empty()) {
        Dict reply{{"suc", 0},
                   {"err_code", next->errorCode},
                   {"err_msg", "[[popup_error]]"},
                   {"ts", std::time(nullptr)},
                   {"ver", versions}};
        response.set_content(encodeMessagePack(reply), "application/x-msgpack");
        return;
    }
    Dict fields;
    for (auto& [name, value] : request.params) fields[name] = value;
    for (auto& [name, part] : request.files) fields[name] = part.content; // long ones come in parts
    response.set_content(answer(fields), "application/x-msgpack");
}

void GameServer::State::file(const httplib::Request& request, httplib::Response& response) {
    std::string name = request.matches[1]; // 40 hexadecimal digits, so it stays in its folder
    auto found = readWholeFile(options.content / "files" / name);
    if (!found || found->empty()) {
        response.status = 404;
        return;
    }
    std::string& bytes = *found;
    auto next = trouble();
    if (next) std::this_thread::sleep_for(next->delay);
    if (next && next->httpStatus) {
        response.status = next->httpStatus;
        return;
    }
    if (next && next->damage) bytes[bytes.size() / 2] ^= 1;
    if (next && next->cut) {
        auto half = std::make_shared<std::string>(bytes.substr(0, bytes.size() / 2));
        response.set_content_provider(bytes.size(), "application/octet-stream",
                                      [half](std::size_t at, std::size_t, httplib::DataSink& sink) {
                                          if (at >= half->size()) return false;
                                          sink.write(half->data() + at, half->size() - at);
                                          return true;
                                      });
        return;
    }
    response.set_content(std::move(bytes), "application/octet-stream");
}

GameServer::GameServer(const Options& options) {
    fs::create_directories(options.data);
    _state = std::make_unique<State>(options);
    std::string failure;
    std::thread([&] {
        try {
            _state->load();
        } catch (const std::exception& error) {
            failure = error.what();
        }
    }).join();
    if (!failure.empty()) throw std::runtime_error("the game server can't start: " + failure);

    auto bind = [&](httplib::Server& server, int port) {
        server.set_keep_alive_timeout(1); // seconds; the game waits for it when it closes
        int bound = port ? (server.bind_to_port("127.0.0.1", port) ? port : -1) : server.bind_to_any_port("127.0.0.1");
        if (bound < 0) throw std::runtime_error("the game server finds no free port");
        return bound;
    };
    _state->secure.Post("/api.php", [this](auto& request, auto& response) { _state->api(request, response); });
    _state->files.Get("/([0-9a-f]{40})", [this](auto& request, auto& response) { _state->file(request, response); });
    _state->securePort = bind(_state->secure, options.port);
    _state->filePort = bind(_state->files, 0);
    _state->secureThread = std::thread([this] { _state->secure.listen_after_bind(); });
    _state->fileThread = std::thread([this] { _state->files.listen_after_bind(); });
    while (!_state->secure.is_running() || !_state->files.is_running()) std::this_thread::yield();
}

GameServer::~GameServer() {
    _state->secure.stop();
    _state->files.stop();
    _state->secureThread.join();
    _state->fileThread.join();
    std::thread([this] { _state->world.reset(); }).join();
}

std::string GameServer::address() const {
    return "https://127.0.0.1:" + std::to_string(_state->securePort);
}
std::string GameServer::fileAddress() const {
    return "http://127.0.0.1:" + std::to_string(_state->filePort);
}
fs::path GameServer::certificate() const {
    return _state->certificate.file();
}
void GameServer::next(Trouble trouble) {
    std::lock_guard guard(_state->lock);
    _state->troubles.push_back(std::move(trouble));
}
void GameServer::setVersion(std::string_view kind, std::string version) {
    std::lock_guard guard(_state->lock);
    _state->versions[kind] = std::move(version);
}
