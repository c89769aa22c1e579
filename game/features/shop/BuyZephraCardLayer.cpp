/*
 * Fills a grid with products from the payment list and keeps in channel which payment toggle is
 * on. Each Show() asks the server again, and the rows change only when the answer has come. The
 * channel has no part in the request or in the filter, so another toggle does not change the rows.
 */
#include "engine/ui/Grid.h"
#include "engine/ui/Toggle.h"
#include "game/hub/LobbyScreen.h"
#include "game/net/ServerConnection.h"
#include "game/purchases/PaymentRequests.h"
#include "game/purchases/UI_ShopItemListNode.h"
#include "game/ui/widgets/GridRows.h"

namespace {
// The spelling matters: these names are compared with the first word of each toggle's object name,
// so renaming one here cuts its toggle off.
enum class shopChannelType { None, GooglePlay, MyCard };
ENUMERATORS(shopChannelType, None, GooglePlay, MyCard)
} // namespace

// Which ways to pay there are, and what for. Nothing is sold here: the card's page does that.
class BuyZephraCardLayer final : public LobbyScreen {
public:
    struct BuyZephraCardLayerInfo : LayerInfo {};
    void init(const LayerInfo&) override {
        for (auto* toggle : payChannelGrid->componentsBelow<Toggle>())
            toggle->changed.add(this, [this] { onToggleValueChange(); });
    }
    void Show() override {
        LobbyScreen::Show();
        start(load());
    }
    void onToggleValueChange() { // the first word of its name says which
        channel = shopChannelType::None;
        for (auto* toggle : payChannelGrid->componentsBelow<Toggle>())
            if (toggle->value()) {
                std::string_view name = toggle->object().name;
                // "MyCard 2" gives MyCard. A name without a space is taken whole, since substr()
                // then runs to its end, and an unknown word leaves None.
                channel = enumFromName<shopChannelType>(name.substr(0, name.find(' '))).value_or(channel);
                return;
            }
    }

    shopChannelType channel = shopChannelType::None;
    Ref<Grid> shopGrid;
    Ref<Object> payChannelGrid, empty;
    FIELDS(BuyZephraCardLayer, LobbyScreen, shopGrid, payChannelGrid, empty)

private:
    Routine load() {
        auto products = co_await ServerConnection::GetInstance().ask(
            ActionPaymentProductList(PaymentProductType::Package, PaymentStore::Apple));
        // After a failed request the rows and the empty note stay as they were.
        if (!products) co_return;
        std::erase_if(*products, [](auto& product) { return product->payment_store_id != "2"; });
        // Stable, so products of equal order keep the server's sequence.
        std::ranges::stable_sort(*products, {}, [](auto& product) { return product->order; });
        fillRows<UI_ShopItemListNode>(*shopGrid, "UI_ShopItemListNode", *products,
                                      [](auto& cell, auto& product) { cell.show(product); });
        empty->setActive(products->empty());
    }
};
COMPONENT(BuyZephraCardLayer)
LOBBY_SCREEN(BuyZephraCardLayer, {.background = BGTag::StageMap})
