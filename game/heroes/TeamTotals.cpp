/*
 * Reckons a team's attack and hit points by setting up a battle state that is thrown away
 * afterwards, and puts a hero's skills into words.
 */
#include "game/heroes/TeamTotals.h"

#include "engine/text/TextStore.h"
#include "game/battle/skills/SkillSys_Controller.h"
#include "game/model/LocalSettingData.h"
#include "game/model/TagsConversionHelper.h"

TeamTotals::TeamTotals(const UserHeroTeam& team) {
    InGameData run;
    run.isInGameScene = true;
    run.inGameHeroList = InGame_Hero::createFrom(team);
    // Without heroes the totals stay empty and 0; front() below needs at least one.
    if (run.inGameHeroList.empty()) return;
    InGame_Team::setupInGameTeam(run.inGameHeroList);
    SkillController_CallBack silent;
    // Passive skills have to be triggered after the team is set up and before attack is read, or
    // their share would be missing.
    SkillSys_Controller(run, silent).checkIfPassiveSkillTrigger({TriggerEvent::OnFirstTimeInMapScene});
    for (auto& hero : run.inGameHeroList) attack[hero->element.type] += hero->realAtk_plus_skillFix();
    hp = run.inGameHeroList.front()->team->hitPoints.maxHp;
}

SkillText::SkillText(const UserHero& hero, int hero_skill_id) {
    auto skill = LocalSettingData::current()->skillDataList.find(hero_skill_id);
    name = localised(skill ? skill->name : "[[common_empty_skill_name]]");
    description = skill ? TagsConversionHelper::ConvertSkillTags(hero, localised(skill->description))
                        : localised("[[common_empty_skill_desc]]");
}

SkillText SkillText::ofLeader(const UserHero* hero) {
    static const UserHero nobody;
    // The constructor takes a reference, so a blank hero stands in for null.
    return {hero ? *hero : nobody, hero && hero->heroData ? hero->heroData->leader_skill_id : 0};
}
