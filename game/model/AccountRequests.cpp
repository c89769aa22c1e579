/*
 * Builds the requests about the account and takes in their replies. Each Action function only
 * describes a request by its name, its fields and a parse function for the reply; sending is left
 * to ServerConnection. Some parse functions change state at once, such as the token, the address,
 * the language or the user's data. A login works in two steps instead: its parse function checks
 * the reply and hands it back, and enterAccount() then replaces the old account with it.
 */
#include "game/model/AccountRequests.h"

#include "engine/device/Device.h"
#include "engine/scene/Jobs.h"
#include "engine/text/TextStore.h"
#include "game/core/DatabaseZManager.h"
#include "game/core/DateTimeHelper.h"
#include "game/core/InfoController.h"
#include "game/core/UserDefaultZManager.h"
#include "game/model/Entries.h"
#include "game/model/ResponseParserHelper.h"
#include "game/model/User.h"
#include "game/net/ActionName.h"
#include "game/net/AssetBundleManager.h"
#include "game/net/LocalizationHelper.h"
#include "game/net/RequestEnvelope.h"
#include "game/net/ServerConnection.h"

#include <boost/json/serialize.hpp>

using boost::json::serialize;

namespace {
// A reply without a token leaves the present one in place.
void keepAccessToken(const Dict& reply) {
    if (auto token = textAt(reply, "access_token")) ServerConnection::setAccessToken(*token);
}

// Each pair goes in only as a whole: an id without its token adds nothing. The pairs don't exclude
// each other, so a request may carry both.
void addCredentials(Dict& fields, const Credentials& given) {
    if (!given.facebookId.empty() && !given.facebookToken.empty()) {
        fields["f"] = given.facebookId;
        fields["k"] = given.facebookToken;
    }
    if (!given.loginName.empty() && !given.password.empty()) {
        fields["o"] = given.loginName;
        fields["p"] = given.password;
    }
}

void nothing(const Dict&) {}

// Throws if the account can't be read. It may be absent: a device that was logged out has none.
const Dict& checkedAccount(const Dict& sections) {
    // The User is built only as a test and dropped at once; the comma then returns the sections
    // unchanged. as_object() throws as well if the entry is no object. Only the first key found is
    // tested, "user_info" before "us".
    for (auto* key : {"user_info", "us"})
        if (auto* account = sections.if_contains(key)) return User(account->as_object()), sections;
    return sections;
}
} // namespace

void AddUserRequestParams(Dict& sections) {
    for (auto* name : {"us", "ui", "uh", "ut", "ug", "uf", "uc", "se", "un", "uu", "ub", "pr", "usb", "mp", "tp"})
        sections[name] = List();
}
void AddGameDataRequestParams(Dict& sections) {
    for (auto* name : {"tb", "ts", "sp"}) sections[name] = List();
}

Request<bool> ActionGetLoadBalancerInfo(bool tryGetT) {
    std::int64_t time = DateTimeHelper::getCurrentTimeStamp(); // the proof and the envelope have the same one
    Value wanted = List();
    auto& files = UserDefaultZManager::GetInstance();
    // The proof goes along only if the caller wants a token, none is held and the logout flag
    // isn't set. In any other case "lb" stays an empty list.
    if (tryGetT && ServerConnection::accessToken().empty() &&
        !files.Load<bool>("global_logout_flag", FileType::GlobalDefault))
        wanted = {{"yyy", deviceProof(ServerConnection::userAgent(), time, World::current().service<Device>().id,
                                      Secrets::current())}};
    return {ActionName::ACTION_GET_LOAD_BALANCER_INFO,
            {{"ts", time}, {"i", serialize(Dict{{"lb", std::move(wanted)}})}},
            [](const Dict& reply) {
                auto& found = objectAt(objectAt(reply, "i"), "lb");
                // A token ends the reading before the address and the language, and the true tells
                // StartupSceneController::launch() to ask once more for those.
                if (auto token = textAt(found, "yyyy")) {
                    ServerConnection::setAccessToken(*token);
                    return true;
                }
                if (auto url = textAt(found, "url"); url && !url->empty())
                    ServerConnection::GetInstance().address = *url;
                auto& files = UserDefaultZManager::GetInstance();
                auto language = textAt(found, "lang");
                // The server's language is only a first suggestion: once one is stored, it is not
                // replaced here. A new one goes both to the file and to TextStore, so that the two
                // agree.
                if (language && files.Load<std::string>("language", FileType::GlobalDefault).empty()) {
                    files.Save(*language, "language", FileType::GlobalDefault);
                    World::current().service<TextStore>().setLanguage(*language);
                }
                return false;
            }};
}

Request<void> ActionGetUserInfo() {
    // The check runs before update(), so an account that can't be read throws before any of the
    // reply is taken over.
    return {ActionName::ACTION_GET_USER_INFO,
            {{"i", R"({"us":[]})"}},
            [](const Dict& reply) { ResponseParserHelper::update(checkedAccount(objectAt(reply, "i"))); },
            false};
}

Request<Dict> ActionCreateUser(const Credentials& credentials) {
    auto language = UserDefaultZManager::GetInstance().Load<std::string>("language", FileType::GlobalDefault);
    Dict fields{{"c", "u"}, {"a", "r"}, {"l", language}};
    // Empty credentials add no fields, so the new account is then requested with the language
    // alone.
    addCredentials(fields, credentials);
    return {.name = ActionName::ACTION_CREATEUSER,
            .fields = std::move(fields),
            .parse = [](const Dict& reply) { return reply; },
            .withoutAccount = true};
}

Request<Dict> ActionLogin(const Credentials& credentials) {
    Dict fields{{"c", "u"}, {"a", "l"}}, sections;
    addCredentials(fields, credentials);
    AddUserRequestParams(sections);
    AddGameDataRequestParams(sections);
    fields["i"] = serialize(sections);
    return {.name = ActionName::ACTION_ACCOUNT_LOGIN,
            .fields = std::move(fields),
            .parse =
                [](const Dict& reply) {
                    auto& sections = checkedAccount(objectAt(reply, "i"));
                    // checkedAccount() lets a missing account pass, which is right for a
                    // logged-out device but not for a login, hence this second test.
                    if (!sections.contains("us") && !sections.contains("user_info"))
                        throw std::invalid_argument("there is no account in it");
                    return reply; // the old account goes only for a whole one
                },
            .withoutAccount = true};
}

Routine enterAccount(Dict loginReply) {
    auto& info = InfoController::GetInstance();
    auto& files = UserDefaultZManager::GetInstance();
    // Where the content lies has nothing to do with the player.
    auto tables = info.getInstanceInfo<DBFileNames>();
    auto texts = info.getInstanceInfo<TextFileNames>();
    auto bundles = info.getInstanceInfo<ABFileNames>();
    // What is to outlive the clearing has to be fetched above and put back below. A null pointer
    // means there was nothing to keep, so it isn't put back.
    User::ClearAllUserData();
    if (tables) info.setInstanceInfo(tables);
    if (texts) info.setInstanceInfo(texts);
    if (bundles) info.setInstanceInfo(bundles);
    // Set after the clearing, so that the new token can't be lost to it.
    keepAccessToken(loginReply);
    // The routine is suspended here while the old data is cleared and the new not yet handled, so
    // other routines may run in between.
    auto settings = co_await onWorker([] { return LocalSettingData::read(); });
    ResponseParserHelper::handleLoginUserData(objectAt(loginReply, "i"), std::move(settings));
    // This changes only the stored language. DownloadSceneController::pass() compares it with the
    // one in TextStore and installs the content if they differ.
    if (auto user = info.getInstanceInfo<User>(); user && !user->language.empty())
        files.Save(user->language, "language", FileType::GlobalDefault);
}

Request<void> ActionUpdateNotificationToken(const std::optional<std::string>& token,
                                            const std::optional<std::string>& receiveTypeListStr,
                                            std::optional<int> receiveTimeRange) {
    // An absent argument leaves its field out, while an empty string is sent as an empty value, so
    // the two don't mean the same to this request.
    Dict fields{{"c", "n"}, {"a", "n"}};
    if (token) fields["n"] = *token;
    if (receiveTypeListStr) fields["y"] = *receiveTypeListStr;
    if (receiveTimeRange) fields["r"] = *receiveTimeRange;
    return {ActionName::ACTION_UPDATE_NOTIFICATION_TOKEN, std::move(fields), nothing, false};
}

// The step travels as JSON text within a field: step 3 gives {"s":3}.
Request<void> ActionAddTrack(TrackType type, int step) {
    return {ActionName::ACTION_ADD_TRACK,
            {{"c", "t"}, {"a", "a"}, {"x", trackKey(type)}, {"p", serialize(Dict{{"s", step}})}},
            nothing,
            false};
}
// Here the key is fixed to "ui_click" and the details go into the JSON: "shop" and "buy" give
// {"c":"shop","t":"buy"}.
Request<void> ActionAddTrack(std::string_view category, std::string_view tag) {
    return {ActionName::ACTION_ADD_TRACK,
            {{"c", "t"}, {"a", "a"}, {"x", "ui_click"}, {"p", serialize(Dict{{"c", category}, {"t", tag}})}},
            nothing,
            false};
}
