#include "server/GameServer.h"

#include "engine/base/Log.h"
#include "engine/data/MessagePack.h"
#include "engine/scene/World.h"
#include "game/core/DatabaseZManager.h"
#include "game/core/DateTimeHelper.h"
#include "game/core/HashHelper.h"
#include "game/core/InfoController.h"
#include "game/core/ObjectExtensions.h"
#include "game/core/WholeFile.h"
#include "game/net/RequestEnvelope.h"
#include "server/Certificate.h"
#include "server/Replies.h"
#include "server/Requests.h"
#include "server/SignedForm.h"
#include "server/TurningTables.h"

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

// What the device's zone adds to UTC, in seconds, without summer time: each day has 24 hours.
int zoneHere() {
    tzset(); // he may have travelled since it was last asked for
    auto in = [](std::time_t time) {
        std::tm local{};
        localtime_r(&time, &local);
        return static_cast<int>(local.tm_gmtoff);
    };
    return std::min(in(Rules::firstDate), in(Rules::firstDate + 182 * DateTimeHelper::day)); // in January and July
}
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
    DBFileNames packedTables;
    std::optional<TimeWindow> tablesRight;
    int zone = 0;            // where the player is
    std::int64_t latest = 0; // time that can be right, and when it was read
    std::chrono::steady_clock::time_point latestRead = std::chrono::steady_clock::now();
    std::deque<Trouble> troubles;
    std::optional<Trouble> troubleOfEach;
    std::map<std::string, int> tries; // that had it, by kind

    explicit State(const Options& options)
        : options(options),
          certificate(options.data),
          secure(certificate.x509(), certificate.key()) {}
    // Not on the game's thread, whose own world would cease to be the current one
    ~State() {
        std::thread([this] { world.reset(); }).join();
    }

    // Runs on a thread of its own, since a new world becomes the current one of its thread.
    void load() {
        world = std::make_unique<World>();
        World::Use use(*world);
        if (!options.clockStands) world->clock.followDevice();
        manifest = boost::json::parse(readWholeFile(options.content / "manifest.json").value_or("")).as_object();
        packedTables.folder = options.content / "files";
        for (auto& entry : manifest.at("data").as_array())
            packedTables.tableNameToHash[std::string(entry.at("table_name").as_string())] =
                entry.at("hash").as_string();
        zone = options.zone.value_or(zoneHere());
        accounts = std::make_unique<AccountStore>(options.data / "accounts.sqlite");
        accounts->language = options.language;
        auto first = accounts->byId(1);
        accounts->zone = first ? first->zone : zone;
        readTables(packedTables);
        rules = std::make_unique<Rules>(options.content / "server");
        rules->richPlayers = options.richPlayers;
        if (options.luck) rules->setLuck(options.luck);
        for (auto& list : manifestLists) nameVersion(list.kind);
        versions["sound"] = versions["asset"];
        versions["app_min"] = "1.0.0";
        fs::remove_all(madeFiles());
        // Later than all requests before: an equal one in the same second would be taken for a repeat.
        latest = std::max(Rules::firstDate - 365 * DateTimeHelper::day, accounts->lastVisit() + 1);
        readClock();
        turnTables();
    }
    // On a device that has lost the date, time goes on evenly from when it was last known.
    void readClock() {
        auto steady = std::chrono::steady_clock::now();
        auto date = DateTimeHelper::getDeviceTimeStamp() + options.later.count();
        if (date < Rules::firstDate)
            date = latest + std::chrono::floor<std::chrono::seconds>(steady - latestRead).count();
        else
            latest = date, latestRead = steady;
        DateTimeHelper::setLocalServerTime(date);
    }
    void readTables(const DBFileNames& names) const {
        InfoController::GetInstance().setInstanceInfo(names);
        LocalSettingData settings;
        settings.setupLocalSettingData();
        // Lands open on the weekdays of where he is. The day begins anew at midnight where he began to play: whoever
        // travels has none twice, and misses none.
        settings.timeZone = zone;
        settings.timestampOffsetDailyReset = accounts->zone;
        InfoController::GetInstance().setInstanceInfo(std::move(settings));
    }
    void nameVersion(std::string_view kind) {
        versions[kind] = HashHelper::SHA1::getHashByString(boost::json::serialize(manifest.at(kind))).substr(0, 8);
    }
    fs::path madeFiles() const { return options.data / "files"; }

    // When something begins anew, clients hear of other data, and fetch it when they start the next time.
    void turnTables() {
        auto now = DateTimeHelper::getCurrentTimeStamp();
        if (tablesRight && tablesRight->contains(now)) return;
        auto tables = TurningTables::make(*rules, packedTables, options.content / "pages", madeFiles(), now);
        tablesRight = tables.right;
        DBFileNames names = packedTables;
        for (auto& entry : manifest.at("data").as_array())
            if (auto made = tables.files.find(std::string(entry.at("table_name").as_string()));
                made != tables.files.end()) {
                auto file = fs::absolute(madeFiles() / made->second);
                entry.at("hash") = made->second;
                entry.at("size") = fs::file_size(file);
                names.tableNameToHash[made->first] = file; // an absolute path, so it leaves the folder of the others
            }
        nameVersion("data");
        readTables(names); // the server itself judges by them
        rules->turnBonuses(now);
    }
    // Whoever wakes his machine elsewhere has the weekdays of that place as soon as the game fetches tables again.
    void findPlayer() {
        int here = options.zone.value_or(zoneHere());
        if (std::exchange(zone, here) == here) return;
        readTables(packedTables);
        tablesRight.reset();
        turnTables();
    }

    std::optional<Trouble> trouble(const std::string& kind = {}) {
        std::lock_guard guard(lock);
        if (troubleOfEach && !kind.empty() && tries[kind]++ < 2) return troubleOfEach;
        if (troubles.empty()) return {};
        auto next = troubles.front();
        troubles.pop_front();
        return next;
    }

    std::string answer(const Dict& fields, const std::string& userAgent);
    std::string refusal(const std::string& code, const std::string& message);
    Dict sections(const Dict& wanted, std::optional<Account>& account, const RequestContext& context,
                  const std::string& userAgent);
    void api(const httplib::Request& request, httplib::Response& response, const httplib::ContentReader& content);
    void file(const httplib::Request& request, httplib::Response& response);
};

Dict GameServer::State::sections(const Dict& wanted, std::optional<Account>& account, const RequestContext& context,
                                 const std::string& userAgent) {
    Dict made = objectAt(context.reply, "i"); // what the action has told already
    std::string host = "http://127.0.0.1:" + std::to_string(filePort) + "/";
    for (auto& [name, parameter] : wanted) {
        if (made.contains(name)) continue;
        if (name == "lb") {
            std::string device = context.text("d");
            if (auto proof = textAt(parameter.is_object() ? parameter.get_object() : Dict(), "yyy")) {
                auto time = ObjectExtensions::ToInt64(Value(context.text("ts")));
                bool right = *proof == deviceProof(userAgent, time, device, options.secrets);
                if (!right || device.empty()) throw Refusal("[[popup_error]]"); // many accounts have none
                made[name] = {{"yyyy", accounts->newToken(accounts->ofDevice(device))}};
            } else
                made[name] = {{"url", "https://127.0.0.1:" + std::to_string(securePort)},
                              {"lang", account ? account->language : options.language}};
            continue;
        }
        auto list = std::ranges::find_if(manifestLists,
                                         [&](auto& list) { return list.name == name || list.otherName == name; });
        if (list != std::end(manifestLists)) {
            Dict section{{"url", host}, {"list", manifest.at(list->kind)}};
            if (list->kind == "asset")
                for (auto& [package, entry] : manifest.at("packages").as_object()) section[package] = entry;
            made[list->name] = std::move(section);
        } else if (account)
            if (auto section = makeSection(name, *rules, *account, parameter)) made[name] = std::move(*section);
    }
    // Clients ask for the login bonus alone, and hear of the lucky draw with it.
    if (account && wanted.contains("ub"))
        if (auto draw = makeSection("ul", *rules, *account, {})) made["ul"] = std::move(*draw);
    return made;
}

std::string GameServer::State::refusal(const std::string& code, const std::string& message) {
    return encodeMessagePack(Dict{{"suc", 0},
                                  {"err_code", code},
                                  {"err_msg", message},
                                  {"ts", DateTimeHelper::getCurrentTimeStamp()},
                                  {"ver", versions}});
}

std::string GameServer::State::answer(const Dict& fields, const std::string& userAgent) {
    std::lock_guard guard(lock);
    World::Use use(*world);
    // An action that failed on its way is sent again unchanged: it gets the stored answer and isn't done twice. An
    // order costs nothing, but two payments need two of them, even within a second.
    bool isOrder = textAt(fields, "c") == "p" && textAt(fields, "a") == "p";
    std::string asked = fields.contains("c") && !isOrder
                            ? HashHelper::SHA1::getHashByString(boost::json::serialize(fields))
                            : std::string();
    try {
        readClock();
        turnTables();
        if (!isSigned(fields, options.secrets)) throw Refusal("[[popup_error]]", "100003");
        if (auto known = accounts->answerTo(asked)) return *known;
        std::optional<Account> account;
        RequestContext context{fields, *rules, *accounts, account, {}};
        AccountStore::Changes changes(*accounts);
        if (std::string token = context.text("t"); !token.empty()) {
            account = accounts->byToken(token);
            if (!account) throw Refusal("[[popup_login_again]]", "100000");
            // Whoever has played on another device meanwhile starts anew, or he would see what he no longer has.
            bool launches = !fields.contains("c") && context.json("i").is_object() &&
                            context.json("i").get_object().contains("lb"); // each launch begins with it
            if (launches) {
                findPlayer();
                account->playsWith = token;
            }
            if (!account->playsWith.empty() && account->playsWith != token)
                throw Refusal("[[popup_other_device]]", "100001");
            rules->pass(*account, DateTimeHelper::getCurrentTimeStamp());
        }
        answerRequest(context);
        Dict& reply = context.reply;
        if (fields.contains("i")) {
            Value wanted = context.json("i");
            if (!wanted.is_object()) throw Refusal("[[popup_error]]", "100003");
            reply["i"] = sections(wanted.get_object(), account, context, userAgent);
        }
        reply["suc"] = 1;
        reply["no"] = accounts->nextAnswer(); // tells the client which of two is the later one
        reply["notice"] = Replies::notice(*rules, account.value_or(Account()));
        reply["ts"] = DateTimeHelper::getCurrentTimeStamp();
        reply["ver"] = versions;
        std::string packed = encodeMessagePack(reply);
        if (account) accounts->save(*account);
        if (!asked.empty()) accounts->rememberAnswer(asked, packed);
        changes.keep();
        // The store hands over what was paid for only once, and a newcomer's program may be killed before it ends.
        if (auto deed = context.text("c") + context.text("a"); deed.starts_with('p') || deed == "ut")
            accounts->keepCopy();
        return packed;
    } catch (const Refusal& refused) {
        return refusal(refused.code, refused.what());
    } catch (const std::exception& error) {
        logWarning("a request can't be answered: {}", error.what());
        std::error_code unknown;
        bool full = fs::space(options.data, unknown).available < 1'000'000;
        return refusal("100003", full ? "[[popup_disk_full]]" : "[[popup_error]]");
    }
}

void GameServer::State::api(const httplib::Request& request, httplib::Response& response,
                            const httplib::ContentReader& content) {
    Dict fields = readForm(request, content);
    auto kind = textAt(fields, fields.contains("c") ? "c" : "i").value_or("") + textAt(fields, "a").value_or("");
    auto next = trouble(kind).value_or(Trouble());
    std::this_thread::sleep_for(next.delay);
    constexpr auto type = "application/x-msgpack";
    auto breakOff = [&] { response.set_content_provider(1, type, [](auto, auto, auto&) { return false; }); };
    if (next.httpStatus) {
        response.status = next.httpStatus;
    } else if (next.loseRequest) {
        breakOff();
    } else if (!next.errorCode.empty()) {
        std::lock_guard guard(lock);
        World::Use use(*world);
        response.set_content(refusal(next.errorCode, "[[popup_error]]"), type);
    } else {
        std::string reply = answer(fields, request.get_header_value("User-Agent"));
        if (next.loseReply)
            breakOff();
        else
            response.set_content(reply, type);
    }
}

void GameServer::State::file(const httplib::Request& request, httplib::Response& response) {
    std::string name = request.matches[1]; // 40 hexadecimal digits, so it stays in its folder
    auto found = readWholeFile(options.content / "files" / name);
    if (!found) found = readWholeFile(madeFiles() / name);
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
        server.set_keep_alive_max_count(1); // else the game would wait for idle connections when it closes
        server.set_keep_alive_timeout(options.patience);
        server.set_read_timeout(options.patience);
        server.set_tcp_nodelay(true); // a reply has two parts, and the second would wait for 40 ms
        int bound = port ? (server.bind_to_port("127.0.0.1", port) ? port : -1) : server.bind_to_any_port("127.0.0.1");
        if (bound < 0) throw std::runtime_error("the game server finds no free port");
        return bound;
    };
    _state->secure.Post("/api.php",
                        [this](const httplib::Request& request, httplib::Response& response,
                               const httplib::ContentReader& content) { _state->api(request, response, content); });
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
    _state->accounts->keepCopy();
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
void GameServer::firstOfEach(Trouble trouble) {
    std::lock_guard guard(_state->lock);
    _state->troubleOfEach = std::move(trouble);
    _state->tries.clear();
}
std::size_t GameServer::calmDown() {
    std::lock_guard guard(_state->lock);
    _state->troubleOfEach.reset();
    return std::exchange(_state->troubles, {}).size();
}

bool GameServer::restored() const {
    return _state->accounts->restored();
}
std::int64_t GameServer::time() const {
    std::lock_guard guard(_state->lock);
    World::Use use(*_state->world);
    _state->readClock();
    return DateTimeHelper::getCurrentTimeStamp();
}
void GameServer::moveClock(std::chrono::seconds by) {
    std::lock_guard guard(_state->lock);
    World::Use use(*_state->world);
    _state->options.later += by;
    _state->readClock();
}
void GameServer::change(const std::string& token, const std::function<void(Account&)>& change) {
    std::lock_guard guard(_state->lock);
    if (auto account = _state->accounts->byToken(token)) {
        change(*account);
        _state->accounts->save(*account);
    }
}

void GameServer::setVersion(std::string_view kind, std::string version) {
    std::lock_guard guard(_state->lock);
    _state->versions[kind] = std::move(version);
}
