/*
 * Shows the player's star sign at once and its text as soon as the server has sent it.
 */
#include "game/features/constellation/HoroscopeInfoController.h"

#include "engine/text/TextStore.h"
#include "game/features/constellation/ConstellationRequests.h"
#include "game/hub/LobbyPlace.h"
#include "game/model/User.h"
#include "game/net/ServerConnection.h"

COMPONENT(HoroscopeInfoController)
LOBBY_WIDGET(horoscopeInfoController, HoroscopeInfoController)

void HoroscopeInfoController::onEnabled() {
    start(load());
}

Routine HoroscopeInfoController::load() {
    // Emptied first, so that no earlier text stands there during the request or after it fails.
    descriptionLabel->setText("");
    // Without a name key, picture and name stay as they are.
    if (auto sign = User::current()->horoscrope; !sign.nameKey().empty()) {
        horoscopeSprite->setSprite(sign.getHoroscropeSpriteName());
        signLabel->setText(localised(sign.nameKey()));
    }
    auto description = co_await ServerConnection::GetInstance().ask(ActionGetHoroscopeInfo(), IfRefused::AskAgain);
    if (!description) co_return;
    descriptionLabel->setText(localised(*description));
    // Measured after the new text is set, as its length decides how far the view scrolls.
    scrollView->measure();
    scrollView->toStart();
}
