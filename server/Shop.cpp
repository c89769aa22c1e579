#include "game/core/DateTimeHelper.h"
#include "game/core/JsonText.h"
#include "server/Replies.h"
#include "server/Requests.h"

#include <boost/json/serialize.hpp>

using boost::json::serialize;

namespace {
std::string countOf(int product) {
    return "product_" + std::to_string(product);
}
std::string countOfPayment(int product) {
    return "payment_" + std::to_string(product);
}

// What products of both kinds tell. They are sold without a limit unless they say otherwise.
Dict common(const Account& account, const Dict& product, const std::string& count,
            std::initializer_list<const char*> periods) {
    Dict made;
    for (auto* text : {"name", "description", "popup_description", "popup_info"})
        made[text] = textAt(product, text).value_or("");
    made["hidden"] = numberAt(product, "hidden");
    made["order"] = numberAt(product, "order");
    auto& limits = objectAt(product, "limit");
    for (auto* period : periods) {
        std::string name = period;
        made["purchase_limit_" + name] = numberAt(limits, period);
        made["purchase_count_" + name] = name == "overall"  ? account.total(count)
                                         : name == "weekly" ? account.since(account.week, count)
                                                            : account.since(account.day, count);
    }
    for (auto* text : {"requirement", "reward", "sale_reward", "extra"})
        made[text] = serialize(objectAt(product, text));
    return made;
}

Value products(const Rules& rules, Account& account, const Dict& wanted) {
    int type = numberAt(wanted, "type") + numberAt(wanted, "y");
    bool featured = numberAt(wanted, "f") == 1;
    List list;
    for (auto& entry : rules.list("products")) {
        auto& product = entry.as_object();
        if ((type && numberAt(product, "type") != type) || (featured && numberAt(product, "featured") != 1)) continue;
        int id = numberAt(product, "id");
        Dict made{{"shop_product_id", id}, {"type", product.at("type")}, {"popup_type", product.at("popup_type")}};
        for (auto& [key, value] : common(account, product, countOf(id), {"overall", "daily", "refresh"}))
            made[key] = value;
        made["refresh_ts"] = Rules::nextDay(DateTimeHelper::getCurrentTimeStamp());
        list.push_back(std::move(made));
    }
    return list;
}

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
        for (auto& [key, value] :
             common(account, product, countOfPayment(id), {"overall", "daily", "weekly", "period"}))
            made[key] = value;
        list.push_back(std::move(made));
    }
    return list;
}

Value storeProducts(const Rules& rules, Account&, const Dict&) {
    List list;
    for (auto& product : rules.list("payment_products")) list.push_back({{"product_id", product.at("product_id")}});
    return list;
}

void buy(RequestContext& context) {
    auto& account = context.me();
    int id = context.number("p"), quantity = context.number("q");
    auto& product = context.entry("products", id);
    if (quantity < 1) throw Refusal("[[error_unknown]]");
    auto& limits = objectAt(product, "limit");
    auto exceeds = [&](const char* period, int count) {
        int limit = numberAt(limits, period);
        return limit > 0 && quantity > limit - count;
    };
    int today = account.since(account.day, countOf(id));
    if (exceeds("overall", account.total(countOf(id))) || exceeds("daily", today) || exceeds("refresh", today))
        throw Refusal("[[error_sold_out]]");
    context.pay(objectAt(product, "requirement"), quantity);
    account.done[countOf(id)] += quantity;
    account.done["purchase"] += 1;
    double awakening = 0;
    readOptional(product, "awakening_chance", awakening);
    account.awakeBoughtBonus += awakening * quantity;
    context.reply["reward"] = context.give(objectAt(product, "reward"), quantity);
}

// --- Payments. The store that this server trusts is its own: a receipt is right if it names an open order.

void order(RequestContext& context) {
    int id = context.number("k");
    auto& product = context.entry("payment_products", id);
    auto payload = std::to_string(context.me().id) + "-" + std::to_string(context.me().newId());
    context.me().orders[payload] = id;
    context.reply["payment_payload"] = payload;
    context.reply["product_id"] = product.at("product_id");
}

void verify(RequestContext& context) {
    auto& account = context.me();
    auto order = account.orders.find(textAt(parseJsonObject(context.text("r")), "developerPayload").value_or(""));
    if (order == account.orders.end()) throw Refusal("[[error_unknown]]");
    int id = order->second;
    auto& product = context.entry("payment_products", id);
    if (ObjectExtensions::ToText(product.at("product_id")) != context.text("p")) throw Refusal("[[error_unknown]]");
    account.orders.erase(order);
    account.done[countOfPayment(id)] += 1;
    account.done["payments"] += 1;
    account.done["pay"] += numberAt(objectAt(product, "reward"), "credit");
    context.reply["reward"] = context.give(objectAt(product, "reward"));
}

// --- Videos: each is offered once, and pays when it was watched to its end.

void offerVideo(RequestContext& context) {
    auto& account = context.me();
    account.video = std::to_string(account.newId());
    context.reply["user_advertisement_transaction_id"] = account.video;
    context.reply["reward"] = objectAt(context.rules.world(), "video_reward");
}

void endVideo(RequestContext& context) {
    auto& account = context.me();
    if (context.number("f") != 1 || account.video.empty() || context.text("u") != account.video) return;
    account.video.clear();
    context.rules.grant(account, objectAt(context.rules.world(), "video_reward"));
}

constexpr Topic::Action actions[] = {
    {"b", "b", buy},        {"p", "p", order},
    {"p", "v", verify},     {"p", "d", [](RequestContext& context) { context.me().orders.erase(context.text("p")); }},
    {"d", "i", offerVideo}, {"d", "e", endVideo}};
constexpr Topic::Section sections[] = {{"sp", products}, {"pp", payments}, {"ps", storeProducts}};
} // namespace

Topic shopTopic() {
    return {actions, sections};
}
