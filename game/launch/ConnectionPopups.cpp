/*
 * Carries out what the connection asks of the screen by passing each call on to the loading
 * overlay, a popup, the launch functions or the system.
 */
#include "game/launch/ConnectionPopups.h"

#include "engine/device/System.h"
#include "game/launch/FindNetworkPopupController.h"
#include "game/launch/Launch.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/Loading.h"
#include "game/ui/PopupZManager.h"

bool ConnectionPopups::showOverlay() {
    // False, without a second Show(), while an overlay is already active, so the caller learns
    // that it didn't raise this one.
    return !Loading::IsActive() && Loading::Show({.patient = true});
}
void ConnectionPopups::hideOverlay() {
    Loading::Hide();
}

Routine ConnectionPopups::showMessage(std::string text) {
    co_await GeneralPopupController::Tell(text);
}

Returning<bool> ConnectionPopups::askAgain(std::string text) {
    // Any answer but the right button counts as no.
    co_return co_await GeneralPopupController::AskAgain(text) == PopupButton::RIGHT;
}

Routine ConnectionPopups::showNoNetwork(std::string text, bool atOnce) {
    auto& popup = PopupZManager::Create<FindNetworkPopupController>("FindNetworkPopup");
    popup.popupName = PopupName::POPUP_FIND_NETWORK;
    popup.setDescription(text);
    popup.enableRetry = atOnce;
    co_await PopupZManager::ShowOnce(popup);
}

void ConnectionPopups::logOut() {
    logOutAndRestart();
}
void ConnectionPopups::reloadGame() {
    restartGame();
}
void ConnectionPopups::openPage(const std::string& address) {
    System::GetInstance().openPage(address);
}
