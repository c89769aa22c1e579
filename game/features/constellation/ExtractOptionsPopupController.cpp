/*
 * Shows what can be done about the running extraction. Each handler closes the popup through
 * leaves() first and then emits a signal or opens the invitations; the ending itself is up to
 * whoever listens to finishing and givingUp.
 */
#include "game/features/constellation/ExtractOptionsPopupController.h"

#include "game/features/constellation/ExtractInvitationPopupController.h"
#include "game/features/constellation/Extraction.h"

COMPONENT(ExtractOptionsPopupController)

void ExtractOptionsPopupController::showPopUp() {
    Extraction::offerToFinish(*instantExtractButton, *instantExtractCreditLabel, false);
    Extraction::offerToFinish(*instantGroupExtractButton, *instantGroupExtractCreditLabel, true);
    // isOpen() is true only if an extraction runs, so it must come first: it guards the pointer
    // behind it.
    inviteButton->setTouchable(Extraction::isOpen() && !Extraction::running()->isFull());
    stopExtractButton->setTouchable(Extraction::isOpen());
}

bool ExtractOptionsPopupController::leaves() {
    // A second tap while the popup closes finds another state and has no effect.
    if (popStatus() != PopupState::NORMAL) return false;
    onCenterBtnClick();
    return true;
}
void ExtractOptionsPopupController::OnCompleteExtraction() {
    if (leaves()) finishing(false);
}
void ExtractOptionsPopupController::OnCompleteGroupExtraction() {
    if (leaves()) finishing(true);
}
void ExtractOptionsPopupController::OnInviteFriend() {
    if (leaves()) ExtractInvitationPopupController::open();
}
void ExtractOptionsPopupController::OnAbandonExtraction() {
    if (leaves()) givingUp();
}
