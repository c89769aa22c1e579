#include "game/features/missions/MissionCompleteLayerV2.h"

#include "engine/text/TextStore.h"
#include "game/core/DateTimeHelper.h"
#include "game/core/InfoController.h"
#include "game/features/missions/MissionDetailPopupController.h"
#include "game/features/missions/ThemeAccess.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/LocalSettingData.h"

#include <fmt/format.h>

COMPONENT(MissionCompleteLayerV2)
LOBBY_SCREEN(MissionCompleteLayerV2, {.backKey = BackKey::Nothing, .background = BGTag::StageMap, .backButton = false})

namespace {
std::string grouped(std::int64_t number) { // 18,260
    auto text = std::to_string(number);
    for (auto at = static_cast<std::ptrdiff_t>(text.size()) - 3; at > 0; at -= 3)
        text.insert(static_cast<std::size_t>(at), ",");
    return text;
}
} // namespace

void MissionCompleteLayerV2::init(const LayerInfo&) {
    auto& info = InfoController::GetInstance();
    if (auto end = info.getInstanceInfo<EndGameTempData>()) _end = *end;
    info.resetInstanceInfo<EndGameTempData>();
    if (!_end.completedMap) return;
    _next = Themes::stageAfter(*_end.completedMap);
    showFacts();
}

void MissionCompleteLayerV2::showFacts() {
    auto& map = *_end.completedMap;
    auto theme = LocalSettingData::current()->themeList.find(map.theme_id);
    bool road = !theme || theme->missionThemeType == MissionThemeType::Normal;
    missionNameLabel->setText(road ? localised(map.name)
                                   : fmt::format("{}-{}", localised(theme->name), localised(map.name)));
    totalDamageValueLabel->setText(grouped(_end.cumulative_Damage));
    diceClearValueLabel->setText(grouped(_end.total_DiceCleared));
    timeUsedLabel->setText(won() ? DateTimeHelper::getTimeUsedStringWithFormat(_end.play_time) : "-");
    bool boss = _end.world_boss_progress != -1;
    markTitleContainer->setActive(boss);
    markValueLabel->setText(boss ? grouped(_end.world_boss_progress) : "");
    for (auto& star : achievementStarTemplate) star->object().setActive(!boss);
    nextButton->object().setActive(!boss);
    rankingButton->object().setActive(boss);
    againButton->setTouchable(Themes::isPlayable(map.theme_id));
    auto gained = _end.gainedReward.value_or(Reward());
    coinValueLabel->setText(grouped(gained.TryGetCoin().value_or(0)));
    expValueLabel->setText(grouped(gained.TryGetExp().value_or(0)));
}

void MissionCompleteLayerV2::onLayerButtonClick() {}

void MissionCompleteLayerV2::onLobbyButtonClick() {
    LobbySceneController::GetInstance().open("LobbyLayer");
}

void MissionCompleteLayerV2::onAgainButtonClick() {
    StageEntrance::enter(*_end.completedMap);
}

void MissionCompleteLayerV2::onNextButtonClick() {
    if (_next && Themes::isPlayable(_next->theme_id))
        MissionDetailPopupController::open(*_next);
    else
        LobbySceneController::GetInstance().open("MainMissionLayerV2");
}

void MissionCompleteLayerV2::onRankingBtnClick() {
    auto& map = *_end.completedMap;
    LobbySceneController::GetInstance().open(
        "MainMissionLayerV2",
        {{"themeType", "WorldBoss"}, {"displayThemeID", map.theme_id}, {"mapID", map.map_id}, {"gameEnd", true}});
}
