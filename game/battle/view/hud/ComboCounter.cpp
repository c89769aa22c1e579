/*
 * Drives two signs over the board: a running count that grows with every call until it is reset,
 * and a number that pops up at a given place and removes itself. The count lives in one lasting
 * component, hidden at zero; the number comes from the pool per call, and its own routine gives it
 * back.
 */
#include "game/battle/view/hud/ComboCounter.h"

#include "engine/anim/Tween.h"
#include "engine/scene/World.h"
#include "game/ui/FXLManager.h"
#include "game/ui/PoolHelper.h"

COMPONENT(ComboCounter)
COMPONENT(BlockSize)

void ComboCounter::comboUp() {
    struct Style {
        int from;
        const char *top, *bottom, *effect;
    };
    constexpr Style styles[] = {{10, "#ff9df0", "#4ad9ff", "GFX0269"},
                                {6, "#fff3a0", "#ffac2b", "GFX0268"},
                                {0, "#ffffff", "#a9b6d6", "GFX0267"}};
    object().setActive(true);
    ++_count;
    // The rows run from the highest threshold down and the first that fits wins: 7 fails 10 and
    // takes the row of 6. The row of 0 fits every count, so the search finds something.
    auto& style = *std::ranges::find_if(styles, [this](auto& style) { return _count >= style.from; });
    number->setText(std::to_string(_count));
    number->setColour(*Colour::fromText(style.top));
    number->setGradient(Colour::fromText(style.bottom));
    FXLManager::playGFX(style.effect, &object());
    auto& label = number->object();
    world().service<Tweens>().stop(&label);
    label.setScale(1.8f);
    scaleTo(label, 1, 0.3f).ease(Ease::OutBack).id(&label);
}

void ComboCounter::resetCounter() {
    _count = 0;
    object().setActive(false);
}

void BlockSize::show(Object& parent, glm::vec3 place, int size) {
    if (auto* effect = FXLManager::playGFX("GFX0278", &parent)) effect->object().setWorldPosition(place);
    auto& shown = PoolHelper::Spawn<BlockSize>(PoolType::UI, "BlockSize", &parent);
    shown.object().setWorldPosition(place);
    shown.number->setText(std::to_string(size));
    shown.start(shown.fly());
}

Routine BlockSize::fly() {
    auto* panel = object().component<Panel>();
    panel->setAlpha(1);
    object().setScale(0.6f);
    co_await scaleTo(object(), 1.3f, 0.2f);
    // Not awaited, so it runs beside the fade, whose 1 s outlasts it.
    moveBy(object(), {0, 200, 0}, 0.8f);
    co_await fadeTo(*panel, 0, 1);
    PoolHelper::QuickDespawn(PoolType::UI, &object());
}
