/*
 * Fills a pager with the running banners from the server's promotion list and moves it on by one
 * cell every five seconds. Enabling the strip builds the pages and starts the scrolling routine if
 * there is more than one; a press stops that routine and a release starts it afresh. A tap goes to
 * the banner itself, which keeps its own copy of the promotion and picks the destination from the
 * linked type.
 */
#include "game/features/lobby/BannerStrip.h"

#include "engine/device/Reporting.h"
#include "engine/device/System.h"
#include "engine/text/TextStore.h"
#include "game/core/InfoController.h"
#include "game/core/ObjectExtensions.h"
#include "game/features/lobby/WebAddresses.h"
#include "game/hub/LobbySceneController.h"
#include "game/hub/MissionRoad.h"
#include "game/model/ThemeAccess.h"
#include "game/model/ThemeHelper.h"
#include "game/net/UIAtlasManager.h"
#include "game/ui/PoolHelper.h"

#include <fmt/format.h>

COMPONENT(UI_BannerNode)
COMPONENT(BannerStrip)

// --- One banner

int UI_BannerNode::number(std::string_view key) const {
    // A missing key reads as 0, so callers can't tell it from a stored 0.
    auto* value = _promotion->extraDict.if_contains(key);
    return value ? ObjectExtensions::ToInt(*value) : 0;
}

bool UI_BannerNode::show(const Promotion& promotion, bool hideMark) {
    // show() has to run before follow() or number(), as both read this copy without a null check.
    _promotion = std::make_shared<Promotion>(promotion);
    titleLabel->setText(localised(promotion.title));
    toggleEvent(!hideMark && ThemeHelper::currentBonus(number("themeId")));
    auto* key = promotion.extraDict.if_contains("bannerAssetKey");
    std::string name = key ? ObjectExtensions::ToText(*key) : "";
    // The name is tried under "banners" first, and the atlas manager is asked only if that fails.
    // False from both makes create() take the node away again.
    return picture->setSprite("banners", name) || UIAtlasManager::SetSprite(name, *picture);
}

void UI_BannerNode::follow() const {
    auto& hub = LobbySceneController::GetInstance();
    switch (_promotion->linkedType) {
    case Promotion::LinkedType::Banner: return openTheme();
    case Promotion::LinkedType::Payment: return hub.push("BuyZephraAnLayer");
    case Promotion::LinkedType::Shop: return hub.push("BuyGiftPackLayer");
    case Promotion::LinkedType::URL: return openPage();
    case Promotion::LinkedType::HERO_SUMMON: {
        // Kind 3 opens tab 0 and kind 4 tab 1; any other, also the 0 of a missing key, opens tab
        // 2.
        int type = number("hero_summon_type"); // the server's kinds of summons, as tabs
        return hub.push("HeroSummonLayer", {{"bannerTabIdx", type == 3 ? 0 : type == 4 ? 1 : 2}});
    }
    case Promotion::LinkedType::None: return;
    }
}

void UI_BannerNode::openTheme() const {
    Reporting::GetInstance().event("", "Click", fmt::format("Promotion Id: {}", _promotion->promotionId), 0);
    int themeId = number("themeId");
    // Asked at the tap, because a theme can close while its banner is still on show; then the
    // click is reported but nothing opens.
    if (auto theme = Themes::find(themeId); theme && Theme::isMissionThemeValid(*theme))
        MissionRoad::openTheme(MissionThemeType::None, themeId);
}

void UI_BannerNode::openPage() const {
    if (_promotion->url().empty()) return;
    auto address = withAccount(_promotion->url());
    // Target 1 stays in the game's own web view, any other value hands the address to the system.
    if (_promotion->target() == 1)
        LobbySceneController::GetInstance().showWebView(address, PageLinks::Lead);
    else
        System::GetInstance().openPage(address);
}

// --- The strip

void BannerStrip::onEnabled() {
    create();
    if (pager->count() > 1) start(autoScrollBanner(), "autoScrollBanner");
}

void BannerStrip::create() {
    PromotionList promotions;
    if (auto all = InfoController::GetInstance().getInstanceInfo<PromotionList>()) promotions = *all;
    // This works on a copy of the list, so the shared one keeps its entries and order.
    std::erase_if(promotions, [](auto& promotion) {
        return promotion->type != Promotion::PromotionType::Banner || !promotion->eventValid();
    });
    // Stable, so banners with the same order stay as the server sent them.
    std::ranges::stable_sort(promotions, {}, [](auto& promotion) { return promotion->order; });
    pager->show<UI_BannerNode>("UI_BannerNode", promotions, [this](UI_BannerNode& banner, auto& promotion) {
        // A banner without a picture goes back to the pool before it gets any handlers.
        if (!banner.show(*promotion)) return PoolHelper::QuickDespawn(PoolType::UI, &banner.object());
        auto& area = *banner.object().component<TouchArea>();
        area.clicks.add(this, [&banner] { banner.follow(); });
        area.presses.add(this, [this](bool pressed) {
            // Stopped on press and release alike, so two routines never run at once and a full
            // five seconds pass after the finger lifts.
            stopRoutine("autoScrollBanner");
            if (!pressed && pager->count() > 1) start(autoScrollBanner(), "autoScrollBanner");
        });
    });
}

Routine BannerStrip::autoScrollBanner() {
    for (;;) {
        co_await seconds(5);
        auto& view = *pager->scrollView;
        // The view moves left to bring in the next page: with cells 600 wide, x goes from -600 to
        // -1200. Recenter() then settles on the page it has reached.
        glm::vec3 next = view.object().position() - glm::vec3(pager->uiGrid->cellWidth, 0, 0);
        view.springTo(next, pager->centerOnChild->springStrength, [this] { pager->centerOnChild->Recenter(); });
    }
}
