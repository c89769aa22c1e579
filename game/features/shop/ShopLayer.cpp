/*
 * Shows the shop as a short list in which each entry either opens another screen or starts a
 * purchase at once. The entries are a fixed table of icon, title and method, from which the rows
 * and their clicks are made. Showing the screen also puts up the text of a valid shop promotion
 * and starts an endless routine for the goddess. A second, plain screen for gift packs is
 * registered at the end and opened from the list by its name.
 */
#include "engine/anim/SkeletonAnimation.h"
#include "engine/text/TextStore.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/TouchArea.h"
#include "game/core/InfoController.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/LocalSettingData.h"
#include "game/model/Promotion.h"
#include "game/net/ServerConnection.h"
#include "game/purchases/ShopManager.h"
#include "game/ui/SoundZManager.h"
#include "game/ui/widgets/GridRows.h"

// An entry of the list
class UI_ShopListNode : public Component {
public:
    void init(std::string_view sprite, std::string_view name) {
        icon->setSprite(sprite);
        productNameLabel->setText(localised(name));
    }
    Ref<TouchArea> button;
    Ref<Sprite> icon;
    Ref<Label> productNameLabel;
    FIELDS(UI_ShopListNode, NoFields, button, icon, productNameLabel)
};
COMPONENT(UI_ShopListNode)

// The shop as a short list: what other screens lack most often
class ShopLayer final : public LobbyScreen {
public:
    struct ShopLayerInfo : LayerInfo {};
    void init(const LayerInfo&) override;
    void Show() override;

    Ref<Grid> shopGrid;
    Ref<Label> promotionLabel;
    Ref<SkeletonAnimation> goddess;
    FIELDS(ShopLayer, LobbyScreen, shopGrid, promotionLabel, goddess)

private:
    // Screens are pushed by name, so these strings must match the names they are registered under.
    void open(std::string_view screen) { LobbySceneController::GetInstance().push(screen); }
    void getZephraProduct() { open("BuyZephraAnLayer"); }
    void getGiftPackProduct() { open("BuyGiftPackLayer"); }
    // Recovering energy has to ask the server first, so it is started as a routine.
    void onRecoverEnergy() { start(recoverEnergy()); }
    void onBuyHeroLimit() { ShopManager::GetInstance().buy(ShopUserItem::HeroLimit); }
    void onBuyFriendLimit() { ShopManager::GetInstance().buy(ShopUserItem::FriendLimit); }
    Routine recoverEnergy();
    Routine updateGoddessAnim();
};
COMPONENT(ShopLayer)
LOBBY_SCREEN(ShopLayer, {.background = BGTag::StageMap})

void ShopLayer::init(const LayerInfo&) {
    struct Entry {
        std::string_view icon, title;
        void (ShopLayer::*open)();
    };
    // The rows appear in this order. A new entry needs a method without parameters that returns
    // nothing, as the table holds pointers to such methods.
    constexpr Entry entries[] = {{"icon_credit", "[[common_shop_zephra]]", &ShopLayer::getZephraProduct},
                                 {"nav_gift", "[[common_shop_gift_pack]]", &ShopLayer::getGiftPackProduct},
                                 {"icon_energy", "[[common_shop_energy]]", &ShopLayer::onRecoverEnergy},
                                 {"nav_heroes", "[[common_shop_hero_limit]]", &ShopLayer::onBuyHeroLimit},
                                 {"icon_friend", "[[common_shop_frd_limit]]", &ShopLayer::onBuyFriendLimit}};
    fillRows<UI_ShopListNode>(*shopGrid, "UI_ShopListNode", entries, [this](auto& node, auto& entry) {
        node.init(entry.icon, entry.title);
        // The method is copied into the handler, because the table is local and gone by the time
        // of a click.
        node.button->clicks.add(this, [this, open = entry.open] { (this->*open)(); });
    });
}

void ShopLayer::Show() {
    LobbyScreen::Show();
    auto promotions = InfoController::GetInstance().getInstanceInfo<PromotionList>();
    // Without a promotion list an empty one is walked through. If several shop promotions are
    // valid, the last one's text stays.
    for (auto& promotion : promotions ? *promotions : PromotionList())
        if (promotion->type == Promotion::PromotionType::Shop && promotion->eventValid())
            promotionLabel->setText(localised(promotion->description));
    // The label's parent is what gets hidden, so whatever surrounds the text goes with it when
    // there is none.
    promotionLabel->object().parent()->setActive(!promotionLabel->text().empty());
    start(updateGoddessAnim());
}

Routine ShopLayer::recoverEnergy() { // its price may have changed
    auto lists = co_await ServerConnection::GetInstance().ask(ActionGetShopProductList(ShopProductType::Energy));
    // A failed request or an empty list buys nothing; otherwise the first product of the answer is
    // bought.
    if (lists && !lists->shopProducts.empty()) co_await ShopManager::GetInstance().buy(lists->shopProducts.front());
}

Routine ShopLayer::updateGoddessAnim() {
    // Read once, so a change of the setting counts only when the routine starts again.
    bool sale = LocalSettingData::current()->toggleShopBanner;
    // Each round takes 6.1 seconds, 1.1 happy and 5 idle. Without a sale the two sounds alternate,
    // beginning with "#sfx_1011"; during one the same sound is played each time.
    for (bool second = false;; second = !second) {
        SoundZManager::Play(sale ? "#sfx_1013" : second ? "#sfx_1012" : "#sfx_1011");
        goddess->setAnimation("emo_happy", true);
        co_await seconds(1.1);
        goddess->setAnimation("idle00", true);
        co_await seconds(5);
    }
}

// Adds only its registration and background to LobbyScreen, and takes nothing from the info it is
// given.
class BuyGiftPackLayer final : public LobbyScreen {
public:
    struct BuyGiftPackLayerInfo : LayerInfo {};
    void init(const LayerInfo&) override {}
};
COMPONENT(BuyGiftPackLayer)
LOBBY_SCREEN(BuyGiftPackLayer, {.background = BGTag::StageMap})
