#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "game/ui/PopupBaseControllerV2.h"

// What can be done about the running extraction, and for how much. Whoever opens it ends the extraction.
class ExtractOptionsPopupController : public PopupBaseControllerV2 {
public:
    Signal<bool> finishing; // for all who take part
    Signal<> givingUp;

    void OnCompleteExtraction();
    void OnCompleteGroupExtraction();
    void OnInviteFriend();
    void OnAbandonExtraction();
    OPERATIONS(ExtractOptionsPopupController, PopupBaseControllerV2, OnCompleteExtraction, OnCompleteGroupExtraction,
               OnInviteFriend, OnAbandonExtraction)

    Ref<Button> instantExtractButton, instantGroupExtractButton, inviteButton, stopExtractButton;
    Ref<Label> instantExtractCreditLabel, instantGroupExtractCreditLabel;
    FIELDS(ExtractOptionsPopupController, PopupBaseControllerV2, instantExtractButton, instantGroupExtractButton,
           inviteButton, stopExtractButton, instantExtractCreditLabel, instantGroupExtractCreditLabel)

protected:
    void showPopUp() override;

private:
    bool leaves(); // before the next popup opens
};
