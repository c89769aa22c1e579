/*
 * Shows islands that are opened with keys, on top of the behaviour of the main mission screen. A
 * tap on a locked island starts unlock, which waits for unlockTheme, rebuilds the islands, plays
 * an effect on the opened one and flies to it. Other taps go to the base class.
 */
#include "game/features/missions/LockedMissionLayer.h"

#include "engine/input/Input.h"
#include "game/features/missions/ThemeUnlock.h"
#include "game/ui/FXLManager.h"

#include <array>

COMPONENT(LockedMissionLayer)
LOBBY_SCREEN(LockedMissionLayer, {.feature = "locked_theme",
                                  .backKey = BackKey::Home,
                                  .background = BGTag::StageMap,
                                  .backButton = false,
                                  .music = "#bgm_2"})

std::vector<ThemePtr> LockedMissionLayer::themesOf(MissionThemeType type) const {
    return Themes::ofKinds(std::array{type});
}

void LockedMissionLayer::onNearChanged(bool near) {
    keyPanel->setActive(!near);
    // The numbers are read afresh on each call. The base class calls this whenever the islands
    // come to rest, and so after the reload in unlock too.
    goldKeyValueLabel->setText(std::to_string(ThemeKey::owned(ThemeKey::gold)));
    silverKeyValueLabel->setText(std::to_string(ThemeKey::owned(ThemeKey::silver)));
}

void LockedMissionLayer::onThemeNodeBtnClick(UI_ThemeNode& island) {
    if (island.access().state == ThemeAccess::State::Locked)
        start(unlock(island.theme()), "unlock");
    else
        MainMissionLayer::onThemeNodeBtnClick(island);
}

Routine LockedMissionLayer::unlock(ThemePtr theme) {
    if (!co_await unlockTheme(theme)) co_return;
    reload();
    // reload has put new nodes in place of the old ones, so the island is found by its id, and
    // once more after the pause, when the list may have changed again.
    if (auto* island = islandOf(theme->theme_id)) {
        // Holds back input for the 1.5 seconds of the effect and lets go at the end of this block.
        InputLock step;
        FXLManager::playGFX(ThemeKey::of(*theme).item_id == ThemeKey::gold ? "GFX0223" : "GFX0222", &island->object());
        co_await seconds(1.5);
    }
    if (auto* island = islandOf(theme->theme_id)) open(*island); // unless it is near already
}
