#include "game/features/constellation/ExtractOptionsPopupController.h"

#include "game/features/constellation/Extraction.h"

#include <fmt/format.h>

COMPONENT(ExtractOptionsPopupController)

void ExtractOptionsPopupController::showPopUp() {
    auto running = Extraction::running();
    bool digging = running && !running->isFinished();
    auto offer = [&](Button& button, Label& label, bool group) {
        int price = digging ? running->GetInstactExtractCost(group) : UserStarExtract::noPrice;
        bool offered = price >= 0 && (!group || running->user_count > 1);
        button.setTouchable(offered);
        label.setText(offered ? fmt::to_string(price) : "---");
    };
    offer(*instantExtractButton, *instantExtractCreditLabel, false);
    offer(*instantGroupExtractButton, *instantGroupExtractCreditLabel, true);
    inviteButton->setTouchable(digging && !running->isFull());
    stopExtractButton->setTouchable(digging);
}
