/*
 * Lists a hero's open places as rows, each with medal, description and level. The list is rebuilt
 * from pooled rows on each call, and talentOf supplies either a talent or null, which a row draws
 * as an empty hole.
 */
#include "game/features/talents/UI_HeroTalentNode.h"

#include "game/core/Texts.h"
#include "game/features/talents/UI_HeroTalentButton_v2.h"
#include "game/model/TagsConversionHelper.h"
#include "game/ui/PoolHelper.h"

#include <fmt/format.h>

COMPONENT(UI_HeroTalentNode)
COMPONENT(UI_HeroTalentDetailNode)

void UI_HeroTalentNode::show(const UserHeroPtr& hero) {
    object().setActive(hero != nullptr);
    noneLabel->setActive(hero && hero->talentSlot == 0);
    // The rows of the hero shown before have to go first, or the new ones would be added to them.
    PoolHelper::DespawnChildren(PoolType::UI, uiGrid->object());
    // With three open places and talents in 1 and 3 there are three rows, the second one a hole.
    for (int place = 1; hero && place <= hero->talentSlot; ++place)
        PoolHelper::Spawn<UI_HeroTalentDetailNode>(PoolType::UI, "UI_HeroTalentDetailNode", &uiGrid->object())
            .showTalentDetail(talentOf(hero, place).get());
}

void UI_HeroTalentDetailNode::showTalentDetail(const UserHeroTalentData* talentData) {
    type->object().setActive(talentData != nullptr);
    // The hole is set first and showMedal replaces it, so a reused row keeps no old medal.
    rate->setSprite("TalentHole");
    if (talentData) showMedal(*rate, *type, *talentData);
    label->setText(talentData ? TagsConversionHelper::ConvertTalentTags(*talentData) : "");
    // The level is written as a number even at the top, where the buttons say MAX.
    lvLabel->setText(talentData ? levelText(talentData->talent_lv) : "");
}
