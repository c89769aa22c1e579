#include "game/ui/Loading.h"

#include "engine/base/Log.h"
#include "game/ui/LoadingPopupController.h"

bool Loading::IsActive() {
    auto* overlay = LoadingPopupController::current(false);
    return overlay && overlay->isActive();
}

bool Loading::Show(const Look& look) {
    auto* overlay = LoadingPopupController::current(true);
    if (!overlay) return false;
    if (overlay->isActive() && overlay->popStatus() != PopupState::CLOSING) {
        logWarning("Duplicated Loading. This one will not be executed.");
        return false;
    }
    overlay->look = look;
    overlay->cover();
    return true;
}

void Loading::Hide() {
    auto* overlay = LoadingPopupController::current(false);
    if (!overlay || !overlay->isActive() || overlay->popStatus() == PopupState::CLOSING || overlay->loadsScene())
        return;
    overlay->close(true);
}

void Loading::LoadScene(std::string levelName, const Look& look, std::function<void()> onLoadComplete) {
    auto* overlay = LoadingPopupController::current(true);
    if (!overlay) return;
    if (IsActive() && overlay->popStatus() != PopupState::CLOSING)
        logWarning("Duplicated Loading. Override current loading to load scene.");
    else
        overlay->look = look;
    overlay->load(std::move(levelName), std::move(onLoadComplete));
}

void Loading::transformLocalPosition(const glm::vec3& position) {
    if (auto* overlay = LoadingPopupController::current(true)) overlay->object().setPosition(position);
}
