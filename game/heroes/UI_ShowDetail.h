#pragma once
#include "engine/ui/TouchArea.h"
#include "game/model/UserHero.h"

// On whatever shows a hero: a long press shows him from close by. Its object needs an area to touch.
class UI_ShowDetail : public Component {
public:
    void ShowHeroDetail(); // nothing without a hero
    UserHeroPtr userHero;
    bool enableLock = true;
    Signal<const UserHeroPtr&> OnCloseHeroDetail;

protected:
    void onCreated() override;
};
