#include "game/heroes/TeamTotals.h"

#include "engine/text/TextStore.h"
#include "game/battle/skills/SkillSys_Controller.h"
#include "game/model/LocalSettingData.h"
#include "game/model/TagsConversionHelper.h"

TeamTotals::TeamTotals(const UserHeroTeam& team) {
    InGameData run;
    run.isInGameScene = true;
    run.inGameHeroList = InGame_Hero::createFrom(team);
    if (run.inGameHeroList.empty()) return;
    InGame_Team::setupInGameTeam(run.inGameHeroList);
    SkillController_CallBack silent;
    SkillSys_Controller(run, silent).checkIfPassiveSkillTrigger({TriggerEvent::OnFirstTimeInMapScene});
    for (auto& hero : run.inGameHeroList) attack[hero->element.type] += hero->realAtk_plus_skillFix();
    hp = run.inGameHeroList.front()->team->hitPoints.maxHp;
}

LeaderSkillText::LeaderSkillText(const UserHero* hero)
    : name(localised("[[common_empty_skill_name]]")),
      description(localised("[[common_empty_skill_desc]]")) {
    if (!hero || !hero->heroData) return;
    auto skill = LocalSettingData::current()->skillDataList.find(hero->heroData->leader_skill_id);
    if (!skill) return;
    name = localised(skill->name);
    description = TagsConversionHelper::ConvertSkillTags(*hero, localised(skill->description));
}
