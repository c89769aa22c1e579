#include "game/hub/MissionRoad.h"

#include "engine/base/Log.h"
#include "game/core/DateTimeHelper.h"
#include "game/core/InfoController.h"
#include "game/core/ObjectExtensions.h"
#include "game/core/UserDefaultZManager.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/LocalSettingData.h"
#include "game/model/ThemeBonus.h"
#include "game/model/ThemeHelper.h"
#include "game/model/UserTheme.h"
#include "game/net/ReplyOutcome.h"
#include "game/net/ServerConnection.h"

#include <boost/json/serialize.hpp>

namespace {
LobbySceneController& hub() {
    return LobbySceneController::GetInstance();
}

ThemePtr themeById(int themeId) { // today's special theme knows its periods
    auto theme = LocalSettingData::current()->themeList.find(themeId);
    auto special = InfoController::GetInstance().getInstanceInfo<SpecialMission>();
    auto today = special ? special->GetTheme(0) : nullptr;
    return today && today->theme_id == themeId ? today : theme;
}

// A theme that was opened with a key: for how long; 0 without one
std::int64_t unlockedUntil(int themeId) {
    auto unlocked = InfoController::GetInstance().getInstanceInfo<UserUnlockedThemeList>();
    if (!unlocked) return 0;
    auto found = std::ranges::find(*unlocked, themeId, [](auto& theme) { return theme->themeId; });
    return found == unlocked->end() ? 0 : (*found)->expiry_ts;
}
bool isOpenNow(const Theme& theme) {
    return unlockedUntil(theme.theme_id) > DateTimeHelper::getCurrentTimeStamp() || Theme::isMissionThemeValid(theme);
}
// Its stages aren't played again with a key that is used up.
bool unlockExpired(int themeId) {
    auto until = unlockedUntil(themeId);
    return until != 0 && DateTimeHelper::getCurrentTimeStamp() >= until;
}

std::string_view featureOf(MissionThemeType type) {
    switch (type) {
    case MissionThemeType::Weekly:
    case MissionThemeType::Special:
    case MissionThemeType::TimeLimit: return "special_mission";
    case MissionThemeType::Special_Locked:
    case MissionThemeType::TimeLimit_Locked: return "locked_theme";
    default: return {};
    }
}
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
        auto theme = themeById(themeId);
        if (!theme) return;
        type = theme->missionThemeType;
        if (!isOpenNow(*theme) || unlockExpired(themeId)) themeId = -1;
    }
    if (auto feature = featureOf(type); feature.empty() || !tellIfLocked(feature)) openMissions(type, themeId);
}

bool MissionRoad::validThemeWithLockCheck(int themeId) {
    auto theme = themeById(themeId);
    if (!theme || !isOpenNow(*theme) || unlockExpired(themeId)) return false;
    if (auto feature = featureOf(theme->missionThemeType); !feature.empty()) return hub().isFeatureUnlocked(feature);
    if (theme->missionThemeType != MissionThemeType::Tower) return theme->missionThemeType == MissionThemeType::Normal;
    auto end = UserDefaultZManager::GetInstance().Load<std::int64_t>("towerEndTs", FileType::GlobalDefault);
    return end <= 0 || end >= DateTimeHelper::getCurrentTimeStamp();
}

namespace {
std::vector<MapDataPtr> stagesOf(const LocalSettingData& settings, int theme_id, int difficulty) {
    std::vector<MapDataPtr> stages;
    for (auto& map : settings.mapList)
        if (map->theme_id == theme_id && map->difficulty == difficulty) stages.push_back(map);
    std::ranges::sort(stages, {}, &MapData::map_id);
    return stages;
}
} // namespace

bool MissionRoad::isForThisVersion(const Theme& theme) {
    auto version = ServerConnection::appVersion;
    return (theme.min_app_ver.empty() || !isOlderVersion(version, theme.min_app_ver)) &&
           (theme.fadeout_app_ver.empty() || isOlderVersion(version, theme.fadeout_app_ver));
}

MapDataPtr MissionRoad::TryGetNextMap(MissionThemeType type, int theme_id, int map_id, int difficulty) {
    auto settings = LocalSettingData::current();
    auto stages = stagesOf(*settings, theme_id, difficulty);
    auto played = std::ranges::find(stages, map_id, &MapData::map_id);
    if (played == stages.end() && !stages.empty()) return stages.front();
    if (played != stages.end() && ++played != stages.end()) return *played;
    if (type != MissionThemeType::Normal) return nullptr;

    auto current = settings->themeList.find(theme_id);
    if (!current || current->order <= 0) return nullptr;
    for (auto& theme : settings->themeList) {
        if (theme->missionThemeType != MissionThemeType::Normal || theme->order != current->order + 1 ||
            !isForThisVersion(*theme))
            continue;
        if (!ThemeHelper::checkThemeAvailable(theme->theme_id)) return nullptr;
        auto first = stagesOf(*settings, theme->theme_id, difficulty);
        return first.empty() ? nullptr : first.front();
    }
    return nullptr;
}

MissionRoad::AgainOrNextAction MissionRoad::OnAgainOrNextBtnClick(const MapData& map, MissionThemeType type,
                                                                  bool next) {
    using enum AgainOrNextAction;
    if (next) {
        auto nextMap = TryGetNextMap(type, map.theme_id, map.map_id, 1);
        if (nextMap && validThemeWithLockCheck(nextMap->theme_id)) return ShowNextStage;
        if (auto feature = featureOf(type); nextMap && !feature.empty())
            tellIfLocked(feature);
        else
            openMissions();
        return Nothing;
    }
    if (!validThemeWithLockCheck(map.theme_id)) return Nothing;
    if (auto energy = map.mapRequirement.TryGetEnergy())
        if (auto lacking = map.mapRequirement.shortfall("energy", *energy, map.theme_id))
            return lacking->kind == MapRequireItem::MaxEnergy ? MaxEnergyTooLow : NeedsEnergy;
    if (!map.mapRequirement.checkMapReq(map.theme_id)) return NeedsSomethingElse;
    hub().open("FriendDetailLayer", {{"map_id", map.map_id}, {"missionThemeType", toValue(type)}});
    return Nothing;
}

void MissionRoad::OnGoInMissionLayer(const Dict& incompleteRedirectDict) {
    auto value = [&](std::string_view key) -> std::optional<int> {
        auto* found = incompleteRedirectDict.if_contains(key);
        if (!found) return {};
        return ObjectExtensions::ToInt(*found);
    };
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
