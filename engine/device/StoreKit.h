#pragma once
#include "engine/device/Billing.h"

// The phone's store where purchases end as transactions with receipts. A desktop has none: it never loads and sells
// nothing.
struct StoreTransaction {
    enum class State { Purchased, Failed, Deferred, Restored };
    State state = State::Failed;
    std::string productId, id, receipt;
    int code = 0;
    std::string message;
};

class StoreKit {
public:
    virtual ~StoreKit() = default;
    static StoreKit& GetInstance() { return World::current().service<StoreKit>(); }

    Signal<const StoreTransaction&> updated; // also for purchases that were allowed only later

    virtual void load(const std::vector<std::string>& /*productIds*/) {}
    virtual bool isLoaded() const { return false; }
    virtual void buy(const std::string& id) {
        World::current().post([this, id] { updated({StoreTransaction::State::Failed, id, {}, {}, 1, "no store"}); });
    }
    std::map<std::string, StoreProduct> products; // once they are loaded
};
