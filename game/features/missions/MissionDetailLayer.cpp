#include "game/features/missions/MissionDetailLayer.h"

#include "engine/text/TextStore.h"
#include "game/battle/flow/BattleRequests.h"
#include "game/battle/view/BattleScene.h"
#include "game/core/SerializationZManager.h"
#include "game/core/UserDefaultZManager.h"
#include "game/features/missions/StageBonuses.h"
#include "game/features/missions/StageFinds.h"
#include "game/model/LocalSettingData.h"
#include "game/model/User.h"
#include "game/net/ServerConnection.h"
#include "game/ui/Loading.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/TweenHelper.h"

COMPONENT(MissionDetailLayer)
LOBBY_SCREEN(MissionDetailLayer, {.whenBelow = WhenBelow::Refill, .background = BGTag::StageMap})

void MissionDetailLayer::init(const LayerInfo& info) {
    _wanted = valuesOf<MissionDetailLayerInfo>(info);
    _map = LocalSettingData::current()->mapList.find(_wanted.map_id);
    if (!_map) return;
    showStage();
    showTeams();
}

Routine MissionDetailLayer::showing() {
    for (auto& part : {titleAndDetailContainer, confirmBtnContainer}) {
        part->setAlpha(0);
        fadeTo(*part, 1, 0.5f);
    }
    auto slide = TweenHelper::slideIn(*teamDialogContainer, canvasSize.x + 100, 0.5f).ease(Ease::OutCubic);
    co_await LobbyScreen::showing();
    co_await slide;
}

void MissionDetailLayer::showStage() {
    missionNameLabel->setText(localised(_map->name));
    challengeValueLabel->setText(turnsText(_map->turn_limit));
    int explored = UserDefaultZManager::GetInstance().Load<int>(std::to_string(_map->map_id), FileType::MapExploration);
    explorationValueLabel->setText(std::to_string(explored) + "%");
    auto cost = StageCost::of(*_map);
    requirementValueLabel->setText(std::to_string(cost.amount));
    cost.showSign(*requirementSprite);
    bool mayGoOn = _map->continueReuireCredits >= 0; // after a defeat, for crystals
    confirmBtn_allowContinue->object().setActive(mayGoOn);
    confirmBtn_notAllowContinue->object().setActive(!mayGoOn);

    bool drops = showDrops(*rewardGrid, *_map), bosses = showBosses(*bossGrid, *_map);
    displayRewardContainer->setActive(drops);
    displayBossContainer->setActive(bosses);
    infoBtn->setActive(drops || bosses);
    constexpr float dropsHeight = 270, bossesHeight = 360;
    displayBossContainer->setPosition({0, 150 - (drops ? dropsHeight : 0), 0});
    infoBack->setSize({1040, 20 + (drops ? dropsHeight : 0) + (bosses ? bossesHeight : 0)});
}

void MissionDetailLayer::onInfoBtnClick() {
    missionInfoDialog->setActive(!missionInfoDialog->activeSelf());
}

void MissionDetailLayer::showTeams() {
    PoolHelper::DespawnChildren(PoolType::UI, teamDialogGrid->object());
    auto teams = UserHeroTeam::list();
    Object* chosen = nullptr;
    int number = 0;
    for (auto& own : teams) {
        auto team = std::make_shared<UserHeroTeam>(*own);
        if (_wanted.userFriend && _wanted.userFriend->userHero)
            team->teamHeroDict[UserHeroTeam::JobRoll::Friend] = _wanted.userFriend->userHero;
        auto* page = PoolHelper::Spawn<UI_TeamDialogNode>(PoolType::UI, "UI_TeamDialogNode", &teamDialogGrid->object());
        if (!page) return;
        page->init(++number, static_cast<int>(teams.size()), team);
        if (!chosen || own->team_id == User::current()->defaultHeroTeamId) chosen = &page->object();
    }
    teamDialogGrid->Reposition();
    teamDialogScrollView->dragStarts.set([this] {
        for (auto& button : {scrollLeftBtn, scrollRightBtn}) button->object().setActive(false);
    });
    centerOnChild->onFinished.set([this] { setScrollBtnActive(); });
    centerOnChild->CenterOn(chosen, false);
    setScrollBtnActive();
}

void MissionDetailLayer::setScrollBtnActive() {
    int page = teamDialogGrid->GetIndex(centerOnChild->centeredObject());
    scrollLeftBtn->object().setActive(page > 0);
    scrollRightBtn->object().setActive(page >= 0 && teamDialogGrid->GetChild(page + 1));
}

void MissionDetailLayer::turnPage(int way) {
    int page = teamDialogGrid->GetIndex(centerOnChild->centeredObject());
    if (auto* next = teamDialogGrid->GetChild(page + way)) centerOnChild->CenterOn(next);
}

namespace {
// Belongs to nobody's screen: once the server has taken the energy, the mission must be saved.
Routine setOut(MissionDetailLayer::MissionDetailLayerInfo wanted, MapDataPtr map, int team_id) {
    MissionStart start{.map_id = map->map_id,
                       .team_id = team_id,
                       .friendAccountId = wanted.userFriend ? wanted.userFriend->accountId : 0,
                       .missionThemeType = wanted.missionThemeType,
                       .world_boss_id = wanted.world_boss_id ? wanted.world_boss_id : -1};
    for (auto& bonus : StageBonuses::of(map->map_id)) start.bonuses.push_back(*bonus);
    bool started = false;
    co_await BattleScene::GetInstance().startMission(std::move(start), started);
}
} // namespace

void MissionDetailLayer::onConfirmBtnClick() {
    auto* page = centerOnChild->centeredObject();
    if (!_map || !page || _settingOut.running()) return;
    int team_id = page->component<UI_TeamDialogNode>()->team->team_id;
    _settingOut = World::current().start(setOut(_wanted, _map, team_id), "set out");
}
