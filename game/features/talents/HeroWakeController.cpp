/*
 * Runs attempts to open a hero's next talent place and sells points that raise their chance. The
 * server's bonus, from failures and purchases, is kept in _bonus; paintChance() joins it with the
 * hero's starting chance and derives rates, prices and usable buttons from that. learnBonus()
 * fetches it when the page is enabled or begun and after each purchase, while an attempt brings it
 * along in its reply. The attempt and the purchase run as the routines "awake" and "enhance", and
 * neither starts while the other runs.
 */
#include "game/features/talents/HeroWakeController.h"

#include "engine/anim/Tween.h"
#include "engine/text/TextStore.h"
#include "game/core/InfoController.h"
#include "game/core/NumberText.h"
#include "game/core/Texts.h"
#include "game/heroes/HeroChanges.h"
#include "game/heroes/UI_StoneRequireIconNode.h"
#include "game/model/Entries.h"
#include "game/model/LocalSettingData.h"
#include "game/model/OfPlayer.h"
#include "game/model/User.h"
#include "game/net/ServerConnection.h"
#include "game/purchases/ShopManager.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/SoundZManager.h"

#include <fmt/format.h>

#include <set>

COMPONENT(HeroWakeController)

namespace {
std::shared_ptr<const ShopProduct> chanceProduct() {
    auto products = InfoController::GetInstance().getInstanceInfo<ShopProductList>();
    // Null when the product list isn't there or lacks this product; paintChance() then shows
    // dashes and locks the purchase.
    if (!products) return {};
    auto found = std::ranges::find(*products, "11", [](auto& product) { return product->product_ID; });
    return found == products->end() ? nullptr : *found;
}
std::optional<int> coinsToAwake() {
    // -1 marks a missing entry, so that a price of 0 still counts as known.
    int coins = -1;
    readOptional(LocalSettingData::current()->heroTalentAwakeRequirementDict, "coin", coins);
    return coins < 0 ? std::nullopt : std::optional(coins);
}
// Questions that the player doesn't want to hear again until the game starts anew
struct HiddenPopups {
    std::set<std::string> tags;
};
constexpr const char* awakeSuccessChanceTag = "hero_awake_success_chance";
} // namespace

void HeroWakeController::onCreated() {
    heroTalentEditNode->heroTapped.add([this] {
        start(pick([](const UserHero&) { return true; }, false, [this](UserHeroPtr hero) { begin(std::move(hero)); }));
    });
}

void HeroWakeController::onEnabled() {
    TalentPage::onEnabled();
    // A bonus that is already known isn't asked for again.
    if (!_bonus) start(learnBonus(), "learn");
}

void HeroWakeController::onDisabled() {
    _tellsResult = false; // nobody takes it back later
    enhanceToggle->set(false);
    // The closing slide has the container as its id, so it can be completed right below instead of
    // running on while the page is hidden.
    onShowEnhanceOptions();
    world().service<Tweens>().complete(enhanceOptionContainer.get());
}

void HeroWakeController::begin(UserHeroPtr hero) {
    _tellsResult = false;
    stopRoutine("result");
    _hero = hero ? hero->userHeroId : 0;
    // Another try in case the bonus couldn't be fetched earlier; a request that is still running
    // isn't doubled.
    if (active() && !_bonus && !runsRoutine("learn")) start(learnBonus(), "learn");
    paint();
}

UserHeroPtr HeroWakeController::hero() const {
    return UserHeroList::current()->find(_hero);
}

AwakeChance HeroWakeController::chanceNow() const {
    auto shown = hero();
    AwakeBonus bonus = _bonus.value_or(AwakeBonus());
    // The chance belongs to the place after the open ones: with 2 open places it is that of place
    // 3. Until the bonus is known, a default one stands in.
    return {shown ? AwakeChance::startOf(*shown->heroData, shown->talentSlot + 1) : 0, bonus.failure, bonus.bought};
}

int HeroWakeController::points(int option) const {
    constexpr int fixed[] = {1, 10};
    // Options 0 and 1 buy 1 and 10 points, the last one whatever is still missing, which may be 0.
    return option < 2 ? fixed[option] : chanceNow().missingPoints();
}

void HeroWakeController::paint() {
    auto shown = hero();
    auto places = placesOf(shown);
    bool opens = shown && shown->talentSlot < HeroMaxTalentSlots;
    // The number of open places is also the index of the next one, as the array counts from 0:
    // with 2 open, places[2] is the third.
    if (opens && !_tellsResult) places[shown->talentSlot].pointed = true;
    heroTalentEditNode->show(shown, places);
    heroTalentEditNode->setTurn(!shown);
    if (shown)
        showStep(2, opens ? "[[hero_growth_wake_step_2]]" : "[[hero_growth_wake_all]]");
    else
        showStep(1, "[[hero_growth_wake_step_1]]");
    talentNode->show(shown);
    paintChance();
}

void HeroWakeController::paintChance() {
    auto shown = hero();
    bool opens = shown && shown->talentSlot < HeroMaxTalentSlots;
    auto now = chanceNow();
    // Falls back to the single point when the chosen amount has become too large: with 7 points
    // missing, option 1 and its 10 points give way to option 0.
    if (points(_option) > now.missingPoints()) _option = 0;
    startRateValueLabel->setText(opens ? fmt::format("{:.1f}%", now.startPercent()) : "-");
    bool known = opens && _bonus; // he may have bought some before
    failRateValueLabel->setText(known ? fmt::format("+{:.1f}%", now.failure) : "-");
    totalRateValueLabel->setText(known ? fmt::format("{:.1f}%", std::max(now.percent(), 0.f)) : opens ? "-" : "0%");
    bool paid = now.bought >= 1;
    totalRateValueLabel->setColour(paid ? Colour{1, 0.96f, 0.65f} : Colour{0.76f, 0.22f, 0});
    totalRateValueLabel->setGradient(paid ? Colour{0.46f, 0.36f, 0.18f} : Colour{1, 0.99f, 0.65f});

    auto user = User::current();
    auto coins = coinsToAwake();
    coinValueLabel->setText(coins ? grouped(*coins) : "---");
    showShort(*coinValueLabel, user->coin < coins.value_or(0));
    awakeButton->setTouchable(opens && user->coin >= coins.value_or(0));
    auto product = chanceProduct();
    // At 5 credit a point and 7 points missing, the options cost 5, 50 and 35, and the second is
    // locked because 10 is more than 7. The cost labels must be as many as the options, which can
    // be three at most because of names.
    for (int i = 0; i < std::ssize(enhanceOptionList); ++i) {
        bool sold = product && (i < 2 || now.missingPoints() > 0);
        int cost = sold ? product->credit() * points(i) : 0;
        bool isWorthIt = now.missingPoints() > 0 && points(i) <= now.missingPoints();
        bool may = known && sold && isWorthIt && user->credit >= cost;
        enhanceCostValueLabel[i]->setText(sold ? grouped(cost) : "---");
        showShort(*enhanceCostValueLabel[i], user->credit < cost);
        enhanceOptionList[i]->setTouchable(may);
        // Only the chosen option goes on to the main button, with the same price and the same
        // lock.
        if (i != _option) continue;
        constexpr std::string_view names[] = {"+1%", "+10%", "[[hero_growth_chance_full]]"};
        enhanceLabel->setText(localised(names[i]));
        creditValueLabel->setText(enhanceCostValueLabel[i]->text());
        showShort(*creditValueLabel, user->credit < cost);
        enhanceButton->setTouchable(may);
    }
}

// The options slide out above the toggle, and back behind it.
void HeroWakeController::onShowEnhanceOptions() {
    constexpr float duration = 0.2f, cellHeight = 132;
    Panel& list = *enhanceOptionContainer;
    bool opens = enhanceToggle->value();
    // Already closed: without this, the list would be switched on just to fade out again.
    if (!opens && !list.object().activeSelf()) return;
    world().service<Tweens>().stop(&list);
    list.object().setActive(true);
    auto slide = sequence();
    slide.append(fadeTo(list, opens ? 1 : 0, duration));
    // Opening puts the options at heights 0, 132 and 264; closing brings them all back to 0.
    for (int i = 0; i < std::ssize(enhanceOptionList); ++i)
        slide.join(
            moveAxis(enhanceOptionList[i]->object(), 1, opens ? cellHeight * static_cast<float>(i) : 0, duration));
    slide.id(&list).target(list.object()).onEnd([&list, opens] { list.object().setActive(opens); });
}

Routine HeroWakeController::learnBonus() {
    _bonus.reset(); // nothing is for sale until it is known
    paintChance();
    auto bonus = co_await ServerConnection::GetInstance().ask(ActionGetTalentAwakeBonus(), IfRefused::AskAgain);
    // _bonus stays empty here, so the next begin() or enabling asks again.
    if (!bonus) co_return;
    _bonus = *bonus;
    paintChance();
}

void HeroWakeController::onClickAwake() {
    if (!runsRoutine("awake") && !runsRoutine("enhance")) start(awake(), "awake");
}

Routine HeroWakeController::awake() {
    co_await HeroChanges::GetInstance().settleHeroes(); // whoever has just been trained is paid for first
    // Read only after settling, which may have changed the hero. It is kept through the request,
    // as its talentSlot tells which place the effect belongs to.
    auto before = hero();
    if (!before || before->talentSlot >= HeroMaxTalentSlots) co_return;
    auto result = co_await ServerConnection::GetInstance().ask(ActionTalentAwake(_hero));
    if (!result) co_return;
    _bonus = result->bonus;
    _option = 0;
    // The timer of an earlier attempt would otherwise wipe out the new result too soon.
    stopRoutine("result");
    double effect = result->success ? 1.6 : 1.2;
    {
        // Input is locked for this block only, so the player can go on while the result is still
        // being told.
        InputLock cover;
        auto& place = *heroTalentEditNode->places[before->talentSlot];
        FXLManager::playGFX(result->success ? "GFX0207" : "GFX0208", &place.object());
        SoundZManager::Play("#sfx_015");
        co_await seconds(effect);
    }
    _tellsResult = true;
    paint();
    // Must follow paint(), which writes its own text for this step.
    showStep(2, result->success ? "[[hero_growth_wake_done]]" : "[[hero_growth_wake_failed]]");
    // The result goes 4 seconds after the effect began: 1.6 and 2.4 after a success, 1.2 and 2.8
    // after a failure.
    start(after(4 - effect,
                [this] {
                    _tellsResult = false;
                    paint();
                }),
          "result");
    done();
}

void HeroWakeController::onSelectEnhanceOption(int option) {
    _option = option;
    enhanceToggle->set(false);
    onShowEnhanceOptions();
    paintChance();
    // Uses the option that was tapped and not _option, which paintChance() may just have set back
    // to 0.
    if (!runsRoutine("awake") && !runsRoutine("enhance")) start(enhance(points(option)), "enhance");
}

Routine HeroWakeController::enhance(int points) {
    auto product = chanceProduct();
    // No points are left to buy once nothing is missing.
    if (!product || points < 1) co_return;
    int cost = product->credit() * points;
    if (!ShopManager::GetInstance().checkUserCredit(cost)) co_return;
    auto& hidden = ofPlayer<HiddenPopups>().tags;
    if (!hidden.contains(awakeSuccessChanceTag)) {
        Ref popup = &PopupZManager::Create<GeneralCheckBoxPopupController>("GeneralCheckBoxPopup");
        popup->popupName = PopupName::POPUP_GENERAL_CONFIRM;
        popup->setTitle("[[popup_title]]");
        popup->setDescription(filled(localised("[[popup_buy_awake_chance]]"), {grouped(cost)}));
        popup->setCheckBoxLabel("[[popup_not_show_again]]");
        if (co_await PopupZManager::ShowOnce(*popup) != PopupButton::RIGHT) co_return;
        // The tick counts only together with a yes; after a no, the question comes again.
        if (popup && popup->isChecked()) hidden.insert(awakeSuccessChanceTag);
    }
    // Waiting for the new bonus keeps "enhance" running, so neither an attempt nor another
    // purchase can start before the chance is up to date.
    if (co_await ServerConnection::GetInstance().ask(ActionBuyProduct(*product, points))) co_await learnBonus();
}
