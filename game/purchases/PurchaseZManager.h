#pragma once
#include "engine/device/Billing.h"
#include "game/purchases/PaymentRequests.h"
#include "game/purchases/Purchase.h"

#include <set>

// Sells for money, through the phone's store. Whoever has paid gets what he paid for, exactly once: whatever the store
// still holds is credited by the next `settle`, whenever the game was killed or a reply was lost.
class PurchaseZManager {
public:
    static PurchaseZManager& GetInstance() { return World::current().service<PurchaseZManager>(); }
    PurchaseZManager();

    // Says itself why something can't be had. Nothing happens while another purchase runs.
    Awaited<Purchase> buyPaymentProduct(std::shared_ptr<const ShopPaymentProduct> product);
    bool isPurchasing() const { return _buying.running(); }

    // Called when the lobby opens and whenever something is for sale. Not before the account was read.
    RoutineHandle settle();

    static PaymentStore store();
    static std::string priceOf(const std::string& productId); // as the store writes it; empty if it doesn't know

private:
    Returning<Purchase> buy(std::shared_ptr<const ShopPaymentProduct> product);
    Routine withdraw(BillingResult refused);
    Routine creditWhatIsHeld();
    Routine credit(StorePurchase held);

    Awaited<Purchase> _buying;
    RoutineHandle _settling;
    std::optional<BillingResult> _answer; // of the store
    WaitList _answered;
    std::set<std::string> _open; // what the store holds and the server couldn't be asked about, by its data
    std::map<std::string, ResponseParserHelper::GivenReward> _credited; // by product, since the last purchase began
    std::set<std::string> _creditedToOthers;                            // of this device
};
