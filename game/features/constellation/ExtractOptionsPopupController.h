#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "game/ui/PopupBaseControllerV2.h"

// What can be done about the running extraction, and for how much. The answer is the screen's to carry out.
class ExtractOptionsPopupController : public PopupBaseControllerV2 {
public:
    enum class Choice { None, Finish, FinishAll, Invite, GiveUp };
    void OnCompleteExtraction() { choose(Choice::Finish); }
    void OnCompleteGroupExtraction() { choose(Choice::FinishAll); }
    void OnInviteFriend() { choose(Choice::Invite); }
    void OnAbandonExtraction() { choose(Choice::GiveUp); }
    Choice* choice = nullptr; // where the answer goes
    OPERATIONS(ExtractOptionsPopupController, PopupBaseControllerV2, OnCompleteExtraction, OnCompleteGroupExtraction,
               OnInviteFriend, OnAbandonExtraction)

    Ref<Button> instantExtractButton, instantGroupExtractButton, inviteButton, stopExtractButton;
    Ref<Label> instantExtractCreditLabel, instantGroupExtractCreditLabel;
    FIELDS(ExtractOptionsPopupController, PopupBaseControllerV2, instantExtractButton, instantGroupExtractButton,
           inviteButton, stopExtractButton, instantExtractCreditLabel, instantGroupExtractCreditLabel)

protected:
    void showPopUp() override;

private:
    void choose(Choice chosen) {
        *choice = chosen;
        onCenterBtnClick();
    }
};
