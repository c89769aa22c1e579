#pragma once
#include "game/purchases/PurchaseZManager.h"
#include "server/PlayStore.h"
#include "tests/PlayerTest.h"

// A player with a store that sells for play money
struct StoreTest : PlayerTest {
    PlayStore* store = nullptr;

    // What an awaited thing gives
    template <class Awaited> auto result(Awaited awaited) {
        using Result = decltype(awaited.operator co_await().await_resume());
        std::optional<Result> result;
        auto wait = [](Awaited awaited, std::optional<Result>& result) -> Routine { result.emplace(co_await awaited); };
        auto waiting = world.start(wait(std::move(awaited), result));
        world.runUntil([&] { return !waiting.running(); });
        return std::move(**result);
    }

    StoreTest() {
        openStore();
        for (auto& id : {"crystals_60", "crystals_60_first", "crystals_330", "moon_crystals"}) store->addProduct(id);
        store->retrieveProducts();
        auto always = result(ServerConnection::GetInstance().ask(ActionGetShopProductList(ShopProductType::None)));
        InfoController::GetInstance().setInstanceInfo(always.shopProducts); // as the login brings them
    }
    void openStore() { // with what it held when the game was killed
        store = static_cast<PlayStore*>(
            &world.provide<Billing>(std::make_unique<PlayStore>(PACKED_CONTENT, data / "store.json")));
    }
    std::shared_ptr<const ShopPaymentProduct> payment(std::string_view id) {
        auto all = result(
            ServerConnection::GetInstance().ask(ActionPaymentProductList(PaymentStore::Google, {std::string(id)})));
        return all.empty() ? nullptr : all[0];
    }
    int credit() { return ObjectExtensions::ToInt(user().at("credit")); } // as the server knows it
};
