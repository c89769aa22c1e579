/*
 * Keeps the receipts of paid transactions as one JSON object in the global defaults, keyed by
 * transaction id. finish adds a receipt before it reports the purchase, stillHeld lists those that
 * concern the current account, and consume removes one. Each change reads the whole object, alters
 * it and writes it back.
 */
#include "game/purchases/AppleStore.h"

#include "game/core/JsonText.h"
#include "game/core/UserDefaultZManager.h"
#include "game/model/Entries.h"
#include "game/model/User.h"

#include <boost/json/serialize.hpp>

namespace {
constexpr std::string_view key = "iapDataDict";

Dict pendingReceipts() {
    return parseJsonObject(UserDefaultZManager::GetInstance().Load<std::string>(key, FileType::GlobalDefault));
}
void save(const Dict& receipts) {
    UserDefaultZManager::GetInstance().Save(boost::json::serialize(receipts), key, FileType::GlobalDefault);
}
} // namespace

AppleStore::AppleStore() {
    StoreKit::GetInstance().updated.add([this](const StoreTransaction& transaction) { finish(transaction); });
}

void AppleStore::retrieveProducts() {
    auto& kit = StoreKit::GetInstance();
    std::vector<std::string> ids;
    for (auto& [id, product] : products) ids.push_back(id);
    kit.load(ids);
    // Products that the kit doesn't return keep the entry they had. The base class comes last,
    // when the others are filled in.
    for (auto& [id, product] : kit.products) products[id] = product;
    Billing::retrieveProducts();
}

void AppleStore::finish(const StoreTransaction& transaction) {
    using enum StoreTransaction::State;
    bool paid = transaction.state == Purchased || transaction.state == Restored;
    if (paid) {
        // Stored before purchased is raised, so its handlers already find the receipt in
        // stillHeld. A transaction delivered twice overwrites its own entry.
        Dict receipts = pendingReceipts();
        receipts[transaction.id] = Dict{{"account_id", std::to_string(User::current()->account_id)},
                                        {"product_identifier", transaction.productId},
                                        {"transaction_identifier", transaction.id},
                                        {"receipt", transaction.receipt}};
        save(receipts);
    }
    purchased({paid, transaction.code, transaction.message, {transaction.productId, transaction.receipt, {}, {}}});
}

std::vector<StorePurchase> AppleStore::stillHeld() const {
    std::vector<StorePurchase> own;
    // What the phone delivered before the account was read has the owner 0: it is for whoever plays next.
    std::string account = std::to_string(User::current()->account_id), nobody = "0";
    for (auto& [id, entry] : pendingReceipts()) {
        if (!entry.is_object()) continue;
        auto& receipt = entry.get_object();
        // For account 42 this passes the owners 42 and 0 and skips 7, as well as an entry that
        // names no owner.
        if (auto owner = textAt(receipt, "account_id"); owner != account && owner != nobody) continue;
        own.push_back({textAt(receipt, "product_identifier").value_or(""),
                       textAt(receipt, "receipt").value_or(""),
                       {},
                       std::string(id)});
    }
    return own;
}

void AppleStore::consume(const StorePurchase& purchase) {
    Dict receipts = pendingReceipts();
    // A payload that is no stored transaction id writes nothing, but the base class still hears of
    // the purchase.
    if (auto found = receipts.find(purchase.payload); found != receipts.end()) {
        receipts.stable_erase(found);
        save(receipts);
    }
    Billing::consume(purchase);
}
