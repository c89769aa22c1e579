/*
 * Shows a hero's active skill as it counts down to "GO!", and the box in which that skill is told
 * and used. A change of the count or of the calling goes through showReady, which picks the
 * label's colour and starts or stops its pulse; the seal sets a flag that showReady reads. init
 * binds a node to its hero and has to come before the other updates, while onDespawned clears what
 * the next use must not inherit. The box counts as open while it holds a hero, so it is already
 * closed when it starts to fade out.
 */
#include "game/battle/view/hud/UI_HeroInfoNode.h"

#include "engine/anim/Tween.h"
#include "engine/scene/World.h"
#include "engine/text/TextStore.h"
#include "engine/ui/Panel.h"
#include "game/core/Texts.h"
#include "game/ui/FXLManager.h"
#include "game/ui/SoundZManager.h"
#include "game/ui/WidgetHelper.h"

COMPONENT(UI_HeroInfoNode)
COMPONENT(UI_HeroActiveSkillTriggerNode)

void UI_HeroInfoNode::init(InGame_Hero& hero) {
    _hero = &hero;
    // Set ahead, so that the update below sees no change and a skill that is ready from the start
    // makes no sound.
    _currentCDValue = hero.activeSkill_Current_CD;
    heroTypeSprite->setSprite("ui", elementSprite(hero.element.type));
    button->clicks.add(this, [this] { onUIHeroInfoNodeClick(*this); });
    // The seal goes first, because the count's update ends in showReady, which reads the flag set
    // here.
    start(updateSkillSealCD(hero.isInSkillSeal_ActiveSkill(), hero.maxSkillSealTurn_ActiveSkill(), false));
    start(updateActiveSkillCD(hero.activeSkill_Current_CD, false));
    updateStateUI(hero.stateList);
}

void UI_HeroInfoNode::onDespawned() {
    // The pulse loops without end, so it has to be stopped here.
    hideReady();
    _calling = false;
    _isSkillSealState = false;
    _states.show(stateSlots, {});
    onUIHeroInfoNodeClick = nullptr;
}

Routine UI_HeroInfoNode::updateActiveSkillCD(int targetValue, bool withTransition) {
    if (targetValue != 0) hideReady();
    if (withTransition && (targetValue > 0 || _currentCDValue > 0)) {
        // "GO!" is no number to count from, so the label starts at 0.
        if (countDownValueLabel->text() == "GO!") countDownValueLabel->setText("0");
        co_await WidgetHelper::updateLabelWithNewValue(countDownValueLabel, targetValue, 0.2f);
    }
    // Replaced only after the count, so countDown() gives the old value meanwhile. From 3 to 0 the
    // skill has just become ready and may sound; from 0 to 0 it stays silent.
    int before = std::exchange(_currentCDValue, targetValue);
    countDownValueLabel->setText(targetValue > 0 ? std::to_string(targetValue) : "GO!");
    showReady(targetValue == 0 && before != 0);
}

void UI_HeroInfoNode::setCalling(bool calling) {
    _calling = calling;
    showReady(false);
}

void UI_HeroInfoNode::showReady(bool withSound) {
    bool ready = _currentCDValue <= 0;
    bool calls = ready && _calling && _hero->isActiveSkillAvailible && !_hero->isInState(State::Stun);
    // Yellow calls for a tap, faint white is ready without calling, and full white still counts.
    countDownValueLabel->setColour(calls ? Colour{254 / 255.f, 234 / 255.f, 0, 1} : Colour{1, 1, 1, ready ? 0.5f : 1});
    if (!calls) return hideReady();
    // A pulse that runs is kept, so a second call neither doubles it nor sounds again.
    if (_isReadyState || _isSkillSealState) return;
    _isReadyState = true;
    static std::weak_ptr<SoundSource> playing; // one for all heroes that become ready together
    if (withSound && playing.expired()) playing = SoundZManager::Play("#sfx_035");
    auto& label = countDownValueLabel->object();
    sequence()
        .append(scaleTo(label, 1.2f, 0.5f))
        .append(scaleTo(label, 1, 0.5f))
        .loops(-1)
        .id(countDownValueLabel.get())
        .target(label);
}

void UI_HeroInfoNode::hideReady() {
    if (!std::exchange(_isReadyState, false)) return;
    world().service<Tweens>().stop(countDownValueLabel.get());
    // The loop may have been stopped anywhere between 1 and 1.2.
    countDownValueLabel->object().setScale(1);
}

Routine UI_HeroInfoNode::updateSkillSealCD(bool skillSeal, int turns, bool withTransition) {
    bool locked = skillSeal || !_hero->isActiveSkillAvailible;
    // The effect marks the step from open to sealed: a further turn of the same seal, or a skill
    // that is merely unavailable, plays none.
    if (locked && !std::exchange(_isSkillSealState, true) && skillSeal) FXLManager::playGFX("GFX0182", &object());
    _isSkillSealState = locked;
    // The seal doesn't count here, so a sealed hero can still be tapped.
    button->setTouchable(_hero->isActiveSkillAvailible);
    skillIcon->setActive(!locked);
    skillLockIcon->setActive(locked);
    skillSealCountDownLabel->object().setActive(skillSeal);
    if (!skillSeal) co_return;
    if (withTransition)
        co_await WidgetHelper::updateLabelWithNewValue(skillSealCountDownLabel, turns, 0.2f);
    else
        skillSealCountDownLabel->setText(std::to_string(turns));
}

void UI_HeroInfoNode::updateStateUI(const std::vector<State>& states) {
    auto marks = stateMarks(states);
    std::erase_if(marks, [](auto& mark) {
        return mark.kind == static_cast<int>(State::Poison);
    }); // the team's, beside its hit points
    _states.show(stateSlots, marks);
}

// --- The skill's box

void UI_HeroActiveSkillTriggerNode::onCreated() {
    button->clicks.add(this, [this] {
        if (onTrigger) onTrigger();
    });
    object().setActive(false);
}

void UI_HeroActiveSkillTriggerNode::show(InGame_Hero& hero, bool mayTrigger) {
    _hero = &hero;
    activeSkillNameLabel->setText(hero.activeSkillName.empty() ? localised("[[common_active_skill]]")
                                                               : hero.activeSkillName);
    activeSkillDescLabel->setText(hero.activeSkillDesc.empty() ? localised("[[common_empty_skill_desc]]")
                                                               : hero.activeSkillDesc);
    updateButton(mayTrigger);
    // A box caught while it fades out goes on from its present alpha; a closed one starts from
    // nothing.
    if (!object().activeSelf()) object().component<Panel>()->setAlpha(0);
    object().setActive(true);
    fade(1);
}

void UI_HeroActiveSkillTriggerNode::askForEnemy() {
    activeSkillDescLabel->setText(localised("[[common_choose_enemy]]"));
    auto& label = activeSkillDescLabel->object(); // a tap without an enemy is answered, too
    // Brings a former punch to its end first, or quick taps would punch a label that is already
    // out of scale.
    world().service<Tweens>().complete(activeSkillDescLabel.get());
    punchScale(label, glm::vec3(0.06f), 0.4f, 4).id(activeSkillDescLabel.get());
}

void UI_HeroActiveSkillTriggerNode::tellNoTarget() {
    // Needs an open box, since hide sets _hero to null.
    activeSkillNameLabel->setText(filled(localised("[[common_no_target]]"), {_hero->activeSkillName}));
}

void UI_HeroActiveSkillTriggerNode::hide() {
    if (!std::exchange(_hero, nullptr)) return;
    // The box is still seen for 0.3 seconds, but its button must not use a skill any more.
    updateButton(false);
    fade(0);
}

void UI_HeroActiveSkillTriggerNode::fade(float alpha) {
    // A fade out that still runs would otherwise switch off the box that show has just opened.
    world().service<Tweens>().stop(this);
    auto tween = fadeTo(*object().component<Panel>(), alpha, 0.3f).id(this);
    if (alpha == 0) tween.onEnd([this] { object().setActive(false); });
}
