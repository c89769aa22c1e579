#pragma once
#include "engine/scene/World.h"
#include "game/model/ResponseParserHelper.h"
#include "game/model/ShopProduct.h"

#include <optional>

// What a purchase came to
struct Purchase {
    enum class End {
        Bought,
        Declined, // the player wants to go on without it
        Over      // he can't have it, went to the shop, or a request failed: all has been said
    };
    End end = End::Over;
    ResponseParserHelper::GivenReward given;
    std::optional<ShopProductList> products; // of the section asked for
    explicit operator bool() const { return end == End::Bought; }
};

// A purchase under way. It goes on even if whoever awaits it is gone.
class PurchaseRun {
public:
    PurchaseRun(std::shared_ptr<Purchase> purchase, RoutineHandle run)
        : _purchase(std::move(purchase)),
          _run(std::move(run)) {}
    auto operator co_await() const {
        struct Wait {
            std::shared_ptr<Purchase> purchase;
            decltype(std::declval<const RoutineHandle&>().operator co_await()) end;
            bool await_ready() { return end.await_ready(); }
            void await_suspend(std::coroutine_handle<> at) { end.await_suspend(at); }
            Purchase await_resume() { return std::move(*purchase); }
        };
        return Wait{_purchase, _run.operator co_await()};
    }

private:
    std::shared_ptr<Purchase> _purchase;
    RoutineHandle _run;
};
