#pragma once
#include "engine/device/StoreKit.h"

// The store of phones that keep nothing for the game: each receipt lies in a list of our own until the server has
// answered it. The list outlives logouts; each account sends its own.
class AppleStore final : public Billing {
public:
    AppleStore();

    bool hasOrders() const override { return false; }
    bool isLoaded() const override { return StoreKit::GetInstance().isLoaded(); }
    std::vector<StorePurchase> stillHeld() const override;
    void retrieveProducts() override;
    void purchase(const std::string& id, const std::string&) override { StoreKit::GetInstance().buy(id); }
    void consume(const StorePurchase& purchase) override;

private:
    void finish(const StoreTransaction& transaction);
};
