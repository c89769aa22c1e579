/*
 * Looks a boss up by its id, then its passive skill, and shows what is found.
 */
#include "game/battle/view/display/UI_BossInfoNode.h"

#include "engine/text/TextStore.h"
#include "game/battle/data/EnemyData.h"
#include "game/core/DatabaseZManager.h"
#include "game/net/UIAtlasManager.h"

COMPONENT(UI_BossInfoNode)

void UI_BossInfoNode::init(int display_enemy_id) {
    using DatabaseZManager::getDataFromDB;
    // These stay if either query finds nothing, so the labels are filled in any case.
    std::string weakness = "[[common_none]]", skill = weakness;
    // Set first, so an unknown boss has a sign too; a picture that cannot be set is just logged.
    bossIcon->setSprite("ui", "icon_question");
    auto boss = getDataFromDB<EnemyData>(QueryEnum::GetEnemyByEnemyId, {display_enemy_id});
    if (!boss.empty()) {
        std::string picture = "#" + boss.front()->asset_key + "-icon";
        if (!UIAtlasManager::SetSprite(picture, *bossIcon)) logInfo("Texture not found.{}", picture);
        auto passive = getDataFromDB<EnemySkillData>(QueryEnum::GetEnemySkillBySkillId, {boss.front()->passive_skill});
        if (!passive.empty()) {
            weakness = passive.front()->weakness;
            skill = passive.front()->description;
        }
    }
    weaknessLabel->setText(localised(weakness));
    skillLabel->setText(localised(skill));
}
