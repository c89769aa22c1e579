#pragma once
#include "engine/ui/Grid.h"
#include "engine/ui/ScrollView.h"
#include "game/purchases/PaymentRequests.h"

class UI_ShopItemListNode;

// Crystals for money: a tab of the shop, a popup over whatever lacks them, and a screen of its own
class CrystalList : public Component {
public:
    void load();
    Signal<> bought;

    Ref<ScrollView> scrollView;
    Ref<Grid> shopGrid;
    int leastCells = 0; // filled up with closed ones
    bool showsHidden = false, offersCard = false;
    bool thanks = false; // shows what was bought
    FIELDS(CrystalList, NoFields, scrollView, shopGrid, leastCells, showsHidden, offersCard, thanks)

    // Limited ones first, each kind by its order
    static ShopPaymentProductList inOrder(ShopPaymentProductList products, PaymentStore store, bool hiddenToo);

protected:
    void onCreated() override;
    void onEnabled() override;

private:
    Routine loading();
    Routine buying(std::shared_ptr<const ShopPaymentProduct> product);
    void show();
    UI_ShopItemListNode* addCell();
    std::optional<ShopPaymentProductList> _products; // as last heard of
};
