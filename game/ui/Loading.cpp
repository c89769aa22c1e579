/*
 * Puts the waiting overlay up and down through the single LoadingPopupController, which take()
 * finds or makes. Requests are settled by IsActive(): a second Show() is turned away, while
 * LoadScene() takes the overlay over.
 */
#include "game/ui/Loading.h"

#include "engine/base/Log.h"
#include "game/ui/LoadingPopupController.h"

bool Loading::IsActive() {
    auto* overlay = LoadingPopupController::current();
    // An overlay that is closing counts as gone, so Show() may take it back.
    return overlay && overlay->isActive() && overlay->popStatus() != PopupState::CLOSING;
}

bool Loading::Show(const Look& look) {
    if (IsActive()) {
        logWarning("Duplicated Loading. This one will not be executed.");
        return false;
    }
    auto& overlay = LoadingPopupController::take();
    overlay.look = look;
    overlay.show(true); // even while popups are switched off
    return true;
}

void Loading::Hide() {
    auto* overlay = LoadingPopupController::current();
    // IsActive() comes first, as it also rules out that overlay is null.
    if (IsActive() && !overlay->loadsScene()) overlay->close(true);
}

void Loading::LoadScene(std::string levelName, const Look& look, std::function<void()> onLoadComplete) {
    if (IsActive()) logWarning("Duplicated Loading. Override current loading to load scene.");
    auto& overlay = LoadingPopupController::take();
    // Only the way out and the tips follow the new look. The background needs nothing, since a
    // scene load darkens it fully anyway.
    if (overlay.isActive()) { // it stays as dark as it is
        overlay.look.runFadeOutTweening = look.runFadeOutTweening;
        overlay.showTips(look.showTips);
    } else {
        overlay.look = look;
    }
    overlay.load(std::move(levelName), std::move(onLoadComplete));
}

void Loading::transformLocalPosition(const glm::vec3& position) {
    LoadingPopupController::take().object().setPosition(position);
}
