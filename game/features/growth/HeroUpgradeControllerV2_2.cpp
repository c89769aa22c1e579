/*
 * Shows a hero's next level with its price and gains, and buys it at a tap. LevelUps keeps the
 * hero and the coins as they stand with purchases that are still pending, so show reads both from
 * there and not from _hero alone. A tap that buys leads to show, offerCoins and celebrate. One
 * that can't pay for a whole level plays runBack, and while that runs under the name back, further
 * taps and redraws by the User watch are held off.
 */
#include "game/features/growth/HeroUpgradeControllerV2_2.h"

#include "engine/text/TextStore.h"
#include "game/core/InfoWatch.h"
#include "game/core/NumberText.h"
#include "game/hub/LobbyPlace.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/LocalSettingData.h"
#include "game/model/User.h"
#include "game/purchases/SpecialOfferZManager.h"
#include "game/ui/FXLManager.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/SoundZManager.h"
#include "game/ui/TipsPopupController.h"

#include <fmt/format.h>

COMPONENT(HeroUpgradeControllerV2_2)
LOBBY_WIDGET(heroUpgradeController, HeroNextLevel)

void HeroUpgradeControllerV2_2::onCreated() {
    work(false);
}

void HeroUpgradeControllerV2_2::onStart() {
    InfoController::GetInstance().watch<User>(this, [this](const User&) {
        // A redraw during runBack would overwrite the bar and the coins while they are moving;
        // that routine calls show itself at its end.
        if (_hero && !runsRoutine("back")) show();
    });
    if (_hero) offerCoins(); // now that his page is there, and not below it
}

void HeroUpgradeControllerV2_2::showHero(const UserHeroPtr& userHero) {
    _hero = userHero;
    show();
}

void HeroUpgradeControllerV2_2::show() {
    auto& levelUps = LevelUps::GetInstance();
    auto hero = levelUps.shown(_hero);
    popup().showStrength(*hero);
    popup().skillPage->init(*hero);
    bool atTop = hero->reachedMaxLevel();
    upgradeButton->setTouchable(!atTop);
    upgradeLabel->setText(localised(atTop ? "[[common_max]]" : "[[common_upgrade_hero]]"));
    gains->setActive(!atTop);
    price->setActive(!atTop);
    int coins = levelUps.coinsToNextLevel(*hero);
    coinLabel->setText(grouped(coins));
    coinLabel->setColour(coins > levelUps.coins() ? Colour{1, 0.35f, 0.3f} : Colour{});
    auto gain = UserHeroHelper::gainOfLevel(*hero->heroData, hero->level);
    hpGainLabel->setText(fmt::format("+{}", gain.hp));
    attackGainLabel->setText(fmt::format("+{}", gain.atk));
    ownedCoinLabel->setText(grouped(levelUps.coins()));
    // While purchases are pending, the lobby's bar is set by hand to the coins that are left after
    // them.
    if (levelUps.pending()) LobbySceneController::GetInstance().bars().setUserCoin(levelUps.coins());
}

void HeroUpgradeControllerV2_2::offerCoins() {
    auto& levelUps = LevelUps::GetInstance();
    // Goes on only if the next level costs more than is left, and then counts the failure before
    // it shows the offer.
    if (levelUps.coinsToNextLevel(*levelUps.shown(_hero)) <= levelUps.coins()) return;
    SpecialOfferZManager::GetInstance().updateStats("heroUpgradeFailCount");
    SpecialOfferZManager::GetInstance().show(SpecialOfferType::HeroUpgrade);
}

void HeroUpgradeControllerV2_2::showCoins(int coins) {
    ownedCoinLabel->setText(grouped(coins));
    LobbySceneController::GetInstance().bars().setUserCoin(coins);
}

void HeroUpgradeControllerV2_2::OnUpgradeHero() {
    if (!_hero || runsRoutine("back")) return;
    auto& levelUps = LevelUps::GetInstance();
    // Taken before buying, because runBack needs to know how far the coins would have reached.
    auto share = levelUps.affordableShare(*levelUps.shown(_hero));
    // No share means either the highest level or no coins to give, and only the second is worth a
    // message.
    if (share.coins == 0) {
        if (!levelUps.shown(_hero)->reachedMaxLevel()) GeneralPopupController::Tell("[[popup_no_usercoin]]");
        return;
    }
    SoundZManager::Play("#sfx_004");
    if (levelUps.buy(_hero)) {
        // show must precede celebrate, since train reads the bar's new value as the place where it
        // has to stop.
        show();
        offerCoins();
        celebrate();
    } else if (!levelUps.shown(_hero)->reachedMaxLevel()) {
        start(runBack(share), "back");
    }
}

void HeroUpgradeControllerV2_2::celebrate() {
    SoundZManager::Play("#sfx_005");
    constexpr std::pair<const char*, glm::vec3> effects[] = {{"GFX0074", {228, 446, 0}}, {"GFX0075", {-333, 345, 0}}};
    for (auto& [name, place] : effects)
        if (auto* effect = FXLManager::playGFX(name, &popup().object())) effect->object().setPosition(place);
    // A quick second level restarts the training, so that two routines don't move the same bar.
    stopRoutine("train");
    start(train(), "train");
    if (LevelUps::GetInstance().shown(_hero)->reachedMaxLevel())
        if (auto call = std::exchange(tuto_callback, nullptr)) call();
}

void HeroUpgradeControllerV2_2::work(bool working) {
    machine->object().setActive(working);
    sweat->object().setActive(working);
    if (!working) return;
    machine->setAnimation("walk00", true);
    sweat->setAnimation("walk00", true);
}

Routine HeroUpgradeControllerV2_2::train() {
    auto* figure = popup().figure() ? popup().figure()->GetSkeletonAnimation() : nullptr;
    // A figure that already walks is left alone, so that quick levels don't throw it back to its
    // first step.
    if (figure && figure->animationName() != "walk00") figure->setAnimation("walk00", true);
    work(true);
    auto& bar = *popup().heroExpBar;
    float share = bar.value();
    // The bar is filled and then falls to its new share: at 0.2 it runs from 1 to 0.2 in a quarter
    // of a second.
    bar.setValue(1);
    co_await change<float>([&bar] { return bar.value(); }, [&bar](float value) { bar.setValue(value); }, share, 0.25f)
        .target(bar.object());
    co_await seconds(0.8);
    // Asked for again after the waits, because the figure from the start may be gone or replaced
    // by now.
    if (popup().figure())
        if (auto* model = popup().figure()->GetSkeletonAnimation()) model->setAnimation("idle00", true);
    work(false);
}

// All coins wouldn't make a level: the bar shows how far they'd come, and they stay with the player.
Routine HeroUpgradeControllerV2_2::runBack(LevelUps::Share share) {
    auto& bar = *popup().heroExpBar;
    float before = bar.value();
    int coins = LevelUps::GetInstance().coins();
    // A part of 1 is all coins spent, 0 is none. With the bar going from 0.2 to 0.6 and 400 of 500
    // coins, a part of 0.5 shows 0.4 and 300 coins.
    auto showPart = [this, &bar, before, share, coins](float part) {
        bar.setValue(before + (share.bar - before) * part);
        showCoins(coins - static_cast<int>(static_cast<float>(share.coins) * part));
    };
    showPart(1);
    co_await seconds(0.1);
    // Runs the part from 1 down to 0, so bar and coins return together.
    co_await Tween(0.2f, [] {}, [showPart](float part) { showPart(1 - part); }).target(bar.object());
    // Sets the true values again before the message, and the offer waits until that is closed.
    show();
    co_await GeneralPopupController::Tell("[[popup_no_usercoin]]");
    offerCoins();
}

void HeroUpgradeControllerV2_2::OnTipsButtonClick() {
    TipsPopupController::Show({8}, "Hero Upgrade Tips");
}
