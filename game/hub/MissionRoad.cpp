/*
 * Decides which mission screen a theme, a task's link or a finished stage leads to, and whether
 * the way is open. Kinds of themes are mapped to features, and the hub answers whether those are
 * unlocked and tells the player if not. Ways that pass these checks end in the hub's open(), with
 * the target as values.
 */
#include "game/hub/MissionRoad.h"

#include "engine/base/Log.h"
#include "game/core/DateTimeHelper.h"
#include "game/core/ObjectExtensions.h"
#include "game/core/UserDefaultZManager.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/ThemeAccess.h"
#include "game/model/ThemeHelper.h"

#include <boost/json/serialize.hpp>

namespace {
LobbySceneController& hub() {
    return LobbySceneController::GetInstance();
}

// Empty means that no feature locks this kind, so callers test for that before they ask the hub.
std::string_view featureOf(MissionThemeType type) {
    switch (type) {
    case MissionThemeType::Weekly:
    case MissionThemeType::Special:
    case MissionThemeType::TimeLimit: return "special_mission";
    case MissionThemeType::Special_Locked:
    case MissionThemeType::TimeLimit_Locked: return "locked_theme";
    case MissionThemeType::Tower: return "tower_mission";
    default: return {};
    }
}
// True means that the popup has been shown and the caller should go no further.
bool tellIfLocked(std::string_view feature) {
    if (hub().isFeatureUnlocked(feature)) return false;
    hub().showFeatureLockedPopup(feature);
    return true;
}
} // namespace

void MissionRoad::openMissions(MissionThemeType type, int themeId, int mapID, bool gameEnd) {
    hub().open("MainMissionLayerV2",
               {{"missionThemeType", toValue(type)}, {"themeId", themeId}, {"mapID", mapID}, {"gameEnd", gameEnd}});
}

void MissionRoad::openTheme(MissionThemeType type, int themeId) {
    if (themeId != -1) {
        auto theme = Themes::find(themeId);
        if (!theme) return;
        // The theme's own kind replaces the one passed in, so callers that know the theme can pass
        // None.
        type = theme->missionThemeType;
        // A closed theme isn't an error: with -1 the mission screen opens at its kind instead.
        if (ThemeAccess(*theme).state == ThemeAccess::State::Closed) themeId = -1;
    }
    if (auto feature = featureOf(type); feature.empty() || !tellIfLocked(feature)) openMissions(type, themeId);
}

bool MissionRoad::validThemeWithLockCheck(int themeId) {
    auto theme = Themes::find(themeId);
    if (!theme || !ThemeAccess(*theme).isOpen()) return false;
    auto feature = featureOf(theme->missionThemeType);
    // Of the kinds without a feature only Normal can be played; others, such as None, are refused
    // here.
    if (feature.empty()) return theme->missionThemeType == MissionThemeType::Normal;
    if (!hub().isFeatureUnlocked(feature)) return false;
    if (theme->missionThemeType != MissionThemeType::Tower) return true;
    auto end = UserDefaultZManager::GetInstance().Load<std::int64_t>("towerEndTs", FileType::GlobalDefault);
    // An end of 0 or less counts as no limit; otherwise the tower stays playable up to and
    // including that second.
    return end <= 0 || end >= DateTimeHelper::getCurrentTimeStamp();
}

// With stages 5, 6 and 7, 5 leads to 6, while 7 leads on to the next theme if the type is Normal
// and to null otherwise. A map that isn't in the theme leads to its first stage.
MapDataPtr MissionRoad::TryGetNextMap(MissionThemeType type, int theme_id, int map_id) {
    auto stages = Themes::stages(theme_id);
    auto played = std::ranges::find(stages, map_id, &MapData::map_id);
    if (played == stages.end() && !stages.empty()) return stages.front();
    if (played != stages.end() && ++played != stages.end()) return *played;
    if (type != MissionThemeType::Normal) return nullptr;

    auto current = Themes::find(theme_id);
    if (!current || current->order <= 0) return nullptr;
    auto lands = Themes::ofKinds(std::array{type});
    // Themes follow one another by order without gaps: after order 3 only a theme with order 4
    // will do, and if it is absent or not available the road ends.
    auto next = std::ranges::find(lands, current->order + 1, [](auto& land) { return land->order; });
    if (next == lands.end() || !ThemeHelper::checkThemeAvailable((*next)->theme_id)) return nullptr;
    auto first = Themes::stages((*next)->theme_id);
    return first.empty() ? nullptr : first.front();
}

bool MissionRoad::goesOnTo(const MapDataPtr& next, MissionThemeType type) {
    if (next && validThemeWithLockCheck(next->theme_id) && ThemeHelper::checkMapAvailable(*next)) return true;
    // Without a next stage the missions open at once. With one that can't be played, a locked
    // feature is told and nothing opens; if the feature isn't the reason, the missions open.
    if (auto feature = featureOf(type); !next || feature.empty() || !tellIfLocked(feature)) openMissions();
    return false;
}

void MissionRoad::OnGoInMissionLayer(const Dict& incompleteRedirectDict) {
    // For most keys only their presence counts, so an entry with the value 0 leads on as well. The
    // first match in the order below wins.
    auto value = [&](std::string_view key) -> std::optional<int> {
        auto* found = incompleteRedirectDict.if_contains(key);
        if (!found) return {};
        return ObjectExtensions::ToInt(*found);
    };
    // Tabs count from 1 in the task and from 0 on the screen: 3 becomes 2, and both 1 and 0 become
    // 0.
    if (auto tab = value("hero_summon")) return hub().open("HeroSummonLayer", {{"tabIdx", std::max(0, *tab - 1)}});
    if (value("constellation")) return hub().open("ConstellationLayer");
    if (auto type = value("theme_type")) return openTheme(static_cast<MissionThemeType>(*type), -1);
    if (auto theme = value("theme")) return openTheme(MissionThemeType::None, *theme);
    for (auto key : {"hero_upgrade", "hero_evolve", "hero_swallow"})
        if (value(key)) return hub().open("HeroInventoryLayer");
    if (value("hero_merge")) return hub().open("HeroMergeLayer");
    if (value("lobby")) return hub().home();
    logError("no task is done at {}", boost::json::serialize(incompleteRedirectDict));
}
