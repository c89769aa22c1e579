/*
 * A store on this machine: products and prices come from the server's content, and what was bought
 * is kept in a JSON file until it is consumed. purchase() starts sell(), which may wait for the
 * player's answer, saves the purchase and then reports through answer(). consume() takes it out of
 * held, after which the product can be bought again.
 */
#include "server/PlayStore.h"

#include "engine/base/Log.h"
#include "engine/data/Records.h"
#include "engine/text/TextStore.h"
#include "game/core/JsonText.h"
#include "game/core/WholeFile.h"
#include "game/model/Entries.h"

#include <boost/json/serialize.hpp>

namespace {
// Sold is 0 and Cancelled 1 by their order, and they go out in BillingResult, so a name put before
// them would change the codes.
enum Answer { Sold, Cancelled, AlreadyOwned = 7 };
} // namespace

PlayStore::PlayStore(const std::filesystem::path& content, std::filesystem::path file) : _file(std::move(file)) {
    auto world = parseJsonObject(readWholeFile(content / "server/server.json").value_or(""));
    for (auto& entry : listAt(world, "payment_products")) {
        auto& product = entry.as_object();
        auto id = textAt(product, "product_id").value_or("");
        _prices[id] = "$" + textAt(product, "usd").value_or("");
        products[id].description = textAt(product, "name").value_or("");
    }
    // Without a file yet, nothing is held.
    for (auto& entry : parseJsonArray(readWholeFile(_file).value_or("[]"))) {
        auto& purchase = held.emplace_back();
        readEntries(entry.as_object(), "id", purchase.productId, "data", purchase.data, "signature", purchase.signature,
                    "payload", purchase.payload);
    }
}

void PlayStore::retrieveProducts() {
    // Prices wait in _prices until the client asks; before that a product has only its
    // description.
    for (auto& [id, product] : products)
        if (auto price = _prices.find(id); price != _prices.end()) product.price = price->second;
    answer(productsRetrieved, {});
}

void PlayStore::purchase(const std::string& id, const std::string& payload) {
    World::current().start(sell(id, payload));
}

// Takes its texts by value, since it can go on after purchase() has returned and references would
// then dangle.
Routine PlayStore::sell(std::string id, std::string payload) {
    // Begins as the refusal for a product still held; the branch below replaces it. Without ask
    // the sale goes through at once.
    BillingResult result{false, AlreadyOwned, "already owned", {id, {}, {}, payload}};
    if (!std::ranges::count(held, id, &StorePurchase::productId)) {
        bool pays = !ask || co_await ask(products[id]);
        result.success = pays;
        result.code = pays ? Sold : Cancelled;
        result.message = pays ? "" : "cancelled";
    }
    if (result.success) {
        result.purchase.data = boost::json::serialize(Dict{{"productId", id}, {"developerPayload", payload}});
        held.push_back(result.purchase);
        if (!save()) { // nobody pays for what would be forgotten
            held.pop_back();
            result = {false, Cancelled, "the sale can't be kept", {id, {}, {}, payload}};
        }
    }
    answer(purchased, std::move(result));
}

void PlayStore::consume(const StorePurchase& purchase) {
    // Compares the data, which holds both product and payload, not the product alone.
    std::erase_if(held, [&](auto& other) { return other.data == purchase.data; });
    save(); // or it is held again after the next start, and the server knows it
    Billing::consume(purchase);
}

bool PlayStore::save() const try {
    List list;
    for (auto& purchase : held)
        list.push_back({{"id", purchase.productId},
                        {"data", purchase.data},
                        {"signature", purchase.signature},
                        {"payload", purchase.payload}});
    writeWholeFile(_file, boost::json::serialize(list));
    return true;
} catch (const std::exception& error) { // a full disk, say
    logWarning("what the store holds can't be kept: {}", error.what());
    return false;
}
