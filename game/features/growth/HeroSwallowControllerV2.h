#pragma once
#include "game/features/growth/GrowthPage.h"
#include "game/heroes/Farewell.h"

// How many heroes a step takes, and how many were chosen. A tap chooses them; a plus says so until all are there.
class UI_HeroSwallowIconNode : public Component {
public:
    void show(const HeroData& kind, int chosen, int needed);
    Ref<Sprite> iconSprite, heroTypeSprite;
    Ref<Label> countLabel, requiredQtyLabel;
    Ref<Object> plus;
    FIELDS(UI_HeroSwallowIconNode, NoFields, iconSprite, heroTypeSprite, countLabel, requiredQtyLabel, plus)
};

// A hero awakens: he takes in things, and other heroes of his kind, and keeps their strength.
class HeroSwallowControllerV2 : public GrowthPage {
public:
    void onClickSwallow();
    void onTipsButtonClick();
    void onMaterialTipsButtonClick() { ItemTipsPopupController::Show(ItemTipsPopupController::itemTipsType::Material); }

    Ref<UI_HeroEvolveContainer> nowPlate, nextPlate;
    Ref<Label> swallowCountLabel, nextSwallowCountLabel;
    Ref<RequiredItems> needs;
    Ref<Object> fxContainer;
    Ref<Farewell> farewell;
    Ref<GrowthButtons> buttons;
    FIELDS(HeroSwallowControllerV2, NoFields, nowPlate, nextPlate, swallowCountLabel, nextSwallowCountLabel, needs,
           fxContainer, farewell, buttons)
    OPERATIONS(HeroSwallowControllerV2, GrowthPage, onClickSwallow, onTipsButtonClick, onMaterialTipsButtonClick)

protected:
    void draw() override;
    void chosen() override;
    void onStart() override;

private:
    struct Step { // all that the next counts ask for
        int to = 0, heroes = 0;
        Price price;
    };
    std::optional<Step> nextStep(const UserHero& hero) const;
    std::vector<int> heroesInUse(const UserHero& hero) const;
    void forgetWhoLeft();
    std::vector<UserHeroPtr> kin(const UserHero& hero) const; // whom he takes in, if they are free
    std::string reasonForMissing(const UserHero& hero, int count) const;
    Routine selectMaterials();
    Routine swallow();
    Routine eat(Object& meal, double delay);
    std::vector<int> _picks; // who is fed, in their order
    Ref<UI_HeroSwallowIconNode> _heroIcon;
};
