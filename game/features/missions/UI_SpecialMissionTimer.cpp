/*
 * Shows a button with name and remaining time while the first special land is valid, and hides it
 * otherwise. Once enabled, and if the feature is unlocked, a routine looks at the land again each
 * second and calls show when the answer changes. It also keeps the land in _theme, which a click
 * uses to open it.
 */
#include "game/features/missions/UI_SpecialMissionTimer.h"

#include "engine/device/Reporting.h"
#include "engine/text/TextStore.h"
#include "game/core/DateTimeHelper.h"
#include "game/core/InfoController.h"
#include "game/hub/LobbyPlace.h"
#include "game/hub/LobbySceneController.h"
#include "game/hub/MissionRoad.h"
#include "game/model/ThemeBonus.h"

COMPONENT(UI_SpecialMissionTimer)
LOBBY_WIDGET(specialMission, UI_SpecialMissionTimer)

void UI_SpecialMissionTimer::onEnabled() {
    // Start hidden, so that the first check has a known state to compare with.
    show(false);
    if (LobbySceneController::GetInstance().isFeatureUnlocked("special_mission")) start(checkMission(), "check");
}

void UI_SpecialMissionTimer::show(bool open) {
    button->object().setActive(open);
    if (auto& call = open ? OnShow : OnHide) call();
}

Routine UI_SpecialMissionTimer::checkMission() {
    // The wait stands in the loop's last clause, so the first check comes at once and `continue`
    // below still waits a second.
    for (;; co_await unscaledSeconds(1)) {
        auto special = InfoController::GetInstance().getInstanceInfo<SpecialMission>();
        _theme = special && special->themeListCount() > 0 ? special->GetTheme(0) : nullptr;
        bool open = _theme && Theme::isMissionThemeValid(*_theme);
        // Just on a change, else OnShow or OnHide would be called every second.
        if (open != isActive()) show(open);
        if (!open) continue;
        nameLabel->setText(localised(_theme->short_name));
        auto left = std::max<std::int64_t>(0, _theme->GetActivePeriodEndTime() - DateTimeHelper::getCurrentTimeStamp());
        // 3600 seconds read 1:00:00, and 3599 read 59:59.
        timerLabel->setText(DateTimeHelper::textFromTimeStamp(left, left >= 3600 ? "H:mm:ss" : "mm:ss"));
    }
}

void UI_SpecialMissionTimer::onClick() {
    if (!_theme) return;
    Reporting::GetInstance().event("", "Click", "Special Mission Timer", 0);
    MissionRoad::openTheme(MissionThemeType::Special, _theme->theme_id);
}
