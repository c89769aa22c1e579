/*
 * Gives a hero the number above its head that counts up to its attack value, and the glow of a
 * skill that is ready. Hit points belong to the team, so a loss goes on to the battle's shared
 * bar. The label's tweens all carry the label as id, which lets each new value or fade stop what
 * is still running.
 */
#include "game/battle/view/units/Hero.h"

#include "engine/anim/Tween.h"
#include "engine/scene/World.h"
#include "game/battle/view/BattleView.h"
#include "game/battle/view/hud/DamageHudText.h"
#include "game/ui/PoolHelper.h"

COMPONENT(Hero)

void Hero::setupSpineObj(const std::string& assetKey, int displaySize) {
    BattleUnit::setupSpineObj(assetKey, displaySize);
    // A further setup keeps the label it has.
    if (_atkValueLabel) return;
    Object& holder = object().addChild("Attack value");
    holder.setPosition({0, size().y + 34, 0});
    holder.add<Panel>().setSortingOrder(fieldNumbers - 1);
    Object* label = PoolHelper::QuickSpawn(PoolType::UI, "AttackValue", &holder);
    _atkValueLabel = label->component<Label>();
    DamageHudText::setLabelColor(*_atkValueLabel, character().element);
    _atkValueLabel->setAlpha(0);
}

Routine Hero::updateHpBar(std::int64_t change) { // the team's
    return battle->hud().updateHpBar(change);
}

bool Hero::updateAttackValueLabel(std::int64_t value) {
    if (value == _wantedValue) return false;
    _wantedValue = value;
    Object& label = _atkValueLabel->object();
    world().service<Tweens>().stop(&label);
    _atkValueLabel->setAlpha(1);
    // Counts from the number now shown: if 800 is wanted while 300 is on its way to 500, it goes
    // on from 300.
    change<std::int64_t>([this] { return _attackValue; },
                         [this](std::int64_t shown) {
                             _attackValue = shown;
                             _atkValueLabel->setText(std::to_string(shown));
                         },
                         value, 0.3f)
        .id(&label)
        .target(label);
    sequence()
        .append(scaleTo(label, 1.3f, 0.15f))
        .join(moveTo(label, {0, 20, 0}, 0.15f))
        .append(scaleTo(label, 1, 0.15f))
        .join(moveTo(label, {0, 0, 0}, 0.15f))
        .id(&label);
    return true;
}

void Hero::fadeOutAttackValueLabel() {
    Object& label = _atkValueLabel->object();
    world().service<Tweens>().stop(&label);
    // The stopped bounce may have left the label enlarged or raised.
    label.setScale(1);
    label.setPosition({0, 0, 0});
    // With both at 0 the next value counts up from nothing, and even the same value as before is
    // shown again.
    _attackValue = _wantedValue = 0;
    ::fadeTo(*_atkValueLabel, 0, 0.2f).id(&label);
}

void Hero::showActiveSkillReady(bool ready) {
    // The effect is made once and afterwards just switched on and off.
    if (ready && !_activeSkillReady) {
        _activeSkillReady = playGFX("GFX0230", {0, 0}, true);
        if (_activeSkillReady) _activeSkillReady->playFX(FXLManager::PlayType::Loop);
    }
    if (_activeSkillReady) _activeSkillReady->object().setActive(ready);
}
