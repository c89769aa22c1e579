/*
 * Lays the available packages out on pages and keeps one of them selected, which the banner, name,
 * rewards, price and buy button follow. show() runs at each opening and again when the manager
 * reports a new list while the popup is active, so the nodes are filled anew after a purchase that
 * changes the list. With no package left it goes out through onLeftBtnClick().
 */
#include "game/features/shop/LevelUpPackagePopupController.h"

#include "engine/text/TextStore.h"
#include "game/core/DateTimeHelper.h"
#include "game/core/Texts.h"
#include "game/features/shop/LevelUpPackageZManager.h"
#include "game/features/shop/ProductInfoRows.h"
#include "game/features/shop/ProductPrice.h"
#include "game/net/UIAtlasManager.h"
#include "game/ui/PoolHelper.h"

#include <fmt/format.h>

COMPONENT(UI_LevelUpPackageNode)
COMPONENT(LevelUpPackagePopupController)

namespace {
constexpr int perPage = 3;
}

void UI_LevelUpPackageNode::init(IProductPtr package) {
    iProduct = std::move(package);
    levelLabel->setText(levelText(iProduct->levelUp()));
    if (UIAtlasManager::SetSprite(iProduct->levelPackageIconAsset(), *iconTexture)) {
        constexpr float largest = 190;
        iconTexture->takeNaturalSize();
        auto size = iconTexture->size();
        // One factor for both sides keeps the proportions: 380 by 190 becomes 190 by 95, and a
        // smaller picture grows until its longer side is 190.
        iconTexture->setSize(size * (largest / std::max(size.x, size.y)));
    }
    lockedSprite->setActive(isExpired());
    timeContainer->through(iProduct->since_lv_up_end_ts);
    timeContainer->over.add(this, [this] { lockedSprite->setActive(true); });
}
void UI_LevelUpPackageNode::setSelected(bool selected) {
    selectedFrame->setActive(selected);
}
bool UI_LevelUpPackageNode::isExpired() const {
    // The comparison is strict, so in the very second of its end a package still counts as open.
    return !iProduct->canPurchase() || iProduct->since_lv_up_end_ts < DateTimeHelper::getCurrentTimeStamp();
}

void LevelUpPackagePopupController::init() {
    LevelUpPackageZManager::GetInstance().productListDidUpdated.add(this, [this] {
        if (isActive()) show();
    });
}

void LevelUpPackagePopupController::show() {
    auto packages = LevelUpPackageZManager::GetInstance().availProductList();
    if (packages.empty()) return onLeftBtnClick();
    std::vector<IProductList> pages;
    for (auto& package : packages) {
        // Seven packages give pages of 3, 3 and 1.
        if (pages.empty() || pages.back().size() == perPage) pages.emplace_back();
        pages.back().push_back(package);
    }
    auto offer = [this](auto& node, auto& package) {
        node.init(package);
        node.button->clicks.add(this, [this, &node] { select(node); });
        // The node locks itself when its time is over; the button needs its own listener, as the
        // node that ran out may be the selected one.
        node.timeContainer->over.add(this, [this] { updateBuyBtn(); });
    };
    pager->show<Grid>("LevelUpPackagePage", pages, [&](auto& page, auto& shown) {
        fillRows<UI_LevelUpPackageNode>(page, "UI_LevelUpPackageNode", shown, offer);
    });
    // The list is not empty here, so there is a first node. Every rebuild selects it, whatever was
    // selected before.
    select(*pager->uiGrid->object().componentBelow<UI_LevelUpPackageNode>());
}

void LevelUpPackagePopupController::select(UI_LevelUpPackageNode& node) {
    // The old frame goes off before the new one comes on, so a second tap on the same node leaves
    // it framed.
    if (_selectedNode) _selectedNode->setSelected(false);
    _selectedNode = &node;
    node.setSelected(true);
    auto& product = *node.iProduct;
    UIAtlasManager::SetSprite(product.levelPackageBannerAsset(), *bannerTexture);
    nameLabel->setText(localised(product.name));
    showRewards(*rewardGrid, product);
    ProductPrice::of(product).show(*priceLabel, *creditSprite, 0, 200);
    updateBuyBtn();
}

void LevelUpPackagePopupController::updateBuyBtn() {
    buyButton->setTouchable(_selectedNode && !_selectedNode->isExpired());
}

Routine LevelUpPackagePopupController::buying() {
    if (!_selectedNode) co_return;
    // Blocks a second tap while the purchase runs. Afterwards the button is judged by the node
    // selected then, which may be another one.
    buyButton->setTouchable(false);
    co_await LevelUpPackageZManager::GetInstance().buy(_selectedNode->iProduct);
    updateBuyBtn();
}
