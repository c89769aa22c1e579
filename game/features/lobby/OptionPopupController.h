/*
 * Declares the settings popup: its widgets, its click handlers and the routines behind them. The
 * handlers for name, network, password and logout each make a routine and pass it to begin(), so
 * these deeds share one way in, while the remaining clicks are plain calls. What the popup does on
 * opening and closing hangs on the two overrides of its base class.
 */
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/DropDown.h"
#include "engine/ui/InputField.h"
#include "engine/ui/ProgressBar.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Toggle.h"
#include "game/model/NotificationZManager.h"
#include "game/ui/PopupBaseControllerV2.h"

// Account and settings. Volumes are heard at once; everything counts when the player confirms it.
class OptionPopupController : public PopupBaseControllerV2 {
public:
    void onConfirmBackBtnClick();
    void OnChangeNameClick() { begin(changeName()); }
    void onBindWithFacebook() { begin(bindNetwork()); }
    void onCreateAccount() { begin(bindPassword()); }
    void OnLogoutBtnClick() { begin(logOut()); }
    void onFacebookPageClick();
    void onForumGamerBtnClick();
    void onCustomerServiceClick();
    void onBoardClick();
    void onTipsBtnClick();
    void onCreditPageBtnClick();

    Ref<Label> lvLabel, lvPercentageLabel, userAccountIdLabel, genderLabel, versionLabel;
    Ref<ProgressBar> expBar;
    Ref<Sprite> horoscropeSprite;
    Ref<InputField> inputName;
    Ref<Button> fbBindBtn, createAccountBtn;
    Ref<Slider> musicSlider, soundSlider;
    Ref<DropDown> quarityPopupList, languagePopupList, notiRecevieTimePopupList;
    Ref<Toggle> staSwitch, specialMissionSwitch, starSwitch;
    Ref<ScrollView> scrollView;
    Ref<Object> boardBtn, fbPageBtn, forumBtn, customerServiceBtn;
    std::vector<Ref<Toggle>> tabs;
    FIELDS(OptionPopupController, PopupBaseControllerV2, lvLabel, lvPercentageLabel, userAccountIdLabel, genderLabel,
           versionLabel, expBar, horoscropeSprite, inputName, fbBindBtn, createAccountBtn, musicSlider, soundSlider,
           quarityPopupList, languagePopupList, notiRecevieTimePopupList, staSwitch, specialMissionSwitch, starSwitch,
           scrollView, boardBtn, fbPageBtn, forumBtn, customerServiceBtn, tabs)
    OPERATIONS(OptionPopupController, PopupBaseControllerV2, onConfirmBackBtnClick, OnChangeNameClick,
               onBindWithFacebook, onCreateAccount, OnLogoutBtnClick, onFacebookPageClick, onForumGamerBtnClick,
               onCustomerServiceClick, onBoardClick, onTipsBtnClick, onCreditPageBtnClick)

protected:
    void showPopUp() override;
    void closePopUp() override;

private:
    void showAccount();
    void showSettings();
    // Takes over the routine a click handler has just made. A rule that should hold for all four
    // account deeds belongs here and not in each handler.
    void begin(Routine deed);
    Routine changeName();
    Routine bindNetwork();
    Routine bindPassword();
    Routine logOut();
    // Both arguments come by value, so the routine keeps its own language string across its waits.
    Routine reloadWith(std::string newLanguage, bool newQuality);

    // Pairs toggles with the ReceiveType they stand for. The pointers own nothing, so build the
    // list anew for each use rather than keep it.
    std::vector<std::pair<Toggle*, ReceiveType>> notificationSwitches() const;
};
