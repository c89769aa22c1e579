/*
 * Lists and sells two kinds of goods: products that are paid from the player's purse, and payment
 * products that need an order and a receipt. Both share isOffered for limits and end dates and
 * common for their description, with purchases counted in the account under a text made from the
 * product's id. buy does everything in one request. A payment takes two: order leaves a payload in
 * the account, and verify hands it to credit, which turns it into a receipt and gives the goods.
 * Watched videos pay in a similar pair of steps, and shopTopic offers all of this to the request
 * handling.
 */
#include "game/core/DateTimeHelper.h"
#include "game/core/JsonText.h"
#include "server/Replies.h"
#include "server/Requests.h"

#include <boost/json/serialize.hpp>

using boost::json::serialize;

namespace {
// The two kinds have separate lists whose ids may coincide, so the prefix keeps their counts
// apart: "product_3" isn't "payment_3". The texts are stored in accounts as keys and must not
// change.
std::string countOf(int product) {
    return "product_" + std::to_string(product);
}
std::string countOfPayment(int product) {
    return "payment_" + std::to_string(product);
}

// These names are keys of a product's "limit" and also endings of the keys that the client reads,
// like purchase_limit_daily.
constexpr std::initializer_list<const char*> productPeriods = {"overall", "daily", "refresh"},
                                             paymentPeriods = {"overall", "daily", "weekly", "period"};

// What was bought so far in the period. Every name but "overall" and "weekly" is measured from the
// account's day.
int countIn(const Account& account, std::string_view period, const std::string& count) {
    if (period == "overall") return account.total(count);
    return account.since(period == "weekly" ? account.week : account.day, count);
}

// Until when the player may have it; 0 for ever. A level's package is open from the first time that he could see it.
std::int64_t createEnd(const Account& account, const Dict& extra) {
    int days = numberAt(objectAt(extra, "since_create"), "day");
    return days ? account.create_ts + days * DateTimeHelper::day : 0;
}
// Not a mere question: the first call after the level is reached fixes the end in the account, and
// later calls return that same end. As common calls it, showing the list is enough to start the
// time.
std::int64_t levelEnd(Account& account, const Dict& extra, const std::string& count) {
    auto& levels = objectAt(extra, "since_lv_up");
    // Only the first key counts, and it is the level. With {"20": {"hour": 48}} a player of level
    // 19 gets 0; at level 20 the end is set 48 * 3600 = 172800 seconds from now.
    if (levels.empty() || account.level < ObjectExtensions::ToInt(Value(levels.begin()->key()))) return 0;
    // A reference into the account, where a new entry starts as 0, which means that no end is
    // fixed yet.
    auto& end = account.levelPackageEnds[count];
    constexpr int hour = 3600;
    if (!end)
        end = DateTimeHelper::getCurrentTimeStamp() + numberAt(levels.begin()->value().as_object(), "hour") * hour;
    return end;
}

// Whether the player may take that many now. Both buy and order ask this before they change any
// count.
bool isOffered(Account& account, const Dict& product, const std::string& count,
               std::initializer_list<const char*> periods, int quantity) {
    auto& limits = objectAt(product, "limit");
    // A limit of 0, or none, doesn't restrict. With a limit of 5 and 3 bought, 2 more pass and 3
    // are refused, since 3 > 5 - 3.
    for (auto* period : periods)
        if (int limit = numberAt(limits, period); limit > 0 && quantity > limit - countIn(account, period, count))
            return false;
    auto& extra = objectAt(product, "extra");
    auto now = DateTimeHelper::getCurrentTimeStamp();
    auto& reward = objectAt(product, "reward");
    if ((reward.contains(Reward::kFriendLimit) && account.friend_limit >= Rules::tables().maxFriendLimit) ||
        (reward.contains(Reward::kHeroLimit) && account.hero_limit >= Rules::tables().maxHeroLimit))
        return false; // there are no more places
    // A bonus for a theme is sold singly, and not again while the one with the same key runs.
    if (auto& buff = objectAt(reward, Reward::kThemeRewardBuff); !buff.empty()) {
        auto running = account.buffs.find(textAt(buff, "key").value_or(""));
        if (quantity > 1 || (running != account.buffs.end() && now < running->second)) return false;
    }
    if (auto end = createEnd(account, extra); end && end < now) return false;
    // Below the level levelEnd gives 0, which is less than now, so the package isn't offered yet.
    return !extra.contains("since_lv_up") || levelEnd(account, extra, count) >= now;
}

// A whole refill suits the player's level.
Dict rewardOf(const Account& account, const Dict& product) {
    Dict reward = objectAt(product, "reward");
    // Replaces the energy in the copied reward. A level with a base of 35 gets 50, one with 80
    // gets 80.
    if (numberAt(product, "refill") == 1) reward["energy"] = std::max(Rules::levelOf(account).base_energy, 50);
    return reward;
}

// What products of both kinds tell. They are sold without a limit unless they say otherwise.
Dict common(Account& account, const Dict& product, const std::string& count,
            std::initializer_list<const char*> periods) {
    // Price, rewards and extra go out as JSON text, not as objects. Texts that a product lacks
    // become empty.
    Dict made;
    for (auto* text : {"name", "description", "popup_description", "popup_info"})
        made[text] = textAt(product, text).value_or("");
    made["hidden"] = numberAt(product, "hidden");
    made["order"] = numberAt(product, "order");
    auto& limits = objectAt(product, "limit");
    for (std::string period : periods) {
        made["purchase_limit_" + period] = numberAt(limits, period);
        made["purchase_count_" + period] = countIn(account, period, count);
    }
    for (auto* text : {"requirement", "sale_reward"}) made[text] = serialize(objectAt(product, text));
    made["reward"] = serialize(rewardOf(account, product));
    // A copy, because the end dates are this player's and the product is everyone's. An end of 0
    // adds no key.
    Dict extra = objectAt(product, "extra");
    if (auto end = createEnd(account, extra)) extra["since_create_end_ts"] = end;
    if (auto end = levelEnd(account, extra, count)) extra["since_lv_up_end_ts"] = end;
    // Subscriptions are stored by the ids of payment products, while this function describes the
    // other kind too. Asking for "subscription" in extra keeps a product that merely has the same
    // number from showing that end.
    if (auto subscription = account.subscriptions.find(numberAt(product, "id"));
        extra.contains("subscription") && subscription != account.subscriptions.end())
        extra["subscription_end_ts"] = subscription->second.end;
    made["extra"] = serialize(extra);
    return made;
}

// Products that are sold out are listed as well; the client can tell from the counts and limits.
Value products(const Rules& rules, Account& account, const Dict& wanted) {
    // The type may come under either key. A missing one adds 0, and a sum of 0 asks for all types.
    int type = numberAt(wanted, "type") + numberAt(wanted, "y");
    bool featured = numberAt(wanted, "f") == 1;
    List list;
    for (auto& entry : rules.list("products")) {
        auto& product = entry.as_object();
        if ((type && numberAt(product, "type") != type) || (featured && numberAt(product, "featured") != 1)) continue;
        int id = numberAt(product, "id");
        Dict made{{"shop_product_id", id}, {"type", product.at("type")}, {"popup_type", product.at("popup_type")}};
        for (auto& [key, value] : common(account, product, countOf(id), productPeriods)) made[key] = value;
        made["refresh_ts"] = Rules::nextDay(DateTimeHelper::getCurrentTimeStamp());
        list.push_back(std::move(made));
    }
    return list;
}

// Like products, with one more filter: "g" may name the product_ids that are wanted, and an empty
// list wants all. The store's number isn't checked, just sent back as text.
Value payments(const Rules& rules, Account& account, const Dict& wanted) {
    int type = numberAt(wanted, "y"), store = numberAt(wanted, "s");
    auto& group = listAt(wanted, "g");
    bool featured = numberAt(wanted, "f") == 1;
    List list;
    for (auto& entry : rules.list("payment_products")) {
        auto& product = entry.as_object();
        if ((type && numberAt(product, "product_type") != type) || (featured && numberAt(product, "featured") != 1) ||
            (!group.empty() && !std::ranges::count(group, product.at("product_id"))))
            continue;
        int id = numberAt(product, "id");
        Dict made{{"payment_product_id", id},
                  {"payment_store_id", std::to_string(store)},
                  {"product_id", product.at("product_id")},
                  {"product_type", product.at("product_type")},
                  {"type", product.at("product_type")}};
        for (auto& [key, value] : common(account, product, countOfPayment(id), paymentPeriods)) made[key] = value;
        list.push_back(std::move(made));
    }
    return list;
}

Value storeProducts(const Rules& rules, Account&, const Dict&) {
    List list;
    for (auto& product : rules.list("payment_products")) list.push_back({{"product_id", product.at("product_id")}});
    return list;
}

// The order matters: the limit is checked against the count before this purchase is added, and the
// price is taken before anything is given.
void buy(RequestContext& context) {
    auto& account = context.me();
    int id = context.number("p"), quantity = context.number("q");
    auto& product = context.entry("products", id);
    // isOffered wouldn't stop these: zero or a negative number is never more than what is left of
    // a limit.
    if (quantity < 1) throw Refusal("[[error_unknown]]");
    if (!isOffered(account, product, countOf(id), productPeriods, quantity)) throw Refusal("[[error_sold_out]]");
    context.pay(objectAt(product, "requirement"), quantity);
    // The product's count grows by the quantity, "purchase" by one for each request: buying 3 at
    // once adds 3 and 1.
    account.done[countOf(id)] += quantity;
    account.done["purchase"] += 1;
    double awakening = 0;
    readOptional(product, "awakening_chance", awakening);
    // Adds up over purchases: a chance of 0.05 bought three times raises the bonus by 0.15.
    account.awakeBoughtBonus += awakening * quantity;
    context.reply["reward"] = context.give(rewardOf(account, product), quantity);
}

// --- Payments. The store that this server trusts is its own: a receipt is right if it names an order.

void order(RequestContext& context) {
    // Gives nothing yet and counts nothing; it notes which product the payload stands for, and
    // credit does the rest.
    auto& account = context.me();
    int id = context.number("k");
    auto& product = context.entry("payment_products", id);
    auto subscription = account.subscriptions.find(id);
    bool runs =
        subscription != account.subscriptions.end() && DateTimeHelper::getCurrentTimeStamp() < subscription->second.end;
    // A subscription can be ordered again once its end is reached, not before.
    if (runs) throw Refusal("[[shop_running]]");
    if (!isOffered(account, product, countOfPayment(id), paymentPeriods, 1)) throw Refusal("[[error_sold_out]]");
    // The buyer's id stands first, as verify reads it from there. A new id makes the payload
    // unique, as in "42-917".
    auto payload = std::to_string(account.id) + "-" + std::to_string(account.newId());
    account.orders[payload] = id;
    context.reply["payment_payload"] = payload;
    context.reply["product_id"] = product.at("product_id");
}

// Once for each receipt. Whoever sends it again hears what it brought.
Dict credit(RequestContext& context, Account& account, const std::string& payload) {
    if (auto paid = account.receipts.find(payload); paid == account.receipts.end()) {
        auto order = account.orders.find(payload);
        if (order == account.orders.end()) throw Refusal("[[error_receipt]]");
        // Copied before the erase, which makes the iterator invalid. With the order gone, the
        // payload lives on as a receipt alone.
        int id = order->second;
        account.orders.erase(order);
        auto& product = context.entry("payment_products", id);
        // The receipt keeps the product and the heroes that came, so that the answer can be put
        // together again without a second grant.
        auto& receipt = account.receipts[payload] = {id, {}};
        for (auto* part : {"reward", "sale_reward"}) {
            auto& bundle = objectAt(product, part);
            auto heroes = context.rules.grant(account, bundle);
            receipt.heroes.insert(receipt.heroes.end(), heroes.begin(), heroes.end());
            // Sums the credits of both parts: 60 in the reward and 6 in the sale reward make 66.
            account.done["pay"] += numberAt(bundle, "credit");
        }
        account.done[countOfPayment(id)] += 1;
        account.done["payments"] += 1;
        if (int days = numberAt(objectAt(objectAt(product, "extra"), "subscription"), "day")) {
            auto now = DateTimeHelper::getCurrentTimeStamp();
            auto& subscription = account.subscriptions[id];
            // A new subscription, or one that has run out, starts from now; one that still runs
            // keeps its end, and the days are added to that.
            if (subscription.end <= now) subscription = {now, Rules::dayOf(now) - 1};
            subscription.end += days * DateTimeHelper::day;
        }
    }
    // From here on the first request and a repeated one are treated alike: the reply is built from
    // the product and the receipt.
    auto& receipt = account.receipts.at(payload);
    auto& product = context.entry("payment_products", receipt.product);
    Reward all(objectAt(product, "reward"));
    all.addReward(Reward(objectAt(product, "sale_reward")));
    return Replies::given(account, all.rewardDict, receipt.heroes);
}

// The account that ordered gets it, whoever plays on the device by now.
void verify(RequestContext& context) {
    // The receipt is itself JSON text, and the payload that order handed out is a field in it.
    auto payload = textAt(parseJsonObject(context.text("r")), "developerPayload").value_or("");
    // atoi stops at the dash, so "42-917" gives 42; text without a leading number gives 0.
    int buyer = std::atoi(payload.c_str());
    auto other = buyer == context.me().id ? std::nullopt : context.accounts.byId(buyer);
    // The other account may not have been used for long, so time has to catch up with it before
    // goods are added.
    if (other) context.rules.pass(*other, DateTimeHelper::getCurrentTimeStamp());
    Dict given = credit(context, other ? *other : context.me(), payload);
    auto& paid = (other ? *other : context.me()).receipts.at(payload);
    auto& product = context.entry("payment_products", paid.product);
    // The product that the client names must be the one that was ordered. This stands before the
    // save, so a mismatch doesn't write the other account.
    if (textAt(product, "product_id") != context.text("p")) throw Refusal("[[error_receipt]]");
    // The player on the device isn't told of a reward that went to someone else; the reply then
    // has no "reward".
    if (other)
        context.accounts.save(*other);
    else
        context.reply["reward"] = std::move(given);
    context.reply["ref_price"] = textAt(product, "usd").value_or("");
}

// --- Videos: each is offered once, and pays when it was watched to its end.

void offerVideo(RequestContext& context) {
    // A new offer replaces the last one, so just the latest id can be paid out.
    auto& account = context.me();
    account.video = std::to_string(account.newId());
    context.reply["user_advertisement_transaction_id"] = account.video;
    context.reply["reward"] = objectAt(context.rules.world(), "video_reward");
}

void endVideo(RequestContext& context) {
    auto& account = context.me();
    // A video that wasn't watched to its end is no error: nothing is given, and the offer stays
    // open.
    if (context.number("f") != 1) return;
    // The check for empty is needed: after a payout the stored id is empty, and a request without
    // an id would match it.
    if (account.video.empty() || context.text("u") != account.video) throw Refusal("[[error_unknown]]");
    // Cleared as it is paid, so the same id doesn't pay twice.
    account.video.clear();
    context.rules.grant(account, objectAt(context.rules.world(), "video_reward"));
}

// Cancelling an order is short enough to stand here: it erases the payload from the current
// player's orders, and an unknown one changes nothing.
constexpr Topic::Action actions[] = {
    {"b", "b", buy},        {"p", "p", order},
    {"p", "v", verify},     {"p", "d", [](RequestContext& context) { context.me().orders.erase(context.text("p")); }},
    {"d", "i", offerVideo}, {"d", "e", endVideo}};
constexpr Topic::Section sections[] = {{"sp", products}, {"pp", payments}, {"ps", storeProducts}};
} // namespace

// Both tables last as long as the program, so the Topic may refer to them without a copy.
Topic shopTopic() {
    return {actions, sections};
}
