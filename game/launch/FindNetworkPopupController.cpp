/*
 * Shows the popup for a lost connection, with a button that is ready at once or locked behind a
 * count-down. enableRetry links the steps: showPopUp() reads it to choose between the two,
 * allowRetry() sets it and a click uses it up.
 */
#include "game/launch/FindNetworkPopupController.h"

#include "engine/scene/World.h"
#include "engine/text/TextStore.h"
#include "game/core/DateTimeHelper.h"

#include <fmt/format.h>

COMPONENT(FindNetworkPopupController)

void FindNetworkPopupController::init() {
    centerButtonText->setText(localised("[[common_ok_button]]"));
}
void FindNetworkPopupController::setDescription(std::string_view text) {
    textDesc->setText(localised(text));
}

void FindNetworkPopupController::showPopUp() {
    if (enableRetry)
        allowRetry();
    else
        start(countDown());
}

// By the clock on the wall: a player who puts the game aside finds the button ready.
Routine FindNetworkPopupController::countDown() {
    centerBtn->setTouchable(false);
    auto end = DateTimeHelper::getDeviceTimeStamp() + DELAY_TIME;
    auto left = [end] { return end - DateTimeHelper::getDeviceTimeStamp(); };
    // Opened at 100, the wait ends at 130; a clock set back to 90 makes left() 40, more than
    // DELAY_TIME, so the button is freed instead of staying locked longer.
    while (left() > 0 && left() <= DELAY_TIME) { // or somebody has set the clock back
        centerButtonText->setText(fmt::format("{:02}", left()));
        co_await unscaledSeconds(1);
    }
    allowRetry();
}

void FindNetworkPopupController::allowRetry() {
    enableRetry = true;
    centerBtn->setTouchable(true);
    centerButtonText->setText(localised("[[common_ok_button]]"));
}

void FindNetworkPopupController::onCenterBtnClick() {
    // Clearing the flag with the press keeps a second tap from pressing again.
    if (popStatus() == PopupState::NORMAL && std::exchange(enableRetry, false)) press(PopupButton::CENTER);
}
