/*
 * Declares a page that the talents' screen drives through TalentPage: begin() hands it a hero or
 * none, enabling it paints it, and the inherited done signal lets the other pages start anew.
 */
#pragma once
#include "engine/ui/Button.h"
#include "game/features/talents/TalentPage.h"

// Takes a talent out for credit. Its place stays open.
class HeroRemoveTalentController : public TalentPage {
public:
    void begin(UserHeroPtr hero) override;
    void setChangeable(bool changeable) override { heroTalentEditNode3->setChangeable(changeable); }
    void showConfirmRemovePopup();

    Ref<UI_HeroTalentEditNode> heroTalentEditNode3;
    Ref<Object> detail, price;
    Ref<Sprite> detailRate, detailType;
    Ref<Label> talentName, talentDetailLabel2, creditValueLabel;
    Ref<Button> confirmButton;
    FIELDS(HeroRemoveTalentController, TalentPage, heroTalentEditNode3, detail, price, detailRate, detailType,
           talentName, talentDetailLabel2, creditValueLabel, confirmButton)
    OPERATIONS(HeroRemoveTalentController, NoOperations, showConfirmRemovePopup)

protected:
    void onCreated() override;
    void paint() override;

private:
    Routine remove();
    // Plain numbers and no UserHeroPtr, so the hero has to be looked up again whenever he is
    // needed.
    int _hero = 0, _place = 0;
    bool _removed = false; // just now, from the chosen place
};
