/*
 * Reads two whole numbers and emits them as a place; until both can be read, the click on the
 * confirming button has no effect.
 */
#include "game/features/constellation/CoordinatePopupController.h"

#include "engine/text/TextStore.h"

#include <charconv>

COMPONENT(CoordinatePopupController)

void CoordinatePopupController::init() {
    titelLabel->setText(localised("[[common_input_coordinate]]"));
    okBtnLabel->setText(localised("[[common_confirm]]"));
    cancelBtnLabel->setText(localised("[[common_cancel_button]]"));
}

std::optional<SkyPlace> CoordinatePopupController::place() const {
    SkyPlace place(0);
    for (int axis : {0, 1}) {
        const std::string& text = (axis == 0 ? xInput : yInput)->text();
        int degrees = 0;
        auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), degrees);
        // The number must fill the whole field: -12 passes, while 12.5, 7a, a leading space or
        // plus, and a number too large for an int give no place.
        if (text.empty() || error != std::errc() || end != text.data() + text.size()) return {};
        place[axis] = static_cast<float>(degrees);
    }
    return place;
}

void CoordinatePopupController::onRightBtnClick() {
    auto wanted = place();
    // A click outside the normal state is dropped, so chosen isn't emitted again while the popup
    // closes.
    if (!wanted || popStatus() != PopupState::NORMAL) return;
    chosen(*wanted);
    PopupBaseControllerV2::onRightBtnClick();
}
