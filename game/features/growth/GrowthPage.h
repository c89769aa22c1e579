#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/ProgressBar.h"
#include "game/heroes/ItemTipsPopupController.h"
#include "game/heroes/RequiredItems.h"
#include "game/heroes/UI_TeamHeroNode.h"
#include "game/model/UserHeroList.h"

// Back, and the golden button. Grey it says why.
class GrowthButtons : public Component {
public:
    void allow(std::string_view reason = {}); // none: it may be pressed
    Ref<Button> confirmButton;
    Ref<Object> reason, backBtn;
    Ref<Label> reasonLabel;
    FIELDS(GrowthButtons, NoFields, confirmButton, reason, backBtn, reasonLabel)
};

// A hero as he is or will be, with his strengths. A tap asks for another one, a long press shows him from close by.
class UI_HeroEvolveContainer : public Component {
public:
    void setHero(UserHeroPtr hero, const UserHero* before = nullptr); // what got better is green
    void Dim();
    void rippleStars(bool lastOneTurns);
    const UserHeroPtr& userHero() const { return _hero; }
    UI_TeamHeroNode* TeamHeroNode() const { return _figure; }

    Ref<Label> selectLabel, nameLabel, typeLabel, hpLabel, attackLabel, criticalChanceLabel, activeSkillLabel,
        leaderSkillLabel;
    Ref<Object> values, spineContainer, starContainer;
    OptionalRef<Object> changeBtn;
    Ref<ProgressBar> criticalChanceBar;
    FIELDS(UI_HeroEvolveContainer, NoFields, changeBtn, selectLabel, nameLabel, typeLabel, hpLabel, attackLabel,
           criticalChanceLabel, activeSkillLabel, leaderSkillLabel, values, spineContainer, starContainer,
           criticalChanceBar)

protected:
    void onCreated() override;
    void onEnabled() override;

private:
    Routine shakingStars(bool lastOneTurns);
    std::optional<bool> _ripples; // whether the last one turns
    UserHeroPtr _hero;
    Ref<UI_TeamHeroNode> _figure;
};

// A way to grow. It remembers only who was chosen, and draws from what the player has each time it is shown or that
// changes: what is lacking may be bought without leaving.
class GrowthPage : public Component {
public:
    void choose(int userHeroId);
    Signal<int> heroPicked; // by the player, on this page
    void OnSelectHero();
    void onCoinTipsButtonClick() { ItemTipsPopupController::Show(ItemTipsPopupController::itemTipsType::Coin); }
    OPERATIONS(GrowthPage, NoOperations, OnSelectHero, onCoinTipsButtonClick)

protected:
    static constexpr const char* growing = "grow"; // the routine that asks the server, and shows what came of it
    void onStart() override;
    void onEnabled() override { draw(); }
    virtual void draw() = 0;
    virtual void chosen() {} // another hero
    virtual Routine selectHero();
    UserHeroPtr hero() const { return UserHeroList::current()->find(_userHeroId); }

private:
    int _userHeroId = 0;
};

std::string reasonFor(const Price& price);   // why it can't be paid; empty if it can
void markBetter(Label& number, bool better); // green, else dark
