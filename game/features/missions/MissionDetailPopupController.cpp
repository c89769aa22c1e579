#include "game/features/missions/MissionDetailPopupController.h"

#include "engine/text/TextStore.h"
#include "game/core/UserDefaultZManager.h"
#include "game/features/missions/StageBonuses.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/Entries.h"
#include "game/model/LocalSettingData.h"
#include "game/rewards/Claim.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/PopupZManager.h"

COMPONENT(MissionDetailPopupController)

MissionDetailPopupController* MissionDetailPopupController::open(const MapData& map) {
    auto* popup = PopupZManager::Create<MissionDetailPopupController>("MissionDetailPopup");
    if (!popup) return nullptr;
    popup->popupName = PopupName::POPUP_MISSION_DETAIL;
    popup->show(map);
    PopupZManager::ShowOnce(*popup);
    return popup;
}

void MissionDetailPopupController::show(const MapData& map) {
    _map = std::make_shared<MapData>(map);
    UserDefaultZManager::GetInstance().Save(map.map_id, "Last_Mission_Detail_Seen", FileType::UserDefault);
    missionNameLabel->setText(localised(map.name));
    challengePartContainer->setActive(map.turn_limit != 0);
    challengeValueLabel->setText(turnsText(map.turn_limit));

    auto cost = StageCost::of(map);
    requirementValueLabel->setText(std::to_string(cost.amount));
    cost.showSign(*requirement->find("sign")->component<Sprite>());
    auto theme = LocalSettingData::current()->themeList.find(map.theme_id);
    bool boss = theme && theme->missionThemeType == MissionThemeType::WorldBoss,
         mayGoOn = map.continueReuireCredits >= 0;
    confirmBtn_allowContinue->object().setActive(!boss && mayGoOn);
    confirmBtn_notAllowContinue->object().setActive(!boss && !mayGoOn);
    requirement->setActive(!boss);

    bool bosses = showBosses(*bossGrid, map), drops = showDrops(*rewardGrid, map);
    displayBossContainer->setActive(bosses);
    displayRewardContainer->setActive(drops);
    float up = bosses ? 0 : 284; // what has nothing to show leaves its place to the next
    displayRewardContainer->setPosition({0, -33 + up, 0});
    missionBonusContainer->setActive(showBonuses());
    missionBonusContainer->setPosition({0, -392 + up + (drops ? 0 : 324), 0});
}

void MissionDetailPopupController::onChallengeBtnClick() {
    if (!StageEntrance::pays(*_map)) return;
    close(true);
    StageEntrance::enter(*_map);
}

void MissionDetailPopupController::onTeamBtnClick() {
    close(true);
    LobbySceneController::GetInstance().push("TeamEditLayer");
}

// --- The stage's goals: first those whose gifts wait, then the others, at last what has been claimed

bool MissionDetailPopupController::showBonuses() {
    auto bonuses = StageBonuses::of(_map->map_id);
    std::ranges::stable_sort(bonuses, {}, [](auto& bonus) { return bonus->claimed ? 2 : bonus->unlocked ? 0 : 1; });
    for (auto& bonus : bonuses)
        if (auto* row =
                PoolHelper::Spawn<UI_MissionBonusNode>(PoolType::UI, "UI_MissionBonusNode", &bonusGrid->object())) {
            row->init(*bonus, true);
            row->OnReceiveItem.add(this, [this](UI_MissionBonusNode& row) { start(claim({&row})); });
        }
    bonusGrid->Reposition();
    bonusScrollView->measure();
    claimAllButton->object().setActive(!claimable().empty());
    return !bonuses.empty();
}

std::vector<UI_MissionBonusNode*> MissionDetailPopupController::claimable() const {
    auto rows = bonusGrid->object().componentsBelow<UI_MissionBonusNode>();
    std::erase_if(rows, [](auto* row) { return !row->achievementData().unlocked || row->achievementData().claimed; });
    return rows;
}

void MissionDetailPopupController::onClaimAllReward() {
    start(claim(claimable()));
}

Routine MissionDetailPopupController::claim(std::vector<UI_MissionBonusNode*> rows) {
    std::vector<int> ids;
    ClaimIcons icons;
    for (auto* row : rows) {
        ids.push_back(row->achievementData().id);
        icons[ids.back()] = {row->iconNode};
        row->receiveButton->setTouchable(false);
    }
    claimAllButton->setTouchable(false);
    auto claimed = co_await claimAndFly(StageBonuses::claim(ids), std::move(icons));
    for (auto* row : rows) {
        if (claimed) row->Claimed();
        row->receiveButton->setTouchable(true);
    }
    claimAllButton->setTouchable(true);
    claimAllButton->object().setActive(!claimable().empty());

    int lesson = 0; // the tutorial waits for this one
    readOptional(LocalSettingData::current()->tutorialIDInfoDict, "achievement_id", lesson);
    if (claimed && std::ranges::count(ids, lesson))
        UserDefaultZManager::GetInstance().Save("finished", "tuto_stage_progress", FileType::UserDefault);
}
