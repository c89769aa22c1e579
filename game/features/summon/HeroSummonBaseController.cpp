/*
 * Runs the pages of the summon screen: each finds the banners offered for its type, shows one and
 * puts prices on its two buttons. Enabling a page calls show with the valid banners; showBanner
 * then keeps the chosen one, fills picture, name and dates, and calls showHeroes and the virtual
 * updateUI. updateUI runs again when the user's data changes while the page is active. One
 * subclass adds the free summon and its countdown, the other a list from which a banner is chosen.
 */
#include "game/features/summon/HeroSummonBaseController.h"

#include "engine/text/TextStore.h"
#include "game/core/DateTimeHelper.h"
#include "game/core/InfoWatch.h"
#include "game/core/Texts.h"
#include "game/heroes/HeroDetail.h"
#include "game/heroes/UI_HeroIconNode.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/Entries.h"
#include "game/model/LocalSettingData.h"
#include "game/model/User.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/widgets/GridRows.h"

#include <fmt/format.h>

COMPONENT(HeroSummonController)
COMPONENT(UI_EventSummonNode)
COMPONENT(HeroSummonSpecialController)

namespace {
constexpr int neverShown = 95; // a banner that only the server uses

// Keeps the order of the table, on which the base page relies when it takes the last banner as the
// newest.
std::vector<Banner> offeredNow(int type) {
    std::vector<Banner> offered;
    for (auto& banner : LocalSettingData::current()->summonPromoDataList)
        if (banner->type == type && banner->hero_summon_id != neverShown && banner->eventValid())
            offered.push_back(banner);
    return offered;
}

// False for an empty key or when the sprite could not be set, so that callers can hide the
// picture.
bool showPicture(Sprite& sprite, const std::string& assetKey) {
    return !assetKey.empty() && sprite.setSprite("offers", assetKey);
}
} // namespace

void HeroSummonBaseController::onCreated() {
    InfoController::GetInstance().watch<User>(this, [this](const User&) {
        // A hidden page skips this, because onEnabled fills it anew when it opens.
        if (active()) updateUI();
    });
}

void HeroSummonBaseController::onEnabled() {
    show(offeredNow(bannerType));
}

void HeroSummonBaseController::show(std::vector<Banner> offered) {
    showBanner(offered.empty() ? nullptr : offered.back()); // the newest one
}

// Null is allowed: it leaves the name empty, hides the picture, dates and detail button, and shows
// the locked sprite instead.
void HeroSummonBaseController::showBanner(Banner banner) {
    _banner = std::move(banner);
    bool pictured = _banner && showPicture(*bannerTexture, _banner->bannerAssetKey());
    bannerTexture->object().setActive(pictured);
    bannerLockedSprite->setActive(!pictured);
    nameLabel->setText(_banner ? localised(_banner->name) : "");
    summonDetailBtn->setActive(_banner && !textAt(_banner->extraDict, "popup_url").value_or("").empty());
    // Dates appear only when both ends are set. The name then shrinks from 780 to 400 and moves
    // left to make room for them.
    bool dated = _banner && _banner->valid_from && _banner->valid_to;
    bannerDateLabel->object().setActive(dated);
    nameLabel->setSize({dated ? 400 : 780, nameLabel->size().y});
    nameLabel->object().setPosition({dated ? -190 : 0, 0, 0});
    if (dated) {
        auto part = [](std::int64_t time, const char* format) {
            return DateTimeHelper::textFromTimeStamp(time, format);
        };
        // The end is given without its year: 30 December 2030 to 6 January 2031 fills in 2030, 12,
        // 30, 1 and 6.
        auto from = _banner->GetStartDate(), to = _banner->GetEndDate();
        bannerDateLabel->setText(
            filled(localised("[[common_summon_banner_date]]"),
                   {part(from, "yyyy"), part(from, "M"), part(from, "d"), part(to, "M"), part(to, "d")}));
    }
    showHeroes();
    updateUI();
}

// True only when a banner was held and has ended. As it is dropped here, a second call returns
// false.
bool HeroSummonBaseController::forgetIfEnded() {
    if (!_banner || _banner->eventValid()) return false;
    _banner.reset();
    updateUI();
    return true;
}

void HeroSummonBaseController::showHeroes() {
    if (!_banner) return PoolHelper::DespawnChildren(PoolType::UI, *uiGrid);
    auto settings = LocalSettingData::current();
    std::vector<UserHeroPtr> heroes;
    for (auto& entry : listAt(_banner->extraDict, "display_hero")) {
        int hero_id = 0;
        // An entry that is no object leaves the id at 0. Ids that the hero table does not hold are
        // skipped, so an odd entry does not stop the others from being shown.
        if (entry.is_object()) readOptional(entry.get_object(), "hero_id", hero_id);
        if (settings->heroDataList.find(hero_id))
            heroes.push_back(UserHero::atHisBest(hero_id, settings->maxSwallowCount()));
    }
    auto& grid = *uiGrid->component<Grid>();
    fillRows<UI_HeroIconNode>(grid, "UI_SummonDisplayHeroNode", heroes, [](auto& node, auto& hero) {
        node.init(hero);
        node.heroSelectedCallback.add([](UI_HeroIconNode& icon) { ShowHeroDetail(icon.userHero()); });
    });
    // The rows have just changed, so the content is measured before the view scrolls to its start.
    scrollView->measure();
    scrollView->toStart();
}

void HeroSummonBaseController::updateUI() {
    // Without a banner both buttons get an empty price.
    auto priceOf = [this](bool eleven) { return _banner ? SummonPrice::of(*_banner, eleven) : SummonPrice(); };
    summonOneTimeBtn->init(priceOf(false), "[[common_summon_1]]");
    summon10Btn->init(priceOf(true), "[[common_summon_10]]");
}

void HeroSummonBaseController::showSummonDetailInWebview() {
    LobbySceneController::GetInstance().showWebView(*textAt(_banner->extraDict, "popup_url"));
}

// --- The banner that always stands

void HeroSummonController::updateUI() {
    HeroSummonBaseController::updateUI();
    // The same purse serves for the price and for the waiting time, so the two agree.
    auto purse = SummonPrice::Purse::current();
    auto kind = summonPromo() ? SummonPrice::of(*summonPromo(), false, purse).kind : SummonPrice::Kind::None;
    bool isGift = kind == SummonPrice::Kind::Free || kind == SummonPrice::Kind::Ticket;
    freeGlow->setActive(isGift);
    // Gold marks the button to be preferred: the single summon while it is free or paid by ticket,
    // otherwise the large one.
    summonOneTimeBtn->object().component<Sprite>()->setSprite(isGift ? "button_gold" : "button_blue");
    summon10Btn->object().component<Sprite>()->setSprite(isGift ? "button_blue" : "button_gold");
    // An earlier countdown is stopped first, so that repeated updates do not leave several running
    // side by side.
    stopRoutine("updateTime");
    waiting->setActive(purse.now < purse.freeFrom);
    if (waiting->activeSelf() && active()) start(updateTime(purse.freeFrom), "updateTime");
}

Routine HeroSummonController::updateTime(std::int64_t freeFrom) {
    // The time left is taken from the clock on each turn, so late wake-ups do not add up.
    for (std::int64_t left; (left = freeFrom - DateTimeHelper::getCurrentTimeStamp()) > 0;) {
        if (auto text = waitingText(left); !text.empty()) waitingTimeLabel->setText(text);
        // The text shows no seconds, so one change a minute is enough: with 150 s left it waits
        // 60, 60 and 30 s, and then the page is updated.
        co_await unscaledSeconds(static_cast<double>(std::min<std::int64_t>(left, 60)));
    }
    updateUI();
}

// Units are cut, not rounded: 45 s gives 0 minutes, and 19500 s gives 5 hours and 25 minutes. From
// one day on only whole days are named.
std::string HeroSummonController::waitingText(std::int64_t seconds) {
    constexpr std::int64_t minute = 60, hour = 60 * minute;
    auto count = [](std::int64_t number, std::string_view key) {
        std::string word = localised(key);
        // The plural s needs a number above 1 and a word that takes it, so 0 and 1 go without.
        return fmt::format(" {} {}{}", number, word, number > 1 && takesPluralS(word) ? "s" : "");
    };
    std::string text = localised("[[common_free_summon]]");
    if (seconds < hour) return text + count(seconds / minute, "[[common_minute]]");
    if (seconds < DateTimeHelper::day)
        return text + count(seconds / hour, "[[common_hour]]") + count(seconds % hour / minute, "[[common_minute]]");
    if (seconds < 30 * DateTimeHelper::day) return text + count(seconds / DateTimeHelper::day, "[[common_day]]");
    return {};
}

// --- Banners that stay for a while

void UI_EventSummonNode::init(const Banner& promoData) {
    // Null shows the lock and no name. A banner whose picture cannot be set shows its name, but
    // neither picture nor lock.
    bool pictured = promoData && showPicture(*bannerTexture, promoData->listBannerAssetKey());
    bannerContainer->setActive(pictured);
    lockContainer->setActive(!promoData);
    nameContainer->setActive(promoData != nullptr);
    nameLabel->setText(promoData ? localised(promoData->name) : "");
    bool ends = promoData && promoData->valid_to;
    timeContainer->object().setActive(ends);
    if (ends) timeContainer->through(DateTimeHelper::timeStampFromText(*promoData->valid_to));
}

void HeroSummonSpecialController::show(std::vector<Banner> offered) {
    _offered = std::move(offered);
    if (forgetIfEnded()) return tellThatItEnded(); // and then it looks anew
    // The one that he had chosen stays, as long as there is one.
    bool stays = summonPromo() && std::ranges::count(_offered, summonPromo());
    // A choice that is still offered, or a single offer, opens at once. None or several lead to
    // the list.
    if (stays || _offered.size() == 1)
        choose(stays ? summonPromo() : _offered.front());
    else
        showEventSummonListUI();
}

void HeroSummonSpecialController::choose(Banner banner) {
    eventSummonListView->setActive(false);
    heroSummonView->setActive(true);
    // The way back to the list is offered only when there is something else to pick.
    backBtn->setActive(_offered.size() > 1);
    showBanner(std::move(banner));
}

void HeroSummonSpecialController::showEventSummonListUI() {
    constexpr std::size_t placeholders = 5;
    // Dropping the banner also makes the next show() forget the earlier choice.
    showBanner(nullptr);
    heroSummonView->setActive(false);
    eventSummonListView->setActive(true);
    // A copy is sorted, so _offered keeps the order of the table.
    auto banners = _offered;
    std::ranges::sort(banners, {}, [](auto& banner) { return banner->hero_summon_id; });
    // With nothing on offer the list shows five null banners, each as a locked node.
    if (banners.empty()) banners.resize(placeholders);
    auto& grid = *eventSummonGrid->component<Grid>();
    fillRows<UI_EventSummonNode>(grid, "UI_EventSummonNode", banners, [this](UI_EventSummonNode& node, auto& banner) {
        node.init(banner);
        // A placeholder gets neither a countdown nor a tap.
        if (!banner) return;
        // When a banner runs out while the list is open, the list is built again from those still
        // valid.
        node.timeContainer->over.add([this] {
            _offered = offeredNow(bannerType);
            showEventSummonListUI();
        });
        node.object().component<TouchArea>()->clicks.add([this, banner] {
            choose(banner);
            // The banner may have ended since the list was filled, so its validity is asked once
            // more at the tap.
            if (!banner->eventValid()) tellThatItEnded();
        });
    });
    eventSummonScrollView->measure();
    eventSummonScrollView->toStart();
}

void HeroSummonSpecialController::updateUI() {
    HeroSummonBaseController::updateUI();
    auto price = summonPromo() ? SummonPrice::of(*summonPromo(), false) : SummonPrice();
    // What the player owns is shown only when the price names an item.
    owned->setActive(price.item != nullptr);
    if (price.item) {
        price.showSign(*ownedSprite);
        auto count = Price::owned().items[price.item->item_id];
        ownedLabel->setText(filled(localised("[[common_summon_owned]]"), {std::to_string(count)}));
    }
    goldTag->setActive(summonPromo() && summonPromo()->forceGold);
}
