#include "game/features/constellation/ExtractOptionsPopupController.h"

#include "game/features/constellation/Extraction.h"

COMPONENT(ExtractOptionsPopupController)

void ExtractOptionsPopupController::showPopUp() {
    Extraction::offerToFinish(*instantExtractButton, *instantExtractCreditLabel, false);
    Extraction::offerToFinish(*instantGroupExtractButton, *instantGroupExtractCreditLabel, true);
    inviteButton->setTouchable(Extraction::isOpen() && !Extraction::running()->isFull());
    stopExtractButton->setTouchable(Extraction::isOpen());
}
