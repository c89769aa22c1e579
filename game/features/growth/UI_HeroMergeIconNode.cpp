/*
 * Fills a list entry for a hero, who must exist: the base class does the icon, then health and
 * attack are written without decimals.
 */
#include "game/features/growth/UI_HeroMergeIconNode.h"

#include "engine/text/TextStore.h"

#include <fmt/format.h>

COMPONENT(UI_HeroMergeIconNode)

void UI_HeroMergeIconNode::init(UserHeroPtr hero, bool showType) {
    UI_HeroIconNode::init(hero, showType);
    nameLabel->setText(localised(hero->heroData->name));
    hpLabel->setText(fmt::format("{:.0f}", hero->realHp()));
    atkLabel->setText(fmt::format("{:.0f}", hero->realAtk()));
    criticalChanceLabel->setText(hero->CriticalChancePercentage());
}
