#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/ProgressBar.h"
#include "game/heroes/UI_TeamHeroNode.h"

// A hero on his stand, or the question who shall stand there. One who is only shown counts as missing.
class UI_HeroMergeNode : public Component {
public:
    void init(UserHeroPtr userHero);
    void SetDim(bool dim);
    const UserHeroPtr& userHero() const { return _userHero; }
    bool filled() const { return _userHero && !_userHero->isDummyUserHero; }
    UI_TeamHeroNode* figure() const { return _figure; }

    Ref<Object> spineNode, selectionButton, notOwnSprite, criticalChanceContainer, pointer;
    Ref<Label> selectionLabel, criticalChanceLabel;
    Ref<ProgressBar> criticalChanceBar;
    FIELDS(UI_HeroMergeNode, NoFields, spineNode, selectionButton, notOwnSprite, criticalChanceContainer, pointer,
           selectionLabel, criticalChanceLabel, criticalChanceBar)

protected:
    void onCreated() override; // a long press shows him from close by

private:
    UserHeroPtr _userHero;
    Ref<UI_TeamHeroNode> _figure;
};
