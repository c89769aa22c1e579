/*
 * Decides where the lobby opens. A mission that has just ended settles it alone, by the button
 * chosen at its end. Otherwise features about to be unlocked come first, then the map of the last
 * mission. An Arrival left empty names no screen.
 */
#include "game/features/lobby/Arrival.h"

#include "game/battle/data/InGameData.h"
#include "game/battle/flow/EndGameTempData.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/Tuto_Data.h"

namespace {
Arrival afterMission(const EndGameTempData& ended) {
    using enum LoseAdviceChoice;
    // Comes first because a world boss leads to this screen whichever button was chosen.
    if (ended.layerBtnChosen == None || ended.missionThemeType == MissionThemeType::WorldBoss)
        return {"MissionCompleteLayerV2", {}};
    if (ended.layerBtnChosen == Team) return {"TeamEditLayer", {}};
    if (ended.layerBtnChosen == Summon) return {"HeroSummonLayer", {}};
    if (ended.layerBtnChosen == Upgrade || ended.layerBtnChosen == Inventory) return {"HeroInventoryLayer", {}};
    return {};
}
} // namespace

Arrival arrivalAt(const EndGameTempData* ended, const InGameData* lastMission, int tutor_step) {
    if (ended) return afterMission(*ended);
    auto& hub = LobbySceneController::GetInstance();
    Tuto_Data tutorial;
    tutorial.tutor_step = tutor_step;
    if (tutorial.IsFinishedTutor(Tuto_Step::Finished_STAGE_BATTLE | Tuto_Step::Finished_FIRST_DRAW)) {
        // The first of these that is due ends the search and names no screen, unlike
        // special_mission below, which also opens one.
        for (auto feature : {"constellation", "hero_merge", "hero_talent", "locked_theme"})
            if (hub.willPlayUnlockFeatureGFX(feature)) return {.featureOpens = true};
        if (hub.willPlayUnlockFeatureGFX("special_mission"))
            return {.screen = "MainMissionLayer", .featureOpens = true};
    } else if (lastMission && lastMission->map && lastMission->map->map_id == 35 &&
               tutorial.IsFinishedTutor(Tuto_Step::Finished_BATTLE)) {
        return {}; // the tutorial's own battle
    }
    // Also reached after the tutorial when no feature is due; without a last map there is nothing
    // to go back to.
    if (!lastMission || !lastMission->map) return {};
    // gameEnd is true just for the two locked themes.
    bool locked = lastMission->missionThemeType == MissionThemeType::Special_Locked ||
                  lastMission->missionThemeType == MissionThemeType::TimeLimit_Locked;
    return {"MainMissionLayerV2",
            {{"missionThemeType", toValue(lastMission->missionThemeType)},
             {"themeId", lastMission->map->theme_id},
             {"mapID", lastMission->map->map_id},
             {"gameEnd", locked}}};
}
