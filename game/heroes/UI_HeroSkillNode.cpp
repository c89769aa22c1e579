/*
 * Shows a hero's leader skill and active skill, either as he is now or at the active skill's top
 * level. Both public entries lead to show, which takes names and descriptions from SkillText and
 * levels from the skill's settings.
 */
#include "game/heroes/UI_HeroSkillNode.h"

#include "game/battle/data/InGameTalentData.h"
#include "game/core/Texts.h"
#include "game/heroes/TeamTotals.h"
#include "game/model/LocalSettingData.h"

#include <fmt/format.h>

COMPONENT(UI_HeroSkillNode)

int ChargeInBattle(const UserHero& hero) {
    return hero.activeSkillCountdown -
           InGameTalentData::AciveSkillCD_Reduce(InGameTalentData::load(hero.talentDict), false);
}

void UI_HeroSkillNode::show(const UserHero& hero, bool max) {
    int leaderId = hero.heroData ? hero.heroData->leader_skill_id : 0;
    int activeId = hero.heroData ? hero.heroData->active_skill_id : 0;
    SkillText leader(hero, leaderId), active(hero, activeId);
    leaderSkillLabel->setText(leader.name);
    leaderSkillDescriptionLabel->setText(leader.description);
    activeSkillLabel->setText(active.name);
    activeSkillDescriptionLabel->setText(active.description);

    auto skill = LocalSettingData::current()->skillDataList.find(activeId);
    // Without a skill both numbers are 0, and the bar below then avoids a division by zero. Level
    // 3 of 5 fills it to 0.6.
    int most = skill ? skill->max_level : 0, level = !skill ? 0 : max ? most : hero.activeSkillLevel;
    activeSkillLevelLabel->setText(fmt::format("{}/{}", levelText(level), most));
    // The top level shows the skill's own minimum, with no talents taken off.
    activeSkillCountdownLabel->setText(skill ? fmt::to_string(max ? skill->min_countdown : ChargeInBattle(hero)) : "-");
    if (expBar)
        expBar->setValue(most > 0 ? std::clamp(static_cast<float>(level) / static_cast<float>(most), 0.f, 1.f) : 0);
}
