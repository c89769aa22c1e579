/*
 * Makes a touch area open a screen that is named in data. A name that no ScreenType has makes the
 * area untouchable at creation.
 */
#include "game/hub/ScreenLink.h"

#include "engine/device/Reporting.h"
#include "engine/ui/TouchArea.h"
#include "game/hub/LobbySceneController.h"

COMPONENT(ScreenLink)

void ScreenLink::onCreated() {
    auto* area = object().component<TouchArea>();
    if (!area) return;
    if (!ScreenType::find(screen)) return area->setTouchable(false);
    area->clicks.add(this, [this] {
        if (!report.empty()) Reporting::GetInstance().event("", "Click", report, 0);
        auto& hub = LobbySceneController::GetInstance();
        // Checked here as well because push(), unlike open(), doesn't look at features.
        if (!feature.empty() && !hub.isFeatureUnlocked(feature)) return hub.showFeatureLockedPopup(feature);
        keepsPlace ? hub.push(screen, values) : hub.open(screen, values);
    });
}
