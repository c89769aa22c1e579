/*
 * Declares the page that raises a talent's level. The level buttons only move a target held here;
 * nothing is paid until showConfirmUpgradePopup() starts raise(), which asks the player and then
 * the server.
 */
#pragma once
#include "game/features/talents/TalentPage.h"
#include "game/heroes/RequiredItems.h"
#include "game/model/UserHeroList.h"
#include "game/ui/widgets/UI_KeepPressingButton.h"

// Raises a talent, by as many levels as the player likes.
class HeroTalentController : public TalentPage {
public:
    void begin(UserHeroPtr hero) override;
    void setChangeable(bool changeable) override { heroTalentEditNode3->setChangeable(changeable); }
    // aim() checks the range, so these may be called at either end.
    void lvUp() { aim(_target + 1); }
    void lvDown() { aim(_target - 1); }
    void showConfirmUpgradePopup();

    Ref<UI_HeroTalentEditNode> heroTalentEditNode3;
    Ref<Object> talent, price, way;
    Ref<Sprite> rate, type;
    Ref<Label> talentName, talentDetailLabel2, nowLabel, targetLvText;
    Ref<UI_KeepPressingButton> increaseLvBtn, decreaseLvBtn;
    Ref<RequiredItems> needs;
    Ref<Button> confirmUpgradeButton;
    FIELDS(HeroTalentController, TalentPage, heroTalentEditNode3, talent, price, way, rate, type, talentName,
           talentDetailLabel2, nowLabel, targetLvText, increaseLvBtn, decreaseLvBtn, needs, confirmUpgradeButton)
    OPERATIONS(HeroTalentController, NoOperations, lvUp, lvDown, showConfirmUpgradePopup)

protected:
    void onCreated() override;
    void onDisabled() override { stopPulse(); }
    void paint() override;

private:
    // Looked up on each call, so a hero who has left the list isn't kept alive here, and callers
    // must expect null.
    UserHeroPtr hero() const { return UserHeroList::current()->find(_hero); }
    TalentPtr chosen() const { return talentOf(hero(), _place); }
    void choose(int place);
    void aim(int level);
    void showTarget();
    void pulse();
    void stopPulse();
    Routine raise();

    // With a talent chosen, _target lies between its level and TopTalentLevel; without one it is
    // 0.
    int _hero = 0, _place = 0, _target = 0;
    // Set only while the pulse runs; stopPulse() uses it to find the tween and then clears it.
    Ref<Label> _pulsing; // the level of the chosen talent
    Ref<FXLManager> _way;
};
