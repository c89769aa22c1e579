#include "game/purchases/CrystalPopup.h"

#include "game/ui/GeneralPopupController.h"

PopupAnswer sellCrystals(int /*needed*/, std::string_view /*reason*/) {
    return GeneralPopupController::Tell("[[common_not_enough_credit]]");
}
