/*
 * Turns what skills have changed into small signs with icons and numbers. For a change of the
 * whole battle, lookOf first decides from the data alone which sprites, text and mark belong to
 * it; update then puts that look on the widgets and fades the node. A look without sprites means
 * that there is nothing to show. The nodes for auras and traps write their widgets directly and
 * switch on or off at once.
 */
#include "game/battle/view/hud/TeamEffects.h"

#include "engine/anim/Tween.h"
#include "engine/scene/World.h"
#include "game/battle/view/display/EffectMark.h"

#include <fmt/format.h>

COMPONENT(UI_GlobalEffectNode)
COMPONENT(UI_AuraEffectNode)
COMPONENT(UI_TrapStateEffectNode)

UI_GlobalEffectNode::Look UI_GlobalEffectNode::lookOf(GlobalEffectDisplayType displayType,
                                                      const InGameGlobalSkillEffectData& data) {
    Look look;
    // Goes through four elements in a fixed order and leaves out the heart, which the cases that
    // need it add themselves.
    auto addElements = [&](auto&& wanted) {
        for (auto type : {Element::Fire, Element::Water, Element::Wood, Element::Thunder})
            if (wanted(type)) look.sprites.push_back(elementSprite(type));
    };
    using enum GlobalEffectDisplayType;
    switch (displayType) {
    case InputTimeChange:
        // Zero is no change and leaves the look without sprites. The text bears its sign and up to
        // three significant digits: 1.5 gives "+1.5", and -2 gives "-2" and a nerf.
        if (float fix = data.inputTimeFix(); fix != 0) {
            look = {fix > 0, false, {"icon_time"}, fmt::format("{:+.3g}", fix)};
        }
        break;
    case ElementRegenPoolUp: addElements([&](auto type) { return data.getElementRegenPoolFix(type) > 0; }); break;
    case ElementRegenPoolDown:
        look.isBuff = false;
        addElements([&](auto type) { return data.getElementRegenPoolFix(type) < 0; });
        break;
    case HeartDropChange:
        if (int fix = data.getElementRegenPoolFix(Element::Heart); fix != 0)
            look = {fix > 0, false, {elementSprite(Element::Heart)}, ""};
        break;
    case HealRatioChange:
        // A ratio is neutral at 1, not at 0: 1.2 is a buff and 0.8 a nerf.
        if (float ratio = data.healRatioFix(); !data.healRatioFixList.empty() && ratio != 1)
            look = {ratio > 1, false, {"icon_heart"}, ""};
        break;
    case DiceComboSeal:
        look.sealed = true;
        addElements([&](auto type) { return data.isDiceComboSealed(type); });
        if (data.isDiceComboSealed(Element::Heart)) look.sprites.push_back(elementSprite(Element::Heart));
        break;
    }
    return look;
}

void UI_GlobalEffectNode::update(GlobalEffectDisplayType displayType, const InGameGlobalSkillEffectData& data) {
    auto& tweens = world().service<Tweens>();
    Look look = lookOf(displayType, data);
    if (look.sprites.empty()) {
        if (!object().activeSelf()) return;
        tweens.stop(this);
        // The node stays active until it has faded, or it would vanish at once.
        fadeTo(*body, 0, 0.3f).id(this).onEnd([this] { object().setActive(false); });
        return;
    }
    // Goes by the icons there are: those left over are hidden, and sprites beyond them are not
    // shown.
    for (std::size_t i = 0; i < icons.size(); ++i) {
        icons[i]->object().setActive(i < look.sprites.size());
        if (i < look.sprites.size()) icons[i]->setSprite("ui", look.sprites[i]);
    }
    iconStatus->object().setActive(!look.sealed);
    iconStatus->setSprite("ui", look.isBuff ? "mark_buff" : "mark_nerf");
    seal->object().setActive(look.sealed);
    label->setText(look.text);
    if (object().activeSelf() && body->alpha() == 1) return;
    // A fade out may still run, and its end would switch the node off again.
    tweens.stop(this);
    object().setActive(true);
    fadeTo(*body, 1, 0.3f).id(this);
}

void UI_AuraEffectNode::update(const InGameAuraEffectData* data) {
    bool shown = data && data->duration > 0;
    object().setActive(shown);
    if (!shown) return;
    statusIcon->setSprite("ui", data->isBuff ? "mark_buff" : "mark_nerf");
    // Relies on the order of Element: whatever comes after Thunder gets no element icon.
    bool allElements = data->elementType > Element::Thunder;
    elementIcon->object().setActive(!allElements);
    if (!allElements) elementIcon->setSprite("ui", elementSprite(data->elementType));
    attributeIcon->setSprite("ui", data->effectType == Effect::EffectType::AtkChange       ? "icon_sword"
                                   : data->effectType == Effect::EffectType::ProtectChange ? "icon_shield"
                                                                                           : "icon_star");
    turnLabel->setText(std::to_string(data->duration));
}

void UI_TrapStateEffectNode::updateStateEffectNodes(const std::vector<TrapState>& trapStateList) {
    // The longest duration tells when the last trap lets go: durations of 1 and 3 show a count of
    // 2 and a duration of 3.
    int longest = 0;
    for (auto& state : trapStateList) longest = std::max(longest, state.duration);
    trapCountLabel->setText(std::to_string(trapStateList.size()));
    stateDurationLabel->setText(std::to_string(longest));
    object().setActive(!trapStateList.empty());
}
