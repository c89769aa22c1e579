#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "game/ui/PopupBaseControllerV2.h"

// What can be done about the running extraction, and for how much. The answer is the screen's to carry out.
class ExtractOptionsPopupController : public PopupBaseControllerV2 {
public:
    Ref<Button> instantExtractButton, instantGroupExtractButton, inviteButton, stopExtractButton;
    Ref<Label> instantExtractCreditLabel, instantGroupExtractCreditLabel;
    FIELDS(ExtractOptionsPopupController, PopupBaseControllerV2, instantExtractButton, instantGroupExtractButton,
           inviteButton, stopExtractButton, instantExtractCreditLabel, instantGroupExtractCreditLabel)

protected:
    void showPopUp() override;
};
