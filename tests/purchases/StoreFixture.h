#pragma once
#include "game/purchases/PurchaseZManager.h"
#include "server/PlayStore.h"
#include "tests/PlayerTest.h"

// A player with a store that sells for play money
struct StoreTest : PlayerTest {
    PlayStore* store = nullptr;

    template <class Result> Result result(Asked<Result> asked) { // throws if the request fails
        world.runUntil([&] { return !asked.running(); });
        return asked.value().result.value();
    }

    StoreTest() { openStore(); }
    void openStore() { // with what it held when the program ended
        store = static_cast<PlayStore*>(
            &world.provide<Billing>(std::make_unique<PlayStore>(PACKED_CONTENT, data / "store.json")));
        store->retrieveProducts();
    }
    std::shared_ptr<const ShopPaymentProduct> payment(std::string_view id) {
        auto all = result(
            ServerConnection::GetInstance().ask(ActionPaymentProductList(PaymentStore::Google, {std::string(id)})));
        return all.empty() ? nullptr : all[0];
    }
    int credit() { return ObjectExtensions::ToInt(user().at("credit")); } // as the server knows it
};
