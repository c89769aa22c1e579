/*
 * Reloads the mailbox when its screen or its tab comes up.
 */
#include "game/features/social/NotificationLayer.h"

#include "game/ui/SoundZManager.h"

COMPONENT(NotificationLayer)
LOBBY_SCREEN(NotificationLayer, {.background = BGTag::StageMap})

void NotificationLayer::onCreated() {
    LobbyScreen::onCreated();
    tabs[0]->changed.add(this, [this] {
        // While the screen is still moving in, showing() does the loading; this covers a change of
        // tabs on a resting screen.
        if (tabs[0]->value() && getLayerState() == LayerState::STATIC) messageBoxController->rebuild();
    });
}

void NotificationLayer::init(const LayerInfo&) {
    tabs[0]->set(true, false);
}

Routine NotificationLayer::showing() {
    // The sound plays at the first showing only.
    if (!std::exchange(_welcome, true)) SoundZManager::Play("#sfx_1004");
    co_await LobbyScreen::showing();
    if (tabs[0]->value()) messageBoxController->rebuild();
}
