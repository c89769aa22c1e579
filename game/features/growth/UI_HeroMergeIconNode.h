#pragma once
#include "game/heroes/UI_HeroIconNode.h"

// A hero in a list, with his name and his strengths beside him
class UI_HeroMergeIconNode : public UI_HeroIconNode {
public:
    void init(UserHeroPtr userHero, bool showType = true) override;

    Ref<Label> nameLabel, hpLabel, atkLabel, criticalChanceLabel;
    FIELDS(UI_HeroMergeIconNode, UI_HeroIconNode, nameLabel, hpLabel, atkLabel, criticalChanceLabel)
};
