#include "game/features/constellation/ExtractOptionsPopupController.h"

#include "game/features/constellation/Extraction.h"

#include <fmt/format.h>

COMPONENT(ExtractOptionsPopupController)

void ExtractOptionsPopupController::showPopUp() {
    auto offer = [&](Button& button, Label& label, bool group) {
        auto price = Extraction::priceToFinish(group);
        button.setTouchable(price.has_value());
        label.setText(price ? fmt::to_string(*price) : "---");
    };
    offer(*instantExtractButton, *instantExtractCreditLabel, false);
    offer(*instantGroupExtractButton, *instantGroupExtractCreditLabel, true);
    inviteButton->setTouchable(Extraction::isOpen() && !Extraction::running()->isFull());
    stopExtractButton->setTouchable(Extraction::isOpen());
}
