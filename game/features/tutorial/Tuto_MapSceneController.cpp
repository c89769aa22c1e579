/*
 * Plays one part of the story on a map. enter() builds a run from a lesson, sets the board up for
 * the current phase and then awaits the routine that the phase picks. The routines move the
 * camera, the walker and the story's figure, with _inGameData, _character and _dieTapped as shared
 * state. They lead on to a battle through goBattle(), to the lobby through endGame(), or simply
 * give the player the board. Whoever changes the phase must do so before loading the next scene.
 */
#include "game/features/tutorial/Tuto_MapSceneController.h"

#include "engine/device/Reporting.h"
#include "engine/scene/World.h"
#include "game/battle/flow/BattleRoute.h"
#include "game/battle/flow/EndGameTempData.h"
#include "game/core/InfoController.h"
#include "game/core/UserDefaultZManager.h"
#include "game/features/tutorial/Lesson.h"
#include "game/features/tutorial/Tuto_GachaLayer.h"
#include "game/model/TrackingHelper.h"
#include "game/model/Tuto_Data.h"
#include "game/model/User.h"
#include "game/ui/BackGroundZManager.h"
#include "game/ui/DialogPopup.h"
#include "game/ui/FXLManager.h"
#include "game/ui/LayerController.h"
#include "game/ui/Loading.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/SoundZManager.h"
#include "game/ui/UIRoot.h"
#include "game/ui/guide/Guide.h"
#include "game/ui/guide/Tuto_DialogHelper.h"

COMPONENT(Tuto_MapSceneController)

namespace {
constexpr const char* tutorialMap = "35"; // counts as explored and won, whatever was seen of it
constexpr int campfire = 5, scoutsPlace = 2, outpost = 18;
constexpr double cardLasts = 4.7; // seconds, until it fades

void playOnScreen(std::string_view effect, glm::vec2 place) {
    auto* playing = FXLManager::playGFX(effect, &UIRoot::GetInstance().scene());
    if (playing) playing->object().setPosition({place, 0});
}
} // namespace

Routine Tuto_MapSceneController::enter() {
    BackGroundZManager::GetInstance().heroDetailBg(BGTag::StageMap);
    LayerController::GetInstance().init();
    SoundZManager::PlayBGM("#bgm_4");
    // Stays off through the story. In this class only walkFreely() and pointAtNextDistrict() turn
    // it on again.
    enableInput(false);
    std::string phase = Tuto_Data::current()->current_phase;
    struct Beginning {
        std::string_view phase;
        Routine (Tuto_MapSceneController::*play)();
        bool withStory = true; // its character sits at the fire; else the guide stands there
    };
    using Scene = Tuto_MapSceneController;
    static constexpr Beginning beginnings[] = {
        {Tuto_Phase::Opening, &Scene::opening},
        {Tuto_Phase::Profile, &Scene::askWhoHeIs},
        {Tuto_Phase::FirstHeroes, &Scene::firstHeroes},
        {"4.4", &Scene::wakeAtCamp},
        {"5.1", &Scene::lookAround},
        {"5.8.2", &Scene::callToBattle},
        {Tuto_Phase::FollowScout, &Scene::followScout},
        {"5.10.1", &Scene::lookAtNextDistrict, false},
        {"9.4", &Scene::pointAtNextDistrict, false},
        {"", &Scene::walkFreely, false}, // whatever else
    };
    // The last row must stay last, since it serves every phase that isn't listed. For "5.5",
    // find() gives the end, one step back is the row with the empty phase, and so walkFreely()
    // plays.
    auto* beginning = std::ranges::find(beginnings, phase, &Beginning::phase);
    if (beginning == std::end(beginnings)) --beginning;
    bool opens = phase == Tuto_Phase::Opening;
    _inGameData = Lesson::read(opens ? "firstBattle" : "camp").createRun();
    generateDistricts();
    if (!opens && beginning->withStory) {
        _character = placeFigure("#tutorial_story-spine", campfire);
    } else if (!opens) {
        // This figure isn't kept in _character, so act() would return at once here and gather()
        // knows that it still has to place the story's own.
        placeFigure("#npc_001-spine", campfire);
    } else {
        // Of the counted districts only the battleground is left unexplored, as the walk in
        // opening() leads there.
        for (auto* district : DistrictBoard::countedDistricts(*_inGameData->map))
            if (district->districtId != battleground)
                _inGameData->exploratedDistrictIdList.push_back(district->districtId);
        generateCharacter();
        const District& lair = *_inGameData->map->GetDistrict(enemiesDistrict());
        BossZone boss;
        // The boss on the map looks like the second enemy of the lair, so that district needs at
        // least two of them.
        boss.displayAssetKey = lair.inGameEnemyList.at(1)->asset_key;
        generateBossAtDistrict(lair, boss);
    }
    constexpr std::string_view withoutHeroes[] = {Tuto_Phase::Opening, Tuto_Phase::Profile, Tuto_Phase::FirstHeroes,
                                                  Tuto_Phase::FollowScout, "9.4"};
    // "4.4" isn't in the list and gets the HUD, without its menu button; "9.4" is, and leaves the
    // HUD untouched.
    if (std::ranges::count(withoutHeroes, phase) == 0) {
        hud->object().setActive(true);
        setupHUD();
        hud->menuButton->object().setActive(false);
    }
    // Called by hand because nobody has walked yet: the starting district is explored and the
    // board's districts are set before the loading screen goes.
    onDistrictExlporated();
    co_await nextFrame();
    Loading::Hide();
    co_await (this->*beginning->play)();
}

// The empty routine leaves enter() nothing to wait for; it doesn't wait for the layer to be done.
Routine Tuto_MapSceneController::askWhoHeIs() {
    LayerController::GetInstance().addLayer("CreateUserLayer", Layer::LayerInfo());
    return {};
}

// The order matters: wishingDie() needs the figure that enter() put at the fire, summon() takes
// the map camera away and brings it back, and farewell() then rearranges the board for the last
// walk.
Routine Tuto_MapSceneController::firstHeroes() {
    co_await wishingDie();
    co_await summon();
    co_await farewell();
}

void Tuto_MapSceneController::setZoneCursor(UI_DistrictNode& node) {
    if (Tuto_Data::current()->current_phase != Tuto_Phase::Opening) MapSceneController::setZoneCursor(node);
}

// Only the outpost does more than refresh the board. farewell() is started rather than awaited
// since this is no routine, and its gather() moves the current district away from the outpost.
void Tuto_MapSceneController::onDistrictExlporated() {
    explore();
    setDistrictsActive();
    if (_inGameData->currentDistrictId != outpost) return; // from there he is called to the others
    enableInput(false);
    start(farewell());
}

// Runs the base first, because that may set the icons which are then taken away. Only Normal ones
// go; an Enemy icon stays. Each district of the map must have a node.
void Tuto_MapSceneController::setDistrictsActive() {
    MapSceneController::setDistrictsActive();
    for (auto& [id, district] : _inGameData->map->districtDict) // no district asks to be looked at
        if (auto* node = districtNode(id); node->iconType() == DistrictIconType::Normal)
            node->setIcon(DistrictIconType::Null);
}

int Tuto_MapSceneController::enemiesDistrict() const {
    return districtNode(battleground)->district().neighbourDistrictId.front();
}

// Only x goes half-way, y stays with the first district: from (100, 40) towards (300, 90) the view
// moves to (200, 40). With the same district twice it comes back to that district.
Tween Tuto_MapSceneController::lookFrom(const UI_DistrictNode& here, const UI_DistrictNode& there) {
    return scrollTo({(placeOf(here).x + placeOf(there).x) / 2, placeOf(here).y}, 0.5f);
}

// Takes the same path as a tap on the district, then waits for the walk to end. A tap that sets
// nobody moving ends the wait without a walk.
Routine Tuto_MapSceneController::walkTo(int districtId) {
    onDistrictNodeBtnClick(*districtNode(districtId));
    co_await until([this] { return !isMoving(); });
}

// --- The way to the first battle

Routine Tuto_MapSceneController::showStartUpCard() {
    // The object must carry a Panel, as the card is faded through it. The card takes 4.7 seconds
    // and then 0.6 to fade; callers start this routine beside their own so that the story goes on
    // under it.
    auto& card = *startUpCard->component<Panel>();
    startUpCard->setActive(true);
    auto effect = Tuto_Data::current()->current_phase == Tuto_Phase::Opening ? "GFX0106" : "GFX0109";
    if (auto* stars = FXLManager::playGFX(effect, &UIRoot::GetInstance().scene())) stars->setSortingOrder(100);
    co_await seconds(cardLasts);
    co_await fadeTo(card, 0, 0.6f);
    startUpCard->setActive(false);
}

// The waits are tuned to the card, which runs alongside. The walk starts at 2.5 seconds, zoom and
// skip button come at 3.5, the card begins to fade at 4.7 and the first effect plays at 5.
// Changing one wait shifts all that follow.
Routine Tuto_MapSceneController::opening() {
    TrackingHelper::checkUserPlayProgress(UserStep::GodBattle_Story_Begin);
    mapCamera->size = canvasSize.y; // from afar
    filmEdges->setActive(true);
    start(showStartUpCard());
    co_await seconds(2.5);
    // The handle is kept so that zoom and effects can play during the walk; it is awaited below,
    // before the camera turns to the enemies.
    auto arrival = start(walkTo(battleground));
    co_await seconds(1);
    zoomTo(1, 2.5f);
    skipBtn->setActive(true);
    co_await seconds(1.5);
    playOnScreen("GFX0103", {-148, -512});
    co_await arrival;

    lookFrom(*districtNode(battleground), *districtNode(enemiesDistrict()));
    co_await seconds(0.5);
    playOnScreen("GFX0104", {220, 644});
    // Gone before the dialogue, from which the way leads straight into the battle.
    skipBtn->setActive(false);
    co_await seconds(1);
    co_await Tuto_DialogHelper::WaitForDialogDone("1.2");
    goBattle();
}

void Tuto_MapSceneController::goBattle() {
    constexpr std::pair<std::string_view, const char*> lessons[] = {
        {Tuto_Phase::Opening, "1.3"}, {"5.4.2", "5.5"}, {"5.5.4", "5.8"}, {"5.8.2", "5.10"}};
    // A copy, so that a phase set in the loop can't match a later row. A phase without a row stays
    // as it is. The battle scene picks its lesson by the phase, so it has to be set before the
    // scene is loaded.
    std::string phase = Tuto_Data::current()->current_phase;
    if (phase == Tuto_Phase::Opening) TrackingHelper::checkUserPlayProgress(UserStep::Enter_GodBattle);
    for (auto& [before, lesson] : lessons)
        if (phase == before) Tuto_Data::setPhase(lesson);
    Loading::LoadScene("Tuto_GameScene", {.opaqueBG = true});
}

// --- The wishing die, and who sleeps in it

Routine Tuto_MapSceneController::act(std::string animation) {
    // Without a figure or without such an animation the story goes on at once instead of getting
    // stuck. Otherwise the listener is added before the wait, so that the animation's events reach
    // onAnimationEvent() while it plays.
    auto track = _character ? _character->setAnimation(animation, false) : nullptr;
    if (!track) co_return;
    track->events.add(this, [this](auto& event) { onAnimationEvent(event); });
    co_await seconds(track->animation->duration);
}

// The animation's own events time the camera, the enemy's icon and the effects. "play_gfx00" and
// "play_gfx04" give GFX0066, every other name that starts with "play_gfx" gives GFX0067; names
// that match nothing are ignored.
void Tuto_MapSceneController::onAnimationEvent(const std::string& event) {
    auto& here = *districtNode(_inGameData->currentDistrictId);
    if (event == "event00_zoomout") zoomTo(1, 1);
    if (event == "event01_cammove") lookFrom(here, nextDistrict());
    if (event == "event02_enemyicon") nextDistrict().setIcon(DistrictIconType::Enemy);
    if (event == "event03_cammove") lookFrom(here, here);
    if (!event.starts_with("play_gfx")) return;
    auto* effect =
        FXLManager::playGFX(event == "play_gfx00" || event == "play_gfx04" ? "GFX0066" : "GFX0067", mapBodyPanel);
    if (effect) effect->object().setWorldPosition(_character->bonePosition("Gfxhelper"));
}

// Needs _character, which act() can do without but the waiting loop can't. The strings are taken
// by value because the routine uses them after its waits.
Routine Tuto_MapSceneController::meetCharacter(std::string comes, std::string waits, std::string words,
                                               std::string goesOn) {
    start(playEffect("GFX0063", 0));
    co_await seconds(0.5);
    co_await act(std::move(comes));
    _character->setAnimation(waits, true);
    co_await Tuto_DialogHelper::WaitForDialogDone(std::move(words));
    co_await act(std::move(goesOn));
}

Routine Tuto_MapSceneController::wishingDie() {
    TrackingHelper::checkUserPlayProgress(UserStep::Gacha_Stroy_Begin);
    skipBtn->setActive(true);
    co_await meetCharacter("2.1", "2.1loop", "5.9", "2.2");
    _character->setAnimation("2.2loop", true);
    dieButton->setActive(true);
    dieButton->setWorldPosition(_character->bonePosition("DICE00_B00"));
    co_await Tuto_DialogHelper::WaitForDialogDone("5.9.1");
    // A guide may end without the die having been tapped; then the next round shows a new one. A
    // tap during the dialogue above has already set the flag, and no guide appears.
    while (!_dieTapped) {
        Guide guide(GuideMark{.tag = "wishing die", .finger = {GuideMark::placeOf(*dieButton)}});
        co_await until([&, this] { return _dieTapped || guide.over(); });
    }
    dieButton->setActive(false);
}

Routine Tuto_MapSceneController::summon() {
    TrackingHelper::checkUserPlayProgress(UserStep::Gacha_Dice);
    skipBtn->setActive(false);
    mapCamera->object().setActive(false);
    Ref<Tuto_GachaLayer> show(
        static_cast<Tuto_GachaLayer*>(LayerController::GetInstance().addLayer("Tuto_GachaLayer", Layer::LayerInfo())));
    // The layer may be destroyed before it reports its end, so its absence ends the wait too;
    // otherwise the map camera would never come back.
    co_await until([show] { return !show || show->over(); });
    if (show) show->object().setActive(false);
    BackGroundZManager::GetInstance().heroDetailBg(BGTag::StageMap);
    mapCamera->object().setActive(true);
}

// --- To the lobby

void Tuto_MapSceneController::gather() {
    // If the story's figure is the one that walked, it is let go and hidden, and a new one is
    // placed at the fire further down. At the campfire the present figure is kept.
    if (_inGameData->currentDistrictId != campfire) { // whoever walked away comes back
        if (_character == _spineObj) _character = nullptr;
        if (_hero2d_trans) _hero2d_trans->setActive(false);
    }
    for (auto* district : DistrictBoard::countedDistricts(*_inGameData->map))
        _inGameData->exploratedDistrictIdList.push_back(district->districtId);
    // Set before the districts are refreshed and before any walk, since both farewell() and
    // followScout() set out from here.
    _inGameData->currentDistrictId = scoutsPlace;
    setDistrictsActive();
    if (!_character) _character = placeFigure("#tutorial_story-spine", campfire);
    centreOn((placeOf(*districtNode(campfire)) + placeOf(*districtNode(scoutsPlace))) * 0.5f);
    if (_character) _character->setAnimation("2.5loop", true);
    placeFigure("#hero_21-spine", scoutsPlace); // who goes ahead
}

// Ends with the walk to the gate and finishes nothing itself; the map is closed by endGame(true),
// which reachedEndDistrict() calls.
Routine Tuto_MapSceneController::farewell() {
    gather();
    co_await Tuto_DialogHelper::WaitForDialogDone("5.10");
    co_await seconds(1);
    co_await walkTo(gate);
}

// --- What only `./play --phase` leads to

Routine Tuto_MapSceneController::callToBattle() {
    // This is phase "5.8.2", which goBattle() turns into "5.10".
    co_await act("5.09");
    goBattle();
}

Routine Tuto_MapSceneController::wakeAtCamp() {
    mapCamera->size = canvasSize.y / 4; // from close by, until he gets up
    start(showStartUpCard());
    // 4.2 seconds here and the half second in meetCharacter() make 4.7, so he starts to move just
    // as the card begins to fade.
    co_await seconds(cardLasts - 0.5); // he sleeps before anybody sees him
    co_await meetCharacter("4.1to4.4", "4.4pause", "4.4", "4.4");
    _character->setAnimation("idle00", true);
    co_await walkFreely();
}

Routine Tuto_MapSceneController::lookAround() {
    co_await seconds(1);
    co_await Tuto_DialogHelper::WaitForDialogDone("5.1");
    co_await walkFreely();
}

Routine Tuto_MapSceneController::followScout() {
    gather();
    co_await Tuto_DialogHelper::WaitForDialogDone("5.15");
    // gather() has made the scout's place the current district, so this is that district's second
    // neighbour; it must have two.
    co_await walkTo(_inGameData->getCurrentDistrict()->neighbourDistrictId.at(1));
    co_await walkFreely();
}

Routine Tuto_MapSceneController::lookAtNextDistrict() {
    // Has to come after enter() has refreshed the board, because setDistrictsActive() takes Normal
    // icons away.
    nextDistrict().setIcon(DistrictIconType::Normal);
    return walkFreely();
}

Routine Tuto_MapSceneController::pointAtNextDistrict() {
    enableInput(true);
    // The guide lives as long as this routine waits, and goes once the player sets off.
    Guide guide(
        GuideMark{.tag = "next district", .finger = {GuideMark::placeOf(nextDistrict().object())}, .cover = false});
    co_await until([this] { return isMoving(); });
}

Routine Tuto_MapSceneController::walkFreely() {
    enableInput(true); // he finds the gate by himself
    return {};
}

// Writes the map down as fully explored and won, and leaves the record with its reward in
// InfoController before the lobby is loaded. With a transition the scene is left through the
// base's routine, otherwise directly.
void Tuto_MapSceneController::endGame(bool playTransition) {
    auto& info = InfoController::GetInstance();
    auto& files = UserDefaultZManager::GetInstance();
    files.Save(100, tutorialMap, FileType::MapExploration);
    files.Save(true, tutorialMap, FileType::MapCompletion);
    auto record = std::make_shared<EndGameTempData>(EndGameTempData::of(*_inGameData));
    record->gainedReward = Tuto_Data::current()->completeTutoReward;
    info.setInstanceInfo(std::move(record));
    _gameEndApiSuccess = true; // the server knows nothing of this map
    if (playTransition)
        start(playEndTransistion(), "exit");
    else
        Loading::LoadScene("LobbyScene", {.opaqueBG = true});
}

void Tuto_MapSceneController::onSkipBtnClick() {
    std::string phase = Tuto_Data::current()->current_phase;
    bool beforeBattle = phase == Tuto_Phase::Opening, beforeProfile = phase == Tuto_Phase::Profile;
    skipBtn->setActive(false);
    // Comes before the popups are closed; otherwise a routine waiting for a dialogue could go on
    // and, in the opening, still start the battle.
    stopRoutines();
    PopupZManager::CloseAllPopups(true);
    DialogPopup::CloseDialog();
    // Three ways out: after the profile the map ends at once, at the profile a starting hero is
    // chosen, and in the opening the phase moves to the profile and this scene loads anew.
    if (!beforeBattle && !beforeProfile) return endGame(false);
    Reporting::GetInstance().event("", "Skip", beforeBattle ? "Tutorial Part2" : "Tutorial Part1", 0);
    if (beforeProfile) { // which can't be left out; at least he meets somebody
        LayerController::GetInstance().addLayer("ChooseStartHeroLayer", Layer::LayerInfo());
        return;
    }
    Tuto_Data::setPhase(Tuto_Phase::Profile);
    Loading::LoadScene("Tuto_MapScene");
}
