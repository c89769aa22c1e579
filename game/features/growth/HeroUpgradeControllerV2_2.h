#pragma once
#include "engine/anim/SkeletonAnimation.h"
#include "engine/ui/Button.h"
#include "game/features/growth/LevelUps.h"
#include "game/heroes/HeroDetailPopupController.h"
#include "game/model/UserHeroHelper.h"

// The next level, in a hero's popup: a tap buys it for coins and answers in the same frame.
class HeroUpgradeControllerV2_2 : public Component, public HeroPopupPart {
public:
    void showHero(const UserHeroPtr& userHero) override;
    void OnUpgradeHero();
    void OnTipsButtonClick();
    std::function<void()> tuto_callback; // once, when he has reached his highest level

    Ref<Button> upgradeButton;
    Ref<Object> gains, price;
    Ref<Label> upgradeLabel, hpGainLabel, attackGainLabel, coinLabel, ownedCoinLabel;
    Ref<SkeletonAnimation> machine, sweat;
    FIELDS(HeroUpgradeControllerV2_2, NoFields, upgradeButton, gains, price, upgradeLabel, hpGainLabel, attackGainLabel,
           coinLabel, ownedCoinLabel, machine, sweat)
    OPERATIONS(HeroUpgradeControllerV2_2, NoOperations, OnUpgradeHero, OnTipsButtonClick)

protected:
    void onCreated() override;
    void onStart() override;

private:
    HeroDetailPopupController& popup() const { return *object().componentAbove<HeroDetailPopupController>(); }
    void show();
    void offerCoins();         // if the next level is too dear
    void showCoins(int coins); // here, and on the top bar
    void celebrate();
    void work(bool working);
    Routine train();
    Routine runBack(LevelUps::Share share);

    UserHeroPtr _hero;
};
