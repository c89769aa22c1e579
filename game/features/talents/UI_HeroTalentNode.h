#pragma once
#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/model/UserHero.h"

// A hero's open places, each in words
class UI_HeroTalentNode : public Component {
public:
    void show(const UserHeroPtr& hero); // none for nobody

    Ref<Grid> uiGrid;
    Ref<Object> noneLabel;
    FIELDS(UI_HeroTalentNode, NoFields, uiGrid, noneLabel)
};

// One of them
class UI_HeroTalentDetailNode : public Component {
public:
    void showTalentDetail(const UserHeroTalentData* talentData); // none: an open place
    Ref<Sprite> rate, type;
    Ref<Label> label, lvLabel;
    FIELDS(UI_HeroTalentDetailNode, NoFields, rate, type, label, lvLabel)
};
