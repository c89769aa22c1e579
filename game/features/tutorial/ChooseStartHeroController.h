#pragma once
#include "game/heroes/UI_TeamHeroNode.h"
#include "game/ui/UI_PlaySpineAnim.h"
#include "game/ui/widgets/Pager.h"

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

    Ref<Pager> pager;
    FIELDS(ChooseStartHeroController, NoFields, pager)
};
