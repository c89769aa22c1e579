#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/ProgressBar.h"
#include "game/ui/TweenHelper.h"

class User;

// The bar across the top of the lobby: who plays, what he has, and the ways to mail, tasks, news and settings
class TopBarController : public Component {
public:
    void updateTopBar();
    void setUserCoin(int coins);
    void setUserLevel(int level, bool withGFX);
    void setUserExpBarValue(float share) { expBar->setValue(share); }
    void setBackBtnEnabled(bool enabled, std::function<void()> back);
    const std::function<void()>& backAction() const { return _back; } // none while the button is hidden
    void moveToHeroOptionPopup(bool reset);
    void addTargets(RewardTargets& targets) const;

    Ref<Label> userNameLabel, energyValueLabel, energyTimeLabel, coinsLabel, creditLabel;
    Ref<ProgressBar> energyBar, expBar;
    Ref<Button> backBtn, missionBtn, optionBtn;
    Ref<Object> missionLockSprite, btnContainer, noticeBtnContainer;
    Ref<Object> coinPt, creditPt, staPt, expPt, powerPt; // where rewards arrive
    FIELDS(TopBarController, NoFields, userNameLabel, energyValueLabel, energyTimeLabel, coinsLabel, creditLabel,
           energyBar, expBar, backBtn, missionBtn, optionBtn, missionLockSprite, btnContainer, noticeBtnContainer,
           coinPt, creditPt, staPt, expPt, powerPt)
    OPERATIONS(TopBarController, NoOperations, onBackBtnClick, onLockedMissionBtnClick, onNoticeBtnClick,
               onOptionBtnClick)
    void onBackBtnClick();
    void onLockedMissionBtnClick();
    void onNoticeBtnClick();
    void onOptionBtnClick();

protected:
    void onCreated() override;
    void onEnabled() override { follow(); }

private:
    void follow(); // unless somebody counts for himself
    void showEnergy(int energy, int most);
    Routine countEnergy();
    Routine showLevelSoon(int level);
    std::function<void()> _back;
};
