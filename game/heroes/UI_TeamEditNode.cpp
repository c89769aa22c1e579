/*
 * Shows a team being edited. The team node hands each slot the hero of its role, reads the
 * leader's skill, and computes the totals once for both the hit points and the attacks by element.
 * A slot spawns its hero figure when it first gets a hero and keeps that figure for later ones,
 * while a tap on a place leaves through a signal with the role.
 */
#include "game/heroes/UI_TeamEditNode.h"

#include "game/heroes/HeroStrength.h"
#include "game/ui/PoolHelper.h"

#include <fmt/format.h>

COMPONENT(HeroEditSlot)
COMPONENT(ElementAttacks)
COMPONENT(UI_TeamEditNode)

void HeroEditSlot::show(const UserHeroPtr& hero) {
    values->setActive(hero != nullptr);
    empty->setActive(!hero);
    swallowCountLabel->setText(hero && hero->swallowCount > 0 ? fmt::format("+ {}", hero->swallowCount) : "");
    // Scale and info button are set only here, since the node's init leaves them alone when the
    // hero changes.
    if (!_teamHeroNode && hero) {
        _teamHeroNode = &PoolHelper::Spawn<UI_TeamHeroNode>(PoolType::UI, "UI_TeamHeroNode", spineContainer);
        _teamHeroNode->object().setScale(1.4f);
        _teamHeroNode->showInfoBtn(true);
        _teamHeroNode->infoSprite->setPosition({-56, 168, 0}); // inside the card, off the place that the tour points at
    }
    // Loading is skipped while the hero stays the same. A change to null also passes through here,
    // and the node's init then hides the figure.
    if (_teamHeroNode && _teamHeroNode->userHero() != hero) _teamHeroNode->init(hero);
    auto* detail = object().component<UI_ShowDetail>();
    // Set before the early return, so that an emptied slot forgets its former hero and a long
    // press opens nothing.
    detail->userHero = hero;
    if (!hero) return;
    ShowStrength(*hero, *hpLabel, *attackLabel);
    criticalLabel->setText(hero->CriticalChancePercentage());
}

void ElementAttacks::show(const TeamTotals& totals) {
    for (auto [element, label] : {std::pair(Element::Fire, &fireAttackValueLabel),
                                  {Element::Water, &waterAttackValueLabel},
                                  {Element::Wood, &woodAttackValueLabel},
                                  {Element::Thunder, &thunderAttackValueLabel}}) {
        // An element without an entry shows 0; others are rounded to whole numbers, 1234.6 to
        // 1235.
        auto attack = totals.attack.find(element);
        (*label)->setText(fmt::format("{:.0f}", attack == totals.attack.end() ? 0 : attack->second));
    }
}

void UI_TeamEditNode::init(const UserHeroTeam& team) {
    auto heroAt = [&](UserHeroTeam::JobRoll roll) {
        auto found = team.teamHeroDict.find(roll);
        return found == team.teamHeroDict.end() ? nullptr : found->second;
    };
    // Slot i gets the role ownRolls[i], so the slots must be wired in that order and must not
    // outnumber the roles.
    for (std::size_t i = 0; i < heroEditSlots.size(); ++i) heroEditSlots[i]->show(heroAt(UserHeroTeam::ownRolls[i]));
    auto skill = SkillText::ofLeader(heroAt(UserHeroTeam::JobRoll::Leader).get());
    leaderSkillNameLabel->setText(skill.name);
    leaderSkillDesciptionLabel->setText(skill.description);
    TeamTotals totals(team);
    hpValueLabel->setText(fmt::to_string(totals.hp));
    attacks->show(totals);
}
