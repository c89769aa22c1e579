#pragma once
#include "engine/ui/Label.h"
#include "game/heroes/TeamTotals.h"
#include "game/heroes/UI_TeamHeroNode.h"

// A place in a team, with its hero's strengths
class HeroEditSlot : public Component {
public:
    void show(const UserHeroPtr& hero); // null: empty

    Ref<Object> spineContainer, values, empty;
    Ref<Label> hpLabel, attackLabel, criticalLabel, swallowCountLabel;
    FIELDS(HeroEditSlot, NoFields, spineContainer, values, empty, hpLabel, attackLabel, criticalLabel,
           swallowCountLabel)

private:
    Ref<UI_TeamHeroNode> _teamHeroNode;
};

// The attack of each element on its label
struct ElementAttacks : Component {
    void show(const TeamTotals& totals);
    Ref<Label> fireAttackValueLabel, waterAttackValueLabel, woodAttackValueLabel, thunderAttackValueLabel;
    FIELDS(ElementAttacks, NoFields, fireAttackValueLabel, waterAttackValueLabel, woodAttackValueLabel,
           thunderAttackValueLabel)
};

// A team to edit: its four heroes and what they can do together. A tap on a place asks for another hero.
class UI_TeamEditNode : public Component {
public:
    void init(const UserHeroTeam& team);
    Signal<UserHeroTeam::JobRoll> placeTapped;
    void OnChangeHero(int jobRoll) { placeTapped(static_cast<UserHeroTeam::JobRoll>(jobRoll)); }

    std::vector<Ref<HeroEditSlot>> heroEditSlots; // the leader first
    Ref<Label> leaderSkillNameLabel, leaderSkillDesciptionLabel, hpValueLabel;
    Ref<ElementAttacks> attacks;
    FIELDS(UI_TeamEditNode, NoFields, heroEditSlots, leaderSkillNameLabel, leaderSkillDesciptionLabel, hpValueLabel,
           attacks)
    OPERATIONS(UI_TeamEditNode, NoOperations, OnChangeHero)
};
