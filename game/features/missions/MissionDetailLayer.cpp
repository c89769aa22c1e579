/*
 * Shows a stage before the battle and sets out with the team whose page is in view. init looks up
 * the map and, if there is one, fills in the stage's facts and a pager with one page per team; a
 * change in the hero roster fills the pager again. Confirming reads the team from the page shown
 * and starts the mission as a routine of the world, not of this layer. An unknown map leaves _map
 * null, and both the refill and the confirm button check for that.
 */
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
#include "game/ui/TweenHelper.h"
#include "game/ui/widgets/GridRows.h"

COMPONENT(MissionDetailLayer)
LOBBY_SCREEN(MissionDetailLayer, {.whenBelow = WhenBelow::Refill, .background = BGTag::StageMap})

void MissionDetailLayer::init(const LayerInfo& info) {
    _wanted = valuesOf<MissionDetailLayerInfo>(info);
    _map = LocalSettingData::current()->mapList.find(_wanted.map_id);
    if (!_map) return;
    showStage();
    showTeams();
}

void MissionDetailLayer::onStart() {
    HeroRoster::watch(this, [this] { // teams may be edited from here
        if (_map) showTeams();
    });
}

// The slide is started before the base class's own showing and awaited after it, so the two run
// side by side and the routine ends when the longer one is done.
Routine MissionDetailLayer::showing() {
    for (auto& part : {titleAndDetailContainer, confirmBtnContainer}) {
        part->setAlpha(0);
        fadeTo(*part, 1, 0.5f);
    }
    auto slide = TweenHelper::slideIn(pager->object(), canvasSize.x + 100, 0.5f).ease(Ease::OutCubic);
    co_await LobbyScreen::showing();
    co_await slide;
}

void MissionDetailLayer::showStage() {
    missionNameLabel->setText(localised(_map->name));
    challengeValueLabel->setText(turnsText(_map->turn_limit));
    int explored = UserDefaultZManager::GetInstance().Load<int>(std::to_string(_map->map_id), FileType::MapExploration);
    explorationValueLabel->setText(std::to_string(explored) + "%");
    auto price = StageCost::of(*_map);
    requirementValueLabel->setText(std::to_string(price.amount));
    price.showSign(*requirementSprite);
    // Only a negative value rules out going on; 0 still allows it.
    bool mayGoOn = _map->continueReuireCredits >= 0; // after a defeat, for crystals
    confirmBtn_allowContinue->object().setActive(mayGoOn);
    confirmBtn_notAllowContinue->object().setActive(!mayGoOn);
    // Just one of the two buttons is active. The cost has to hang on that one, or it would be
    // hidden along with the other.
    cost->setParent((mayGoOn ? confirmBtn_allowContinue : confirmBtn_notAllowContinue)->object(),
                    Object::Keep::WorldPose); // pressed, they give way together

    // The boss is introduced; of others there are only pictures.
    bool drops = showDrops(*rewardGrid, *_map), boss = _map->display_enemy_id != 0;
    bool others = showBosses(*bossGrid, *_map, boss);
    if (boss) bossInfo->init(_map->display_enemy_id);
    float down = 0;
    // Stacks the parts from top to bottom. first is where a part stands if nothing is shown above
    // it, and only shown parts push the later ones down. With drops and a boss, drops stand at
    // 190, the boss at 140 - 270 = -130, and down ends at 650, which makes the back 670 high.
    // Without drops the boss moves up to 140.
    auto place = [&](Object& part, bool shown, float first, float height) {
        part.setActive(shown);
        part.setPosition({0, first - down, 0});
        if (shown) down += height;
    };
    place(*displayRewardContainer, drops, 190, 270);
    place(bossInfo->object(), boss, 140, 380);
    place(*displayBossContainer, others, 150, 360);
    infoBtn->setActive(drops || boss || others);
    infoBack->setSize({1040, 20 + down});
}

void MissionDetailLayer::onInfoBtnClick() {
    missionInfoDialog->setActive(!missionInfoDialog->activeSelf());
}

void MissionDetailLayer::showTeams() {
    // Read before the rows are filled again, so that the player stays on the team he had turned
    // to. On the first filling there is no page yet, and the default team is taken.
    auto* middle = pager->shown();
    int wanted = middle ? middle->component<UI_TeamDialogNode>()->team->team_id : User::current()->defaultHeroTeamId;
    auto teams = UserHeroTeam::list();
    int number = 0, chosen = 0;
    fillRows<UI_TeamDialogNode>(*pager->uiGrid, "UI_TeamDialogNode", teams, [&](auto& page, auto& own) {
        // The friend's hero is put into a copy, so the user's own team doesn't take him in.
        auto team = std::make_shared<UserHeroTeam>(*own);
        if (_wanted.userFriend && _wanted.userFriend->userHero)
            team->teamHeroDict[UserHeroTeam::JobRoll::Friend] = _wanted.userFriend->userHero;
        // chosen counts from 0 and the page's number from 1: for the third team chosen becomes 2,
        // and the next line passes 3. If no team has the wanted id, the first page is shown.
        if (own->team_id == wanted) chosen = number;
        page.init(++number, static_cast<int>(teams.size()), team);
    });
    pager->show(chosen);
}

namespace {
// Belongs to nobody's screen: once the server has taken the energy, the mission must be saved.
Routine setOut(MissionDetailLayer::MissionDetailLayerInfo wanted, MapDataPtr map, int team_id) {
    // Put together at once when setOut is called, as this is a plain function that only passes on
    // the routine of startMission. "No boss" is 0 in the layer's info but -1 in the request.
    MissionStart start{.map_id = map->map_id,
                       .team_id = team_id,
                       .friendAccountId = wanted.userFriend ? wanted.userFriend->accountId : 0,
                       .missionThemeType = wanted.missionThemeType,
                       .world_boss_id = wanted.world_boss_id ? wanted.world_boss_id : -1};
    // The goals go along by value, as they stand before the battle.
    for (auto& bonus : StageBonuses::of(map->map_id)) start.bonuses.push_back(*bonus);
    return BattleScene::GetInstance().startMission(std::move(start));
}
} // namespace

void MissionDetailLayer::onConfirmBtnClick() {
    auto* page = pager->shown();
    // A second press while the first is still setting out does nothing, so one mission isn't
    // started twice.
    if (!_map || !page || _settingOut.running()) return;
    int team_id = page->component<UI_TeamDialogNode>()->team->team_id;
    _settingOut = World::current().start(setOut(_wanted, _map, team_id), "set out");
}
