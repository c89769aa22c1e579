/*
 * Writes a number right-aligned into a fixed row of digit nodes and cross-fades just the digits
 * that differ. init has to run first, since it takes the nodes from the pool that updateText then
 * fills.
 */
#include "game/battle/view/hud/DamageCounterNode.h"

#include "engine/anim/Tween.h"
#include "engine/scene/World.h"
#include "game/ui/PoolHelper.h"

COMPONENT(UI_CounterDigitNode)
COMPONENT(DamageCounterNode)

void UI_CounterDigitNode::setDigit(char digit) {
    std::string text(1, digit);
    if (shown->text() == text) return;
    auto& tweens = world().service<Tweens>();
    for (auto& label : {shown, leaving}) tweens.stop(label.get());
    leaving->setText(shown->text());
    // A digit caught halfway through its fade-in leaves from that same alpha, without a jump.
    leaving->setAlpha(shown->alpha());
    leaving->object().setScale(1);
    scaleTo(leaving->object(), 2, 0.3f).id(leaving.get());
    fadeTo(*leaving, 0, 0.3f).id(leaving.get());
    shown->setText(std::move(text));
    shown->setAlpha(0);
    fadeTo(*shown, 1, 0.3f).id(shown.get());
}

// Emptied so that a reused node neither takes its old digit for the current one nor fades it out.
void UI_CounterDigitNode::onDespawned() {
    for (auto& label : {shown, leaving}) label->setText({});
}

void DamageCounterNode::init(int length) {
    _digitNodeList.clear();
    PoolHelper::DespawnChildren(PoolType::UI, uiGrid->object());
    for (int i = 0; i < length; ++i) {
        _digitNodeList.emplace_back(
            &PoolHelper::Spawn<UI_CounterDigitNode>(PoolType::UI, "CounterDigit", &uiGrid->object()));
        _digitNodeList.back()->object().setActive(false);
    }
}

void DamageCounterNode::updateText(std::int64_t damageValue) {
    std::string text = std::to_string(damageValue);
    // With 6 places, 1234 hides 2, so place 2 gets text[0] and place 5 gets text[3].
    std::size_t places = _digitNodeList.size(), hidden = places - std::min(places, text.size());
    for (std::size_t i = 0; i < places; ++i) {
        _digitNodeList[i]->object().setActive(i >= hidden);
        if (i >= hidden) _digitNodeList[i]->setDigit(text[i - hidden]);
    }
    uiGrid->reposition();
}
