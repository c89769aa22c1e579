/*
 * Declares the page that moves talents between two heroes. _plan holds the choices, _told and
 * _remark what the detail says about the last tap, and paint() turns the three into what is seen.
 */
#pragma once
#include "engine/ui/Button.h"
#include "game/features/talents/InheritancePlan.h"
#include "game/features/talents/TalentPage.h"
#include "game/heroes/Farewell.h"
#include "game/heroes/RequiredItems.h"

// Hands talents on: one hero gives them and leaves, another one keeps them.
class HeroInheritController : public TalentPage {
public:
    void begin(UserHeroPtr hero) override;
    // Concerns the receiver only; the giver's node isn't told.
    void setChangeable(bool changeable) override { heroTalentEditNode2->setChangeable(changeable); }
    void onInheritTalent();
    void clearSelectedSwallowTalent(); // takes all placements back

    Ref<UI_HeroTalentEditNode> heroTalentEditNode1, heroTalentEditNode2; // who gives, and who receives
    Ref<Object> arrowObj, idea, detail, reason, price, coins;
    Ref<Sprite> detailRate, detailType;
    Ref<Label> talentName, talentDetailLabel;
    Ref<RequiredItems> needs;
    Ref<Farewell> farewell;
    Ref<Button> confirmButton, clearButton;
    FIELDS(HeroInheritController, TalentPage, heroTalentEditNode1, heroTalentEditNode2, arrowObj, idea, detail, reason,
           price, coins, detailRate, detailType, talentName, talentDetailLabel, needs, farewell, confirmButton,
           clearButton)
    OPERATIONS(HeroInheritController, NoOperations, onInheritTalent, clearSelectedSwallowTalent)

protected:
    void onCreated() override;
    void onEnabled() override;
    void paint() override;

private:
    // Replaces both the talent and the remark, so leaving the remark out clears an earlier
    // warning.
    void say(TalentPtr talent, std::string remark = {});
    // Started through onInheritTalent(), which sees to it that only one runs.
    Routine handOn();
    InheritancePlan _plan;
    // Null after a hero was picked or the placements were cleared; paint() then shows a general
    // hint.
    TalentPtr _told; // the talent last tapped
    Ref<FXLManager> _way;
    // A text key shown instead of the description of _told; empty means the description itself.
    std::string _remark;
};
