#pragma once
#include "engine/ui/ScrollView.h"
#include "game/heroes/UI_TeamHeroNode.h"
#include "game/ui/UI_PlaySpineAnim.h"
#include "game/ui/widgets/UIBetterCenterOnChild.h"
#include "game/ui/widgets/UIBetterGrid.h"
#include "game/ui/widgets/UI_PageControl.h"

// What will become of one of the first heroes
class UI_StartHeroNode : public Component {
public:
    void init(const HeroData& hero);

    Ref<Label> hpLabel, atkLabel, criLabel, hpExLabel, atkExLabel, criExLabel, criChanceLabel, levelLabel, typeLabel,
        nameLabel;
    Ref<Sprite> elementIcon;
    Ref<Object> starContainer;
    Ref<UI_TeamHeroNode> heroNode;
    Ref<UI_PlaySpineAnim> animateBox;
    FIELDS(UI_StartHeroNode, NoFields, hpLabel, atkLabel, criLabel, hpExLabel, atkExLabel, criExLabel, criChanceLabel,
           levelLabel, typeLabel, nameLabel, elementIcon, starContainer, heroNode, animateBox)
};

// The first heroes to leaf through, a page each. No screen has it yet.
class ChooseStartHeroController : public Component {
public:
    void init();
    void onLeftArrowClick() { turnPage(-1); }
    void onRightArrowClick() { turnPage(1); }

    Ref<ScrollView> scrollView;
    Ref<UIBetterGrid> uiGrid;
    Ref<UIBetterCenterOnChild> centerOnChild;
    Ref<UI_PageControl> pageControl;
    Ref<Object> leftArrow, rightArrow;
    FIELDS(ChooseStartHeroController, NoFields, scrollView, uiGrid, centerOnChild, pageControl, leftArrow, rightArrow)
    OPERATIONS(ChooseStartHeroController, NoOperations, onLeftArrowClick, onRightArrowClick)

protected:
    void onCreated() override;

private:
    void turnPage(int way);
    void showPage(int page);
    bool _turning = false;
};
