#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/model/UserHero.h"

// The hero whom another player lends, in a list
class LentHero : public Component {
public:
    void show(const UserHeroPtr& hero, std::string_view level); // an empty frame without a hero

    Ref<Sprite> back, iconTexture, frameSprite, heroTypeSprite;
    Ref<Object> infoBack, starContainer;
    Ref<Label> heroLevelLabel;
    FIELDS(LentHero, NoFields, back, iconTexture, frameSprite, heroTypeSprite, infoBack, starContainer, heroLevelLabel)
};

// On a row with a UI_ShowDetail: a long press shows the hero from close by.
void showDetail(Object& row, const UserHeroPtr& hero);
