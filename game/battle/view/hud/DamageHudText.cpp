/*
 * Makes the numbers for damage and healing and flies them through one life cycle. Both public
 * entry points build the text and a wanted scale, then meet in spawn, which takes an object from
 * the pool, colours it, limits its width and starts the flight. The flight owns the object from
 * then on and gives it back at its end, so a returned reference is good for that long.
 */
#include "game/battle/view/hud/DamageHudText.h"

#include "engine/anim/Tween.h"
#include "engine/base/Random.h"
#include "engine/scene/World.h"
#include "game/battle/view/display/UIController.h"
#include "game/ui/PoolHelper.h"

#include <fmt/format.h>

COMPONENT(DamageHudText)

void DamageHudText::setLabelColor(Label& label, std::optional<Element> element) {
    struct Colours {
        Colour bottom, outline;
    };
    auto rgb = [](int red, int green, int blue) {
        return Colour{static_cast<float>(red) / 255, static_cast<float>(green) / 255, static_cast<float>(blue) / 255};
    };
    static const Colours colours[] = {{rgb(255, 124, 106), rgb(86, 0, 18)}, {rgb(44, 173, 255), rgb(0, 27, 94)},
                                      {rgb(107, 240, 0), rgb(11, 65, 4)},   {rgb(255, 252, 0), rgb(92, 65, 0)},
                                      {rgb(255, 92, 169), rgb(94, 8, 91)},  {rgb(177, 163, 185), rgb(55, 54, 56)}};
    constexpr int plain = 5;
    // Types 0 to 4 have a row of their own; higher ones and numbers without an element share the
    // grey last row.
    auto& chosen = colours[element ? std::min(static_cast<int>(element->type), plain) : plain];
    // Keeps the label's alpha, because spawn has already set it to a half for the fade-in.
    label.setColour({1, 1, 1, label.alpha()});
    label.setGradient(chosen.bottom);
    label.setOutline(chosen.outline);
}

DamageHudText& DamageHudText::spawn(Object& parent, glm::vec2 at, std::string text, std::optional<Element> element,
                                    float scale, Kind kind) {
    auto& number = PoolHelper::Spawn<DamageHudText>(PoolType::UI, "DamageHudText", &parent);
    number.object().component<Panel>()->setSortingOrder(fieldNumbers);
    number.object().setPosition({at, 0});
    number.damageLabel->setText(std::move(text));
    number.damageLabel->setAlpha(0.5f);
    setLabelColor(*number.damageLabel, element);
    constexpr float height = 41, room = 20; // of a digit with its outline; for arcs, which rise less
    float width = number.damageLabel->textSize().x, widest = kind.isBesideOthers ? 180 : 330;
    // Long numbers shrink to fit: at a width of 220 beside others, 180 / 220 caps a wanted 1.5 at
    // about 0.82.
    scale = std::min(scale, widest / width);
    // Uses the capped scale, so that size() fits what is drawn: a width of 100 at 1.5 gives 150 by
    // 81.5.
    number._size = glm::vec2(width, height) * scale + glm::vec2(0, room);
    number.start(number.fly(scale, kind));
    return number;
}

DamageHudText& DamageHudText::show(Object& parent, glm::vec2 at, std::int64_t damage, std::optional<Element> element,
                                   Kind kind) {
    // The bonuses add up: a critical hit that is resisted gets 1.5 + 0.6 - 0.3 = 1.8.
    float scale = (kind.isBreak ? 1.8f : 1.5f) + (kind.isCritical ? 0.6f : 0.f) - (kind.isResisted ? 0.3f : 0.f);
    // The sign depends on who is struck, not on the value: -120 reads "-120" on a hero and "120"
    // on an enemy.
    return spawn(parent, at, fmt::format("{}{}", kind.isForEnemy ? "" : "-", std::abs(damage)), element, scale, kind);
}

DamageHudText& DamageHudText::showHealing(Object& parent, std::int64_t value, Kind kind) {
    return spawn(parent, {0, 0}, fmt::format("+ {}", value), Element::Heart, 1.5f, kind);
}

Routine DamageHudText::fly(float scale, Kind kind) {
    Object& root = object();
    Object& label = damageLabel->object();
    auto* panel = root.component<Panel>();
    panel->setAlpha(1);
    root.setScale(0);
    // A critical flight leaves both objects turned, and a reused one would start that way.
    root.setRotation({1, 0, 0, 0});
    label.setRotation({1, 0, 0, 0});
    label.setPosition({0, 0, 0});
    // Large and small ones rise alike, so that none reaches another.
    moveBy(label, {0, static_cast<float>(world().service<Random>().below(5) + 13) / scale, 0}, 0.1f);
    fadeTo(*damageLabel, 1, 0.1f);
    co_await scaleTo(root, scale, 0.1f);

    // A critical hit's number travels on an arc and stays upright.
    if (kind.isCritical) {
        float turn = kind.isForEnemy ? 50 : -50;
        turnTo(label, {0, 0, turn}, 1.5f);
        turnTo(root, {0, 0, -turn}, 1.5f);
    }
    // Starts halfway through the last movement and ends with it at 1.5 s, so the number is
    // invisible when it goes back to the pool.
    fadeTo(*panel, 0, 0.75f).delay(0.75f);
    co_await moveBy(label, {0, 30 / scale, 0}, 1.5f);
    PoolHelper::QuickDespawn(PoolType::UI, &root);
}
