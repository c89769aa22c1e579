/*
 * Carries out what players ask about their accounts, from creating one to logins, the tutorial,
 * codes and settings, and shows parts of the account as sections. An action reads the request's
 * fields from the context, changes the account in it and may add to the reply. The server saves
 * that account afterwards; refer saves the other player itself. A Refusal ends the request before
 * its transaction is kept, which undoes accounts and tokens made on the way.
 */
#include "game/core/DateTimeHelper.h"
#include "game/core/JsonText.h"
#include "game/core/Secrets.h"
#include "server/Replies.h"
#include "server/Requests.h"
#include "server/RichPlayer.h"

#include <fmt/ranges.h>
#include <openssl/evp.h>

namespace {
// Two bits, 1 and 2, since it is or'ed into tutor_step and must leave later steps set.
constexpr int finishedDemoAndBattle = 3; // the first steps of the tutorial
constexpr int tutorialStage = 35;
// isPassword takes the first 2 * 16 = 32 characters of the stored text as the salt, so randomText
// has to give two for each unit. With another size the stored hashes would no longer fit.
constexpr int saltSize = 16;

// The salt, and after it the key that is slow to find
std::string passwordHash(const std::string& password, const std::string& salt) {
    // Not stored with the hash: with another number, no password set before would fit.
    constexpr int rounds = 100'000;
    unsigned char key[32];
    if (!PKCS5_PBKDF2_HMAC(password.data(), static_cast<int>(password.size()),
                           reinterpret_cast<const unsigned char*>(salt.data()), static_cast<int>(salt.size()), rounds,
                           EVP_sha256(), sizeof key, key))
        throw std::runtime_error("a password can't be hashed");
    return fmt::format("{}{:02x}", salt, fmt::join(key, ""));
}
bool isPassword(const Account& account, const std::string& password) {
    // An account without a password, such as one bound to Facebook alone, has no hash and accepts
    // none.
    return !account.passwordHash.empty() &&
           account.passwordHash == passwordHash(password, account.passwordHash.substr(0, 2 * saltSize));
}

void checkPassword(const RequestContext& context) {
    if (context.text("o").empty() || context.text("p").empty()) throw Refusal("[[popup_fill_all_info]]");
    if (context.accounts.byLogin("login", context.text("o"))) throw Refusal("[[error_name_taken]]");
}
void checkFacebook(const RequestContext& context) {
    if (context.accounts.byLogin("facebook", context.text("f"))) throw Refusal("[[error_name_taken]]");
}
void bindPassword(const RequestContext& context, Account& account) {
    account.loginName = context.text("o");
    account.passwordHash = passwordHash(context.text("p"), Secrets::randomText(saltSize));
}

// Whoever plays without a login gets a new account, which from now on is the device's.
void create(RequestContext& context) {
    bool password = !context.text("o").empty(), facebook = !context.text("f").empty();
    if (password) checkPassword(context);
    if (facebook) checkFacebook(context);
    // With a login the account gets no device, so the device's present account stays its own.
    // Without one it takes the device over.
    auto account = context.accounts.create(password || facebook ? "" : context.text("d"));
    if (password) bindPassword(context, account);
    if (facebook) account.facebookId = context.text("f");
    if (auto language = context.text("l"); !language.empty()) account.language = language;
    context.reply["access_token"] = context.accounts.newToken(account);
    context.account = std::move(account);
}

void bind(RequestContext& context) {
    if (context.text("f").empty()) {
        checkPassword(context);
        bindPassword(context, context.me());
    } else {
        checkFacebook(context);
        context.me().facebookId = context.text("f");
    }
}

void login(RequestContext& context) {
    std::string name = context.text("o"), facebook = context.text("f");
    auto account =
        name.empty() ? context.accounts.byLogin("facebook", facebook) : context.accounts.byLogin("login", name);
    // An empty Facebook id could match accounts that have none, so it isn't right even if one was
    // found.
    bool right = account && (name.empty() ? !facebook.empty() : isPassword(*account, context.text("p")));
    if (!right) throw Refusal("[[error_login]]");
    // The server then refuses the account's other tokens until one of them launches the game
    // again.
    account->playsWith = context.accounts.newToken(*account);
    context.reply["access_token"] = account->playsWith;
    context.account = std::move(account);
}

void refer(RequestContext& context) {
    auto& account = context.me();
    // A code is the inviter's id plus firstReferralCode: id 7 hands out firstReferralCode + 7.
    auto other = context.accounts.byId(context.number("r") - Rules::firstReferralCode);
    if (!other || other->id == account.id || account.referred) throw Refusal("[[error_code]]");
    account.referred = true;
    ++other->referral_count;
    Rules::addMail(*other, objectAt(context.rules.world(), "referral"));
    Rules::addMail(account, objectAt(context.rules.world(), "referral"));
    // This has to be another account than the player's, as checked above, or the server's later
    // save would overwrite it.
    context.accounts.save(*other);
}

void completeTutorial(RequestContext& context) {
    auto& account = context.me();
    account.name = context.text("n");
    account.gender = context.number("g");
    // The horoscope's text is named after it, so 0 becomes 1 and 15 becomes 12.
    account.zodiac = std::clamp(context.number("z"), 1, 12);
    context.rules.begin(account);
    // The old value decides, so a repeated tutorial gets an empty reward.
    bool first = !std::exchange(account.tutor_complete, true);
    context.reply["reward"] = context.give(first ? objectAt(context.rules.world(), "found_in_story") : Dict());
    if (context.rules.richPlayers) makeRich(account);
    account.tutor_step |= finishedDemoAndBattle;
    account.wins.try_emplace(tutorialStage, 1);
    // A wrong code throws here, and then nothing of the tutorial is saved either.
    if (!context.text("r").empty()) refer(context);
}

void redeem(RequestContext& context) {
    auto code = context.text("v");
    auto& bundle = objectAt(objectAt(context.rules.world(), "redeem_codes"), code);
    // The order matters: an unknown code is refused before it is noted, and insert reports a code
    // that was noted earlier.
    if (bundle.empty() || !context.me().redeemed.insert(code).second) throw Refusal("[[error_code]]");
    context.reply["reward"] = context.give(bundle);
}

void setNotifications(RequestContext& context) {
    // An empty field leaves its setting as it was, so either can be sent alone.
    if (!context.text("y").empty()) context.me().notificationTypes = context.ids("y");
    if (!context.text("r").empty()) context.me().notificationTime = context.number("r");
}

// How far new players get, and what they tap. The title tells it too, when nobody is logged in.
void track(RequestContext& context) {
    if (!context.account) return;
    Value told = context.json("p");
    if (!told.is_object()) throw Refusal("[[popup_error]]");
    auto& fields = told.get_object();
    // Clicks are counted by a joined key: c "shop" and t "buy" give "shop/buy". Other kinds note
    // when a step was first reached, as try_emplace ignores repeats.
    if (std::string kind = context.text("x"); kind == "ui_click")
        ++context.me().clicks[textAt(fields, "c").value_or("") + "/" + textAt(fields, "t").value_or("")];
    else
        context.me().newbieSteps[kind].try_emplace(numberAt(fields, "s"), DateTimeHelper::getCurrentTimeStamp());
}

// GameServer joins the same two letters to "ut" to copy the store after the tutorial, so a change
// here needs one there.
constexpr Topic::Action actions[] = {
    {"u", "r", create, false},
    {"u", "l", login, false},
    {"u", "b", bind},
    {"u", "t", completeTutorial},
    {"u", "c", [](RequestContext& context) { context.me().tutor_step |= context.number("s"); }},
    {"u", "n",
     [](RequestContext& context) {
         if (context.text("n").empty()) throw Refusal("[[common_input_name_remind]]");
         context.me().name = context.text("n");
     }},
    {"u", "s", [](RequestContext& context) { context.me().language = context.text("l"); }},
    {"u", "f", refer},
    {"r", "g", redeem},
    {"n", "n", setNotifications},
    {"t", "a", track, false}};

constexpr Topic::Section sections[] = {
    {"us", [](const Rules&, Account& account, const Dict&) -> Value { return Replies::user(account); }},
    {"ui", [](const Rules&, Account& account, const Dict&) -> Value { return Replies::items(account); }},
    {"un",
     [](const Rules&, Account& account, const Dict&) -> Value {
         return {{"type", toValue(account.notificationTypes)}, {"time_range", account.notificationTime}};
     }},
    {"uz", [](const Rules&, Account& account, const Dict&) -> Value {
         return {{"description", fmt::format("[[horoscope_{}]]", account.zodiac)}};
     }}};
} // namespace

Topic accountTopic() {
    return {actions, sections};
}
