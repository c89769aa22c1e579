#include "game/net/ServerConnection.h"

#include "engine/base/AtEnd.h"
#include "engine/data/MessagePack.h"
#include "engine/device/Device.h"
#include "engine/scene/Jobs.h"
#include "engine/text/TextStore.h"
#include "game/core/DateTimeHelper.h"
#include "game/core/InfoController.h"
#include "game/core/ObjectExtensions.h"
#include "game/core/UserDefaultZManager.h"
#include "game/net/RequestEnvelope.h"

#include <boost/json/serialize.hpp>
#include <fmt/format.h>

using ObjectExtensions::ToInt;
using ObjectExtensions::ToText;

namespace {
constexpr double retryDelay = 2; // seconds

// What comes after it belongs to a game that starts anew; the scene takes the routine along.
struct Never : WaitList {
    ~Never() { stopAll(); }
};
Routine waitForNewGame() {
    Never never;
    co_await never;
}
} // namespace

std::string ServerConnection::userAgent() {
    auto& device = World::current().service<Device>();
    int graphics = device.graphics.find("Adreno") != std::string::npos ? 5 : 3;
    return fmt::format("KT/{} ({}; {}; {})", appVersion, graphics, device.model, device.system);
}

std::string ServerConnection::accessToken() {
    auto& files = UserDefaultZManager::GetInstance();
    auto device = files.Load<std::string>("device_id", FileType::UserDefault);
    if (device == World::current().service<Device>().id)
        return files.Load<std::string>("access_token", FileType::UserDefault);
    if (!device.empty()) files.ClearPlayerData(); // files copied from another device
    return {};
}
void ServerConnection::setAccessToken(const std::string& token) {
    auto& files = UserDefaultZManager::GetInstance();
    files.Save(World::current().service<Device>().id, "device_id", FileType::UserDefault);
    files.Save(token, "access_token", FileType::UserDefault);
}

ServerConnection::Envelope ServerConnection::seal(const Dict& fields) {
    Dict own = fields;
    std::int64_t time = DateTimeHelper::getCurrentTimeStamp();
    if (auto* given = own.if_contains("ts")) {
        time = ObjectExtensions::ToInt64(*given);
        own.stable_erase(own.find("ts"));
    }
    bool leavesAccount = own.contains("t"); // a login sends no token, but an empty text in its place
    if (leavesAccount) own.stable_erase(own.find("t"));
    Dict envelope = requestEnvelope(World::current().service<Device>().id, accessToken(), time, own);
    if (leavesAccount) envelope["t"] = "";
    std::string signature = requestSignature(envelope, Secrets::current());
    logInfo("request {}", describeRequest(envelope));
    envelope["ts"] = std::to_string(time);
    envelope["zz"] = signature;
    return std::make_shared<const Dict>(std::move(envelope));
}

// One post and what came of it: a reply that says yes, or the problem.
Routine ServerConnection::attempt(Envelope envelope, std::optional<Dict>& reply, RequestProblem& problem) {
    auto transfer = http.post(address + "/api.php", *envelope, userAgent());
    co_await HttpClient::wait(transfer);
    auto& answer = transfer->reply;
    if (answer.state != TransferState::Finished || answer.status != 200) {
        problem = problemOf(answer);
        co_return;
    }
    std::optional<Dict> decoded;
    try {
        Value value = co_await onWorker([body = std::move(answer.body)] { return decodeMessagePack(body); });
        decoded = std::move(value.as_object());
        if (ToInt(decoded->at("suc")) != 1) {
            auto text = [&](const char* key) {
                auto* value = decoded->if_contains(key);
                return value ? ToText(*value) : std::string();
            };
            problem = {true, text("err_code"), text("err_msg")};
            co_return;
        }
        auto& versions = decoded->at("ver").as_object();
        ToText(versions.at("app_min")); // its absence is a damaged reply too
        ContentVersions known;
        ContentVersions::fields([&](std::string_view kind, auto member) { known.*member = ToText(versions.at(kind)); });
        InfoController::GetInstance().setInstanceInfo(std::move(known));
        if (auto* time = decoded->if_contains("ts"))
            DateTimeHelper::setLocalServerTime(ObjectExtensions::ToInt64(*time));
    } catch (const std::exception& error) {
        logError("an unreadable reply: {}", error.what());
        problem = {true, "", ""};
        co_return;
    }
    reply = std::move(decoded);
}

// With the automatic retry and the red dots
Routine ServerConnection::exchange(Envelope envelope, bool retry, bool showLoading, std::optional<Dict>& reply,
                                   RequestProblem& problem) {
    bool covered = showLoading && screen->showOverlay();
    AtEnd uncover([this, &covered] {
        if (covered) screen->hideOverlay();
    });
    co_await attempt(envelope, reply, problem);
    if (!reply && retry) {
        co_await seconds(retryDelay);
        covered = covered || screen->showOverlay();
        co_await attempt(envelope, reply, problem);
    }
    if (!reply) co_return;
    if (auto* notice = reply->if_contains("notice"); notice && notice->is_object())
        InfoController::GetInstance().setInstanceInfo(Notice(notice->get_object()));
    if (isOlderVersion(appVersion, ToText(reply->at("ver").at("app_min")))) {
        if (covered) screen->hideOverlay();
        covered = false;
        co_await forceUpdate();
    }
}

Routine ServerConnection::forceUpdate() {
    std::optional<Dict> reply;
    RequestProblem problem;
    co_await attempt(seal({{"i", {{"au", List()}}}}), reply, problem);
    std::string page;
    if (reply)
        if (auto* sections = reply->if_contains("i"); sections && sections->is_object())
            if (auto* update = sections->get_object().if_contains("au"); update && update->is_object())
                if (auto* url = update->get_object().if_contains("url"); url && url->is_string())
                    page = std::string(url->get_string());
    co_await screen->showMessage(localised("[[popup_force_update]]"));
    if (!page.empty()) screen->openPage(page);
    screen->reloadGame();
    co_await waitForNewGame();
}

// The two failures after which the game starts anew, whoever asked
Routine ServerConnection::startAnew(FailureOutcome outcome, std::string message) {
    bool loggedOut = outcome == FailureOutcome::LoginAgain;
    if (loggedOut) message = localised("[[popup_login_again]]");
    co_await screen->showMessage(message.empty() ? localised("[[popup_try_again_later]]") : message);
    if (loggedOut)
        screen->logOut();
    else
        screen->reloadGame();
    co_await waitForNewGame();
}

Routine ServerConnection::post(ActionName, Dict fields, bool showLoading, std::optional<Dict>& reply,
                               RequestFailure& failure) {
    RequestProblem problem;
    co_await exchange(seal(fields), true, showLoading, reply, problem);
    if (reply) co_return;
    std::string message = localised(problem.message);
    auto outcome = outcomeOf(problem, true);
    if (outcome == FailureOutcome::LoginAgain || outcome == FailureOutcome::Maintenance)
        co_await startAnew(outcome, message);
    failure = {outcome == FailureOutcome::NoNetwork, message};
}

void ServerConnection::sendQuietly(Request<void> request) {
    World::current().start([](ServerConnection& server, Envelope envelope) -> Routine {
        std::optional<Dict> reply;
        RequestProblem problem;
        co_await server.attempt(envelope, reply, problem);
        if (reply) co_return;
        co_await seconds(retryDelay);
        co_await server.attempt(envelope, reply, problem);
    }(*this, seal(request.fields)));
}

Routine ServerConnection::postWithPopups(ActionName, Dict fields, bool showLoading, std::optional<Dict>& reply) {
    auto envelope = seal(fields);
    for (int lost = 0;; ++lost) {
        RequestProblem problem;
        co_await exchange(envelope, lost == 0, showLoading, reply, problem);
        if (reply) co_return;
        std::string message = localised(problem.message);
        auto outcome = outcomeOf(problem, false);
        if (outcome == FailureOutcome::NoNetwork) {
            co_await screen->showNoNetwork(message, lost == 0);
            continue;
        }
        if (outcome != FailureOutcome::Message) co_await startAnew(outcome, message);
        co_await screen->showMessage(message.empty() ? localised("[[popup_try_again_later]]") : message);
        co_return;
    }
}

Routine ServerConnection::tellFailure() {
    return screen->showMessage(localised("[[popup_try_again_later]]"));
}
