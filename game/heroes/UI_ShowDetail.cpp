/*
 * Opens the detail popup of a hero on a long press or on a direct call, and signals once the popup
 * has been answered.
 */
#include "game/heroes/UI_ShowDetail.h"

#include "game/heroes/HeroDetail.h"

COMPONENT(UI_ShowDetail)

void UI_ShowDetail::onCreated() {
    auto& area = *object().component<TouchArea>();
    area.longPresses.add([this] { ShowHeroDetail(); });
    area.holdable = [this] { return userHero && userHero->heroId > 0; };
}

void UI_ShowDetail::ShowHeroDetail() {
    if (!userHero || userHero->heroId <= 0) return;
    // The routine holds a Ref and its own hero pointer, because by the time of the answer this
    // component may be gone or show another hero.
    auto wait = [](Ref<UI_ShowDetail> self, UserHeroPtr hero, PopupAnswer answer) -> Routine {
        co_await answer;
        if (self) self->OnCloseHeroDetail(hero);
    };
    // A button may ask for it while this takes no touches itself.
    world().start(wait(this, userHero, ::ShowHeroDetail(userHero, enableLock)));
}
