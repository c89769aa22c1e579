/*
 * Copies the screen, hands the picture to the system's share function and reports the share to the
 * server.
 */
#include "game/rewards/ShareScreen.h"

#include "engine/device/System.h"
#include "engine/draw/Camera.h"
#include "engine/scene/World.h"
#include "game/net/ServerConnection.h"
#include "game/rewards/NewHero.h"
#include "game/ui/TapDisplayController.h"

Routine shareScreen(Ref<Object> button, Ref<Panel> fade) {
    button->setActive(false);
    TapDisplayController::GetInstance().forceRemoveAllTapGFX();
    // The hidden button and removed tap effects are gone from the picture only once a frame has
    // been drawn without them.
    co_await endOfFrame();
    auto& screen = World::current().service<Screen>();
    Picture picture = screen.copy ? screen.copy() : Picture();
    // Covered only after the copy, or the picture would be dimmed too.
    fade->object().setActive(true);
    fade->setAlpha(0.5f);
    System::GetInstance().share(picture, "", "facebook.katana");
    co_await endOfFrame();
    fade->object().setActive(false);
    button->setActive(true);
    co_await ServerConnection::GetInstance().ask(ActionFacebookShare());
}
