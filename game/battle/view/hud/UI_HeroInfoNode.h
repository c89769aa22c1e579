#pragma once
#include "engine/ui/Button.h"
#include "game/battle/data/InGame_Hero.h"
#include "game/battle/view/display/EffectMark.h"

// A hero's place in the team's row: what its active skill still needs, its seal, and its statuses. A tap opens the
// skill.
class UI_HeroInfoNode : public Component {
public:
    std::function<void(UI_HeroInfoNode&)> onUIHeroInfoNodeClick;
    void init(InGame_Hero& hero);
    void setCalling(bool calling); // whether a tap may use its skill: else "GO!" rests
    InGame_Hero& hero() const { return *_hero; }
    int countDown() const { return _currentCDValue; } // of its active skill, as shown
    Routine updateActiveSkillCD(int targetValue, bool withTransition);
    Routine updateSkillSealCD(bool skillSeal, int turns, bool withTransition);
    void updateStateUI(const std::vector<State>& states);

    Ref<Button> button;
    Ref<Sprite> heroTypeSprite;
    Ref<Label> countDownValueLabel, skillSealCountDownLabel;
    Ref<Object> skillIcon, skillLockIcon;
    std::vector<Ref<Object>> stateSlots;
    FIELDS(UI_HeroInfoNode, NoFields, button, heroTypeSprite, countDownValueLabel, skillSealCountDownLabel, skillIcon,
           skillLockIcon, stateSlots)

protected:
    void onDespawned() override;

private:
    void showReady(bool withSound);
    void hideReady();

    InGame_Hero* _hero = nullptr;
    int _currentCDValue = 0;
    bool _calling = false, _isReadyState = false, _isSkillSealState = false;
    EffectMarks _states;
};

// The box with a hero's active skill, and the button that uses it
class UI_HeroActiveSkillTriggerNode : public Component {
public:
    std::function<void()> onTrigger;
    void show(InGame_Hero& hero, bool mayTrigger);
    void hide();
    void askForEnemy();  // in place of what the skill does
    void tellNoTarget(); // beside its name
    void updateButton(bool mayTrigger) { button->setTouchable(mayTrigger); }
    InGame_Hero* hero() const { return _hero; } // none while it is closed

    Ref<Label> activeSkillNameLabel, activeSkillDescLabel;
    Ref<Button> button;
    FIELDS(UI_HeroActiveSkillTriggerNode, NoFields, activeSkillNameLabel, activeSkillDescLabel, button)

protected:
    void onCreated() override;

private:
    void fade(float alpha);
    InGame_Hero* _hero = nullptr;
};
