/*
 * Carries a request to the server and back. post seals it once, then loops over exchange until the
 * reply is parsed or no further try is wanted; exchange covers the screen, repeats a failed
 * attempt and checks the reply against the current player and app version; attempt does one post,
 * decodes the reply and applies its versions and time. Repetitions send the same sealed envelope,
 * which lets the server recognise them. Where the game must start anew, the routine ends in
 * endHere and its caller gets no answer.
 */
#include "game/net/ServerConnection.h"

#include "engine/base/AtEnd.h"
#include "engine/base/Log.h"
#include "engine/data/MessagePack.h"
#include "engine/device/Device.h"
#include "engine/scene/Jobs.h"
#include "engine/text/TextStore.h"
#include "game/core/DateTimeHelper.h"
#include "game/core/InfoController.h"
#include "game/core/ObjectExtensions.h"
#include "game/core/UserDefaultZManager.h"
#include "game/net/AnswerOrder.h"
#include "game/net/RequestEnvelope.h"

#include <fmt/format.h>

using ObjectExtensions::ToInt;
using ObjectExtensions::ToText;

namespace {
constexpr double retryDelay = 2; // seconds

// Ends the request, and with it whoever waits for it: what comes after belongs to a game that starts anew.
Routine endHere() {
    auto over = World::current().start([]() -> Routine {
        WaitList never;
        co_await never;
    }());
    over.stop();
    co_await over;
}
} // namespace

std::string ServerConnection::userAgent() {
    auto& device = World::current().service<Device>();
    int graphics = device.graphics.find("Adreno") != std::string::npos ? 5 : 3;
    return fmt::format("KT/{} ({}; {}; {})", appVersion, graphics, device.model, device.system);
}

// Reading can also delete: a stored device id that is neither empty nor this phone's clears the
// player data.
std::string ServerConnection::accessToken() {
    auto& files = UserDefaultZManager::GetInstance();
    auto device = files.Load<std::string>("device_id", FileType::UserDefault);
    if (device == World::current().service<Device>().id)
        return files.Load<std::string>("access_token", FileType::UserDefault);
    if (!device.empty()) files.ClearPlayerData(); // files copied from another device
    return {};
}
void ServerConnection::setAccessToken(const std::string& token) {
    // The device id goes with the token, because accessToken hands out a token only if the stored
    // id is this phone's.
    auto& files = UserDefaultZManager::GetInstance();
    files.Save(World::current().service<Device>().id, "device_id", FileType::UserDefault);
    files.Save(token, "access_token", FileType::UserDefault);
}

Dict ServerConnection::seal(const Dict& fields, bool withoutAccount) {
    Dict own = fields;
    std::int64_t time = DateTimeHelper::getCurrentTimeStamp();
    auto* given = own.if_contains("ts");
    // Remembered now, since the erase below leaves given dangling.
    bool dated = given;
    if (given) {
        time = ObjectExtensions::ToInt64(*given);
        // requestEnvelope refuses a field called "ts". The stable erase keeps the order of the
        // others, which the signature depends on.
        own.stable_erase(own.find("ts"));
    }
    Dict envelope =
        requestEnvelope(World::current().service<Device>().id, withoutAccount ? "" : accessToken(), time, own);
    if (withoutAccount) envelope["t"] = ""; // no token, but an empty text in its place
    if (!dated) { // the server would take the second of two equal ones for a repeat of the first
        constexpr std::size_t remembered = 100; // by the server too; its clock may have set ours back meanwhile
        // Two equal requests at 500 go out as 500 and 501; a third tries 501 as well and gets 502.
        // A request that brings its own time is neither shifted nor remembered.
        if (_latest.size() > remembered) _latest.erase(_latest.begin());
        while (std::ranges::find(_latest, envelope) != _latest.end()) envelope["ts"] = ++time;
        _latest.push_back(envelope);
    }
    // Signed before the next changes: requestSignature needs "ts" as a number and must not see
    // "zz".
    std::string signature = requestSignature(envelope, Secrets::current());
    logInfo("request {}", describeRequest(envelope));
    envelope["ts"] = std::to_string(time);
    envelope["zz"] = signature;
    return envelope;
}

// One post and what came of it: a reply that says yes, or the problem.
Returning<Answer<Dict>> ServerConnection::attempt(Envelope envelope, bool lostBefore) {
    auto transfer = http.post(address + "/api.php", *envelope, userAgent());
    co_await HttpClient::wait(transfer);
    auto& order = AnswerOrder::GetInstance();
    if (order.delay) co_await seconds(order.delay());
    auto& answer = transfer->reply;
    if (answer.state != TransferState::Finished || answer.status != 200) {
        co_return {{}, failureOf(answer)};
    }
    std::optional<Dict> decoded;
    try {
        // as_object and at throw on a reply of another shape, and the catch below turns that into
        // Unreadable.
        Value value = co_await onWorker([body = std::move(answer.body)] { return decodeMessagePack(body); });
        decoded = std::move(value.as_object());
        if (ToInt(decoded->at("suc")) != 1) {
            // A refusal without code or message stays a refusal, with empty texts.
            auto text = [&](const char* key) {
                auto* value = decoded->if_contains(key);
                return value ? ToText(*value) : std::string();
            };
            RequestFailure failure{RequestFailure::Kind::Refused, text("err_code"), text("err_msg")};
            // Maintenance says nothing about an earlier try, which may have been done.
            if (lostBefore && outcomeOf(failure, true) == FailureOutcome::Maintenance)
                failure.kind = RequestFailure::Kind::Lost;
            co_return {{}, std::move(failure)};
        }
        auto& versions = decoded->at("ver").as_object();
        ToText(versions.at("app_min")); // its absence is a damaged reply too
        // Filled completely before it is handed on, so a reply that lacks one version changes none
        // of them.
        ContentVersions known;
        ContentVersions::fields([&](std::string_view kind, auto member) { known.*member = ToText(versions.at(kind)); });
        AnswerOrder::Reading reading(*decoded);
        if (order.accept("versions")) InfoController::GetInstance().setInstanceInfo(std::move(known));
        if (auto* time = decoded->if_contains("ts"); time && order.accept("time"))
            DateTimeHelper::setLocalServerTime(ObjectExtensions::ToInt64(*time));
    } catch (const std::exception& error) {
        logError("an unreadable reply: {}", error.what());
        co_return {{}, {RequestFailure::Kind::Unreadable, {}, {}}};
    }
    co_return {std::move(decoded), {}};
}

// With the automatic retry and the red dots
Returning<Answer<Dict>> ServerConnection::exchange(Envelope envelope, bool retry, bool showLoading, bool lostBefore) {
    bool covered = showLoading && screen->showOverlay();
    // Looks at covered only when the scope ends, so it also hides an overlay raised for the retry,
    // and leaves alone one that was already up.
    AtEnd uncover([this, &covered] {
        if (covered) screen->hideOverlay();
    });
    std::string account = accessToken();
    auto reply = co_await attempt(envelope, lostBefore);
    if (!reply && retry) {
        co_await seconds(retryDelay);
        covered = covered || screen->showOverlay();
        reply = co_await attempt(envelope, reply.failure.kind == RequestFailure::Kind::Lost);
    }
    // Compared with the token from before the waiting. A request begun without a token isn't
    // checked, so one that is set meanwhile doesn't end it.
    if (!account.empty() && accessToken() != account) co_await endHere(); // somebody else plays by now
    if (!reply) co_return reply;
    if (auto* notice = reply->if_contains("notice"); notice && notice->is_object()) {
        AnswerOrder::Reading reading(*reply);
        if (AnswerOrder::GetInstance().accept("notice"))
            InfoController::GetInstance().setInstanceInfo(Notice(notice->get_object()));
    }
    // attempt has already read app_min from this reply, so neither lookup can fail here.
    if (isOlderVersion(appVersion, ToText(reply->at("ver").at("app_min")))) {
        if (covered) screen->hideOverlay();
        covered = false;
        co_await forceUpdate();
    }
    co_return reply;
}

Routine ServerConnection::forceUpdate() {
    // Goes through attempt and not exchange, whose version check would lead back here. If it
    // fails, the message is still shown, just without a page to open afterwards.
    auto reply = co_await attempt(std::make_shared<const Dict>(seal({{"i", {{"au", List()}}}})));
    std::string page;
    if (reply)
        if (auto* sections = reply->if_contains("i"); sections && sections->is_object())
            if (auto* update = sections->get_object().if_contains("au"); update && update->is_object())
                if (auto* url = update->get_object().if_contains("url"); url && url->is_string())
                    page = std::string(url->get_string());
    co_await screen->showMessage(localised("[[popup_force_update]]"));
    if (!page.empty()) screen->openPage(page);
    screen->reloadGame();
    co_await endHere();
}

// The two failures after which the game starts anew, whoever asked
Routine ServerConnection::startAnew(FailureOutcome outcome, std::string message) {
    bool loggedOut = outcome == FailureOutcome::LoginAgain;
    if (loggedOut) message = localised("[[popup_login_again]]");
    co_await screen->showMessage(message);
    if (loggedOut)
        screen->logOut();
    else
        screen->reloadGame();
    co_await endHere();
}

Returning<RequestFailure> ServerConnection::post(Request<void> request, IfRefused ifRefused) {
    // Copies of a request share sealed, so a caller who sends the same one again posts the same
    // time and signature.
    if (request.sealed->empty()) *request.sealed = seal(request.fields, request.withoutAccount);
    bool handBack = ifRefused == IfRefused::HandBack;
    bool firstTry = true, firstLoss = true, again = true;
    RequestFailure failure;
    while (again) {
        // False in the first round, as a new failure is of kind Refused. After a loss it keeps a
        // maintenance reply from passing as proof that nothing was done.
        bool lostBefore = failure.kind == RequestFailure::Kind::Lost;
        // Only the first round has the automatic retry; later ones are single attempts that the
        // player asked for.
        auto reply = co_await exchange(request.sealed, std::exchange(firstTry, false), request.showLoading, lostBefore);
        // Also clears the failure of an earlier round when this one succeeds.
        failure = std::move(reply.failure);
        auto apply = [&] {
            AnswerOrder::Reading reading(*reply);
            return parse(request, *reply, failure);
        };
        // apply fills failure when it returns false, so an unreadable reply is handled below like
        // one that never succeeded.
        if (reply && apply()) break;
        if (failure.kind == RequestFailure::Kind::Refused && request.refused) request.refused();
        auto outcome = outcomeOf(failure, handBack);
        failure.message = localised(failure.message.empty() ? "[[popup_try_again_later]]" : failure.message);
        if (outcome == FailureOutcome::LoginAgain || outcome == FailureOutcome::Maintenance)
            co_await startAnew(outcome, failure.message);
        again = outcome == FailureOutcome::NoNetwork && !handBack;
        if (again)
            co_await screen->showNoNetwork(failure.message, std::exchange(firstLoss, false));
        else if (ifRefused == IfRefused::AskAgain)
            again = co_await screen->askAgain(failure.message);
        else if (!handBack)
            co_await screen->showMessage(failure.message);
    }
    co_return failure;
}

void ServerConnection::sendQuietly(Request<void> request) {
    // Parameters instead of captures, because the lambda is gone when the routine resumes, while
    // its parameters are kept with it. The request's parser isn't run, and a second failure is
    // dropped.
    World::current().start([](ServerConnection& server, Envelope envelope) -> Routine {
        if (co_await server.attempt(envelope)) co_return;
        co_await seconds(retryDelay);
        co_await server.attempt(envelope);
    }(*this, std::make_shared<const Dict>(seal(request.fields, request.withoutAccount))));
}
