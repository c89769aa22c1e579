#pragma once
#include "engine/scene/World.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

struct StorePurchase {
    std::string productId, data, signature, payload; // data as the store signed it; payload as the server gave it
};

struct StoreProduct {
    std::string description, price; // in the player's language and currency
};

struct BillingResult {
    bool success = true;
    int code = 0;
    std::string message;
    StorePurchase purchase; // on results of purchases
};

// The phone's store. Each call is answered by its signal, on a later frame. A desktop's store knows the products, holds
// nothing and cancels each purchase.
class Billing {
public:
    virtual ~Billing() = default;
    static Billing& GetInstance() { return World::current().service<Billing>(); }

    Signal<const BillingResult&> connected, productsRetrieved, purchased, consumed;

    virtual void addProduct(const std::string& id) { products.try_emplace(id); }
    virtual void connect(const std::string& /*publicKey*/) { answer(connected, {}); }
    virtual void retrieveProducts() { answer(productsRetrieved, {}); }
    virtual void purchase(const std::string& id, const std::string& payload) {
        answer(purchased, {false, 1, "there is no store on this device", {id, {}, {}, payload}});
    }
    virtual void consume(const StorePurchase& purchase) { answer(consumed, {true, 0, {}, purchase}); }

    virtual bool hasOrders() const { return true; } // it passes the server's payload on
    virtual bool isLoaded() const { return true; }
    virtual std::vector<StorePurchase> stillHeld() const { return held; }

    std::map<std::string, StoreProduct> products;
    std::vector<StorePurchase> held; // bought and not yet consumed

protected:
    static void answer(Signal<const BillingResult&>& signal, BillingResult result) {
        World::current().post([&signal, result = std::move(result)] { signal(result); });
    }
};
