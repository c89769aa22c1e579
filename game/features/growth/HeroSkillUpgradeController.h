/*
 * Declares the page on which one hero's active skill is raised by a level. draw fills two columns,
 * now and next, from the hero and from nextStep. A click leads through onClickUpgrade to the
 * upgrade routine, which draws again when it is done or refused.
 */
#pragma once
#include "game/features/growth/GrowthPage.h"
#include "game/model/HeroRequests.h"

// A hero's skill learns its next level, for coins and books of his element.
class HeroSkillUpgradeController : public GrowthPage {
public:
    void onClickUpgrade();
    void onMaterialTipsButtonClick() {
        ItemTipsPopupController::Show(ItemTipsPopupController::itemTipsType::SkillMaterial);
    }

    Ref<Label> heroNameLabel, upgradeLabel;
    Ref<Label> activeSkillLabel, activeSkillDescriptionLabel, activeSkillLevelLabel, activeSkillCountdownLabel;
    Ref<Label> nextActiveSkillLabel, nextActiveSkillDescriptionLabel, nextActiveSkillLevelLabel,
        nextActiveSkillCountdownLabel;
    Ref<Object> heroContainer, fxContainer, selectLabel, changeBtn;
    // Shown only while a hero is chosen, since without one there is no level or countdown to put
    // there.
    std::vector<Ref<Object>> numbers; // now and next
    Ref<RequiredItems> needs;
    Ref<GrowthButtons> buttons;
    FIELDS(HeroSkillUpgradeController, NoFields, heroNameLabel, upgradeLabel, activeSkillLabel,
           activeSkillDescriptionLabel, activeSkillLevelLabel, activeSkillCountdownLabel, nextActiveSkillLabel,
           nextActiveSkillDescriptionLabel, nextActiveSkillLevelLabel, nextActiveSkillCountdownLabel, heroContainer,
           fxContainer, selectLabel, changeBtn, numbers, needs, buttons)
    OPERATIONS(HeroSkillUpgradeController, GrowthPage, onClickUpgrade, onMaterialTipsButtonClick)

protected:
    void draw() override;

private:
    std::optional<SkillStep> nextStep() const; // none at the highest level, or without a skill
    // Needs a hero and a step when it starts; onClickUpgrade checks both, and also that no other
    // growth routine is running.
    Routine upgrade();
};
