/*
 * Runs the board of a mission between its battles: it builds the districts and links of the run's
 * map, walks the party along them and acts on where it arrives. `enter` takes the run from
 * `BattleScene` and fills the board. A tap or the automatic mode then goes through
 * `onDistrictNodeBtnClick`, `walk` and `doOnDistrictMoveDone`, which explores, changes the run,
 * starts a battle or ends the map. These steps share `_inGameData`, the nodes by district id, and
 * `_moving`, which holds back a second walk. A battle gets the same run back through
 * `loadGameScene`, while the end of the map or giving up goes through `report`.
 */
#include "game/features/map/MapSceneController.h"

#include "engine/scene/World.h"
#include "engine/text/TextStore.h"
#include "game/battle/flow/BattleRoute.h"
#include "game/battle/view/BattleScene.h"
#include "game/core/InfoController.h"
#include "game/core/SerializationZManager.h"
#include "game/core/Texts.h"
#include "game/core/UserDefaultZManager.h"
#include "game/model/LocalSettingData.h"
#include "game/model/Tuto_Data.h"
#include "game/net/ServerConnection.h"
#include "game/ui/BackGroundZManager.h"
#include "game/ui/DialogPopup.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/Loading.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/SoundZManager.h"
#include "game/ui/TipsPopupController.h"

#include <fmt/format.h>

#include <cmath>

COMPONENT(MapSceneController)

GameServices& MapSceneController::services() {
    // Built at first use and kept in the optional, so later calls share one set of services.
    if (!_services) _services.emplace(ServerConnection::GetInstance(), SerializationZManager::GetInstance());
    return *_services;
}

// What a mission's map does by itself. A story's map begins in its own way.
Routine MapSceneController::enter() {
    BackGroundZManager::GetInstance().heroDetailBg(BGTag::StageMap);
    Loading::Hide();
    _inGameData = BattleScene::GetInstance().run;
    // Without a run or its map nothing below can be built, so the scene stops here with the
    // loading screen already hidden.
    if (!_inGameData || !_inGameData->map) co_return;
    auto& run = *_inGameData;
    run.isInGameScene = false;
    SoundZManager::PlayBGM("#bgm_4");
    // A route that the run already has is kept, so coming back from a battle doesn't draw a new
    // one.
    if (run.battleRoute.empty()) run.battleRoute = generateBattleRoute(run); // for the count of battles
    setupHUD();
    generateDistricts();
    generateCharacter();
    generateBoss();
    // Needs the nodes from `generateDistricts`, because it lights them and centres the board on
    // the current district.
    onDistrictExlporated();
    enableInput(false);
    // Reads the flag and clears it in one step. The save two lines below therefore holds the
    // cleared flag, and a run taken up again from it enters as a return to the map.
    bool firstTime = std::exchange(run.firstTimeInMapScene, false);
    start(trigger(firstTime ? TriggerEvent::OnFirstTimeInMapScene : TriggerEvent::OnBackToMapScene));
    services().saveSnapshot(run, false);
    updateUI(false);
    if (firstTime)
        co_await playStartTransistion();
    else
        co_await playStartTransition_NotFirstTime();
    co_await showTutoDialogOrArrow();
}

// Opens or closes the camera's touches, the HUD and the automatic toggle together; a map may lack
// the last two. The lock on `scrollView` during a walk is separate and isn't changed here.
void MapSceneController::enableInput(bool enabled) {
    mapCamera->takesTouches = enabled;
    if (hud) hud->enableInput(enabled);
    if (autoWalkToggle) autoWalkToggle->setTouchable(enabled);
}

// --- The board

void MapSceneController::generateDistricts() {
    // The old nodes go back to the pool before the dictionaries are cleared, since afterwards
    // nothing here would know which ones to return.
    for (auto& [id, node] : _districtNodeDict)
        if (node) PoolHelper::QuickDespawn(PoolType::Map, &node->object());
    for (auto& [ends, link] : _linkNodeDict)
        if (link) PoolHelper::QuickDespawn(PoolType::Map, &link->object());
    _districtNodeDict.clear();
    _linkNodeDict.clear();
    const Map& map = *_inGameData->map;
    for (auto& [id, district] : map.districtDict) {
        auto& node = PoolHelper::Spawn<UI_DistrictNode>(PoolType::Map, "UI_DistrictNode", &scrollView->object());
        auto cell = DistrictBoard::cellOf(map, id);
        node.init(district, DistrictBoard::depthOf(map, cell) * 2);
        node.object().setPosition(glm::vec3(DistrictBoard::placeOf(cell), 0));
        // `node` is a reference to the pooled object, not a copy local to the loop, so the handler
        // still points to the right node once the loop has moved on.
        node.button->clicks.set([this, &node] { onDistrictNodeBtnClick(node); });
        _districtNodeDict[id] = &node;
    }
    for (auto& [key, link] : map.linkDict) {
        constexpr float connectionTextureWidth = 312;
        auto bar = key.find('|');
        // `stoi` stops at the first character that is no digit: "3|7" gives 3 from the whole key
        // and 7 from the part after the bar.
        std::pair<int, int> ends{std::stoi(key), std::stoi(key.substr(bar + 1))};
        auto* node = PoolHelper::QuickSpawn(PoolType::Map, "UI_DistrictLink", &scrollView->object());
        auto* sprite = node ? node->componentBelow<Sprite>() : nullptr;
        if (!sprite) return;
        auto one = DistrictBoard::cellOf(map, ends.first), other = DistrictBoard::cellOf(map, ends.second);
        auto cell = DistrictBoard::between(one, other);
        node->setPosition(glm::vec3(DistrictBoard::placeOf(cell), 0));
        sprite->setMirrored(one.row != other.row); // it is drawn as it leads along a row
        setGround(*sprite, link.ground_image, {link.ground_imageCenterX, link.ground_imageCenterY},
                  connectionTextureWidth);
        sprite->setDepth(DistrictBoard::depthOf(map, cell) * 2);
        _linkNodeDict[ends] = sprite;
    }
    // The two handlers work as a pair: the start of a drag stores the centre, and `snap` measures
    // from it how far the board was dragged.
    scrollView->centring = [this] { snap(); };
    scrollView->dragStarts.set([this] { _dragFrom = centre(); });
}

UI_DistrictNode* MapSceneController::districtNode(int districtId) const {
    auto found = _districtNodeDict.find(districtId);
    return found == _districtNodeDict.end() ? nullptr : found->second.get();
}

// Lights the nodes first, because the links then ask those same nodes whether they are lit.
void MapSceneController::setDistrictsActive() {
    auto fog = DistrictBoard::fogOf(*_inGameData);
    for (auto& [id, node] : _districtNodeDict) {
        node->setIcon(fog.icons[id]);
        node->setLit(fog.lit.contains(id));
    }
    auto isLit = [this](int id) {
        auto* node = districtNode(id);
        return node && node->isLit();
    };
    // A link is clear only when both of its ends are lit; an end without a node counts as dark.
    for (auto& [ends, link] : _linkNodeDict) setInFog(*link, !isLit(ends.first) || !isLit(ends.second));
    if (auto* here = districtNode(_inGameData->currentDistrictId)) centreOn(placeOf(*here));
}

// The centre is the board's position negated, so the board moves against the wanted direction.
// From centre (100, 0) to place (300, 50) it moves by (-200, -50), which puts its position at
// (-300, -50).
void MapSceneController::centreOn(glm::vec2 place) {
    scrollView->moveBy(centre() - place);
}

Tween MapSceneController::scrollTo(glm::vec2 place, float duration) {
    return change<glm::vec2>([this] { return centre(); }, [this](glm::vec2 at) { centreOn(at); }, place, duration)
        .target(scrollView->object());
}

Tween MapSceneController::zoomTo(float size, float duration) {
    auto* camera = mapCamera.get();
    return change<float>([camera] { return camera->size; }, [camera](float value) { camera->size = value; },
                         size * canvasSize.y / 2, duration)
        .target(camera->object());
}

// The board runs on as far as it was dragged, and stops over a district; at another one than last time, if it can.
void MapSceneController::snap() {
    // Carries the drag on by its own length: from x 0 dragged to 100, the wanted place is 200.
    glm::vec2 wanted = centre() + (centre() - _dragFrom);
    float least = std::numeric_limits<float>::max();
    Ref<UI_DistrictNode> nearest;
    for (auto& [id, node] : _districtNodeDict) {
        // The district of the last snap counts as twice as far. At a distance of 60 it weighs 120
        // and loses to another at 100, so a short drag can still change district; at 40 it weighs
        // 80 and stays.
        float distance = glm::distance(placeOf(*node), wanted) * (node == _minDistanceNode ? 2 : 1);
        if (distance >= least) continue;
        least = distance;
        nearest = node;
    }
    _minDistanceNode = nearest;
    if (nearest) scrollView->springTo(glm::vec3(-placeOf(*nearest), 0), 8);
}

// --- Walking

void MapSceneController::onDistrictNodeBtnClick(UI_DistrictNode& node) {
    // One walk at a time. `_moving` is cleared on arrival, before the automatic mode picks its
    // next target.
    if (_moving) return;
    auto& run = *_inGameData;
    clickedDistrictNodeId = node.district().districtId;
    // On the party's own district there is nowhere to walk. A tap there matters just at the end
    // district, where it brings up the end of the map again.
    if (clickedDistrictNodeId == run.currentDistrictId) {
        if (node.district().type == District::DistrictType::end) reachedEndDistrict();
        return;
    }
    setZoneCursor(node);
    auto path = DistrictBoard::getShortestPath(run, clickedDistrictNodeId);
    // Leaves before anything is locked, so a district without a path to it doesn't block the
    // board.
    if (path.empty()) return;
    _moving = true;
    scrollView->setTouchable(false);
    // Worked out before the first step, so that `canPause` can refuse a pause during the whole
    // walk to a battle.
    _battleAhead = leadsToBattle(node.district());
    start(walk(std::move(path)), "walk");
}

Routine MapSceneController::walk(std::vector<int> path) {
    constexpr float mapMovementDuration = 0.5f;
    // The player may have dragged the board away from the party. It is brought back first, because
    // the steps below take the centre as the figure's place.
    if (auto* here = districtNode(path.front()); here && glm::distance(placeOf(*here), centre()) > 1) {
        co_await scrollTo(placeOf(*here), 0.2f);
        co_await seconds(0.1);
    }
    // Starts at 1, since the path's first entry is the district where the party already stands.
    for (std::size_t i = 1; i < path.size(); ++i) {
        auto* next = districtNode(path[i]);
        if (!next) continue;
        glm::vec2 place = placeOf(*next);
        // The board follows the figure, so its centre is where the figure stands now, and a
        // smaller x lies to the left.
        bool left = place.x < centre().x;
        _inGameData->mapSceneCharacterFacingLeft = left;
        if (_spineObj) {
            changeCharacterFacingDirection(*_spineObj, left);
            // Set again only if another animation is playing, so the walk cycle doesn't start over
            // at each district.
            if (_spineObj->animationName() != "walk00") _spineObj->setAnimation("walk00", true);
        }
        if (_hero2d_trans) moveTo(*_hero2d_trans, glm::vec3(place, 0), mapMovementDuration).ease(Ease::Linear);
        // Same duration and same linear ease as the figure's own move, which keeps the figure in
        // the centre all the way.
        co_await scrollTo(place, mapMovementDuration).ease(Ease::Linear);
    }
    while (_paused) co_await nextFrame(); // he may give up, or a walk by itself would go on
    if (auto* target = districtNode(path.back())) start(doOnDistrictMoveDone(target), "arrival");
}

// Must agree with the switch in `doOnDistrictMoveDone`: a chest leads to a battle too, and a
// district with nothing left to explore doesn't.
bool MapSceneController::leadsToBattle(const District& district) const {
    using enum District::DistrictType;
    bool battle = district.type == battle_1 || district.type == battle_2 || district.type == chest;
    return (battle || district.inBossZone()) && DistrictBoard::explores(*_inGameData, district);
}

Routine MapSceneController::doOnDistrictMoveDone(Ref<UI_DistrictNode> node) {
    _moving = false;
    scrollView->setTouchable(true);
    auto& run = *_inGameData;
    const District& district = node->district();
    // Set before the trigger and the switch, because exploring, the boss zone and the fog all read
    // the current district from the run.
    run.currentDistrictId = district.districtId;
    if (_spineObj) _spineObj->setAnimation("idle00", true);
    if (!DistrictBoard::explores(run, district)) {
        updateUI(true);
        if (autoMode) autoMove();
        co_return;
    }
    // Awaited, so what the trigger does is finished before the district itself acts or a battle
    // loads.
    co_await trigger(TriggerEvent::OnDistrictExploration);
    switch (district.type) {
        using enum District::DistrictType;
    case vacant:
    case start: onDistrictExlporated(); break;
    case coin_add: doCoinChange(*node); break;
    case hp_add:
    case hp_minus: doHpChange(*node); break;
    case activeSkillCountdown_minus:
    case activeSkillCountdown_add: doHeroSkillCDChange(*node); break;
    // The end and the battles return from the routine, so the `autoMove` below the switch isn't
    // reached; `reachedEndDistrict` carries on the automatic mode by itself.
    case end: co_return reachedEndDistrict();
    case battle_1:
    case battle_2:
    case chest: co_return goBattle();
    case boss:
    case bosszone: co_return goBossBattle();
    case status_trap:
    case next: co_return;
    }
    if (autoMode) autoMove();
}

void MapSceneController::explore() {
    // The sign is part of the text: 50 coins show as "+50". Zero shows nothing.
    if (int coins = DistrictBoard::explore(*_inGameData); coins > 0)
        start(floatText(filled(localised("[[common_found_coins]]"), {fmt::format("{:+}", coins)}), {1, 0.83f, 0.36f},
                        1)); // above what else happens
}

// The order matters: exploring changes the run, the display and the fog then follow it, and the
// snapshot comes last so that it holds the result.
void MapSceneController::onDistrictExlporated() {
    explore();
    updateUI(true);
    setDistrictsActive();
    services().saveSnapshot(*_inGameData, false);
}

void MapSceneController::startAutoMode() {
    // A second call while the mode is on changes nothing, so two chains of steps can't run side by
    // side.
    if (std::exchange(autoMode, true)) return;
    autoMove();
}

void MapSceneController::autoMove() {
    // Tries the targets in turn as if they were tapped. A tap that starts a walk sets `_moving`
    // and ends the loop; one that finds no path lets the next target have its chance.
    for (int id : DistrictBoard::automaticTargets(*_inGameData)) {
        if (_moving) break;
        if (auto* node = districtNode(id)) onDistrictNodeBtnClick(*node);
        if (_inGameData->map->exploration >= 100) break; // the way out, where the party may stand already
    }
    // Takes over the run's setting after each step, so switching it off there stops the walking at
    // the next arrival.
    autoMode = _inGameData->autoMode;
}

// --- Battles

void MapSceneController::goBattle() {
    auto& run = *_inGameData;
    if (run.map->map_id == 362 && clickedDistrictNodeId == 13) run.keyCoor = {4, 2};
    if (auto* here = run.getCurrentDistrict()) setDistrict(run, *here);
    start(loadGameScene(), "battle");
}

void MapSceneController::goBossBattle() {
    auto& run = *_inGameData;
    run.setCurrentBossZone(run.currentDistrictId);
    auto* zone = run.currentBossZone();
    // A zone whose boss is dead, or no zone at all, is explored like a vacant district.
    if (!zone || zone->isBossDead()) return onDistrictExlporated();
    // The boss itself appears on its own district, or anywhere in the zone once the wrong guesses
    // reach the limit: with a limit of 3, the third failure is enough. Otherwise its minions
    // fight.
    zone->fightingWithBoss =
        zone->guessBossFailCount >= zone->bossGuessFailLimit || zone->currentBossDistrictId == run.currentDistrictId;
    if (zone->fightingWithBoss) {
        auto& boss = *zone->bossInGameEnemyList.at(static_cast<std::size_t>(zone->bossEnemyDataIdx));
        if (run.map->theme_id == 19 && (boss.enemy_id == 200052 || boss.enemy_id == 200061)) { // they change colours
            std::vector<Element::Type> others{Element::Heart};
            // From the second meeting on, the boss's present element is excluded as well, so its
            // colour is sure to change.
            if (!zone->firstTimeMeetThisBoss) others.push_back(boss.element.type);
            boss.element = Element::getRandomElementExcepts(run.random, others);
        }
        // Copied after the change of element above, so that the copies carry the new one.
        run.inGameEnemyList = zone->bossInGameEnemyListCopyWithDividedHp();
    } else {
        run.inGameEnemyList = zone->GetRamdomMinionsEnemyDataList(run.random);
    }
    run.globalSkillEffectData.checkedInGame = false;
    start(loadGameScene(), "battle");
}

Routine MapSceneController::loadGameScene() {
    enableInput(false); // nobody walks off now
    co_await seconds(0.2);
    // `enter` reads the run from this same place, so it must be set before the next battle starts.
    BattleScene::GetInstance().run = _inGameData;
    BattleScene::GetInstance().nextBattle();
}

// --- The end of the map

void MapSceneController::reachedEndDistrict() {
    // Fully explored, the map ends at once. Below 100 the player is asked, while the automatic
    // mode explores this district and walks on.
    if (_inGameData->map->exploration >= 100) return gameEnd();
    if (!autoMode) {
        start(finishOrGoOn(), "finish");
        return;
    }
    onDistrictExlporated();
    autoMove();
}

Routine MapSceneController::finishOrGoOn() {
    PopupZManager::CloseAllPopups(true);
    auto answer = co_await GeneralPopupController::Choose("[[popup_game_exit]]", "[[common_continue_explore]]",
                                                          "[[common_finish_mission]]");
    // Any answer but the right button goes on exploring, so the mission isn't ended by accident.
    if (answer == PopupButton::RIGHT)
        gameEnd();
    else
        onDistrictExlporated();
}

void MapSceneController::gameEnd() {
    auto& run = *_inGameData;
    auto& explored = run.exploratedDistrictIdList;
    // Districts of zones with a living boss, and the start, leave the list before `reportEnd`
    // builds its report from the run.
    for (auto& zone : run.map->bossZoneList)
        if (!zone.isBossDead()) std::erase_if(explored, [&](int id) { return zone.holds(id); });
    std::erase(explored, run.map->start_district_id);
    enableInput(false);
    start(reportEnd(), "report");
    // Runs beside the report; the exit waits for `_gameEndApiSuccess`, which `reportEnd` sets.
    start(playEndTransistion(), "exit");
}

Routine MapSceneController::reportEnd() {
    auto& run = *_inGameData;
    auto record = std::make_shared<EndGameTempData>(EndGameTempData::of(run));
    co_await report(MissionReport::won(run), record, false);
    rememberProgress(run);
    InfoController::GetInstance().setInstanceInfo(record);
    services().track(BattleServices::Event::StageComplete, run);
    PopupZManager::CloseAllPopups(true);
    // The player's chosen speed applies to the whole world's clock, so it is put back before the
    // lobby.
    world().clock.scale = 1;
    // Set last: the exit may leave from here on, and by then the record is stored for the next
    // scene.
    _gameEndApiSuccess = true;
}

// The mission is over only when the server knows it, so the report is sent until it gets through.
Routine MapSceneController::report(MissionReport report, std::shared_ptr<EndGameTempData> record, bool covered) {
    RequestOutcome outcome;
    while (true) {
        {
            // The cover lives only in this inner block, so it is gone before the message below
            // asks for an answer.
            std::optional<LoadingCover> cover;
            if (covered) cover.emplace(Loading::Look{.opaqueBG = true});
            outcome = co_await services().endMission(report, *record);
        }
        if (outcome.success) break;
        // Waits for the player before the next attempt. The server's own words come first, then
        // the two general messages.
        co_await GeneralPopupController::Tell(!outcome.error.empty() ? outcome.error
                                              : outcome.noNetwork    ? "[[popup_connection_time_out]]"
                                                                     : "[[popup_try_again_later]]");
    }
}

// --- The pause

bool MapSceneController::canPause() const {
    return Tuto_Data::current()->IsFinishedTutor(Tuto_Step::Finished_STAGE_BATTLE) && !_battleAhead;
}

// `walk` finishes its steps and then waits on `_paused`, so nothing happens on arrival until the
// pause ends.
void MapSceneController::setPaused(bool paused) {
    _paused = paused;
    enableInput(!paused);
}

float MapSceneController::inGameSpeed() const {
    return UserDefaultZManager::GetInstance().Load<float>("InGame_Speed", FileType::GlobalDefault, 1);
}

// Stored as well as applied, so `inGameSpeed` finds it again later; before any choice that gives
// 1.
void MapSceneController::setInGameSpeed(float speed) {
    UserDefaultZManager::GetInstance().Save(speed, "InGame_Speed", FileType::GlobalDefault);
    world().clock.scale = speed;
}

void MapSceneController::quitMission() {
    start(giveUp(), "give up");
}

// Sent as a lost mission with an empty record, under an opaque cover, and repeated until it
// succeeds; only then does the scene change.
Routine MapSceneController::giveUp() {
    auto& run = *_inGameData;
    enableInput(false);
    services().track(BattleServices::Event::StageExist, run);
    auto lost = MissionReport::lost(run);
    lost.world_boss_id = -1;
    co_await report(std::move(lost), std::make_shared<EndGameTempData>(), true);
    world().clock.scale = 1;
    Loading::LoadScene("DownloadScene", {.opaqueBG = true});
}

Routine MapSceneController::showTips() {
    // Unlike `setPaused` this leaves the board's input as it is and just holds back the arrival.
    _paused = true; // the party waits for a reader
    co_await TipsPopupController::Show({13, 6, 2, 1, 5, 4, 7}, "Map Scene Tips");
    _paused = false;
}
