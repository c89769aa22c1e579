// How figures stand on the map, what districts do to them, and how the map opens and closes
#include "engine/scene/World.h"
#include "game/battle/view/units/CharacterController.h"
#include "game/core/NumberText.h"
#include "game/features/map/MapSceneController.h"
#include "game/model/LocalSettingData.h"
#include "game/model/Tuto_Data.h"
#include "game/net/UIAtlasManager.h"
#include "game/ui/DialogPopup.h"
#include "game/ui/FXLManager.h"
#include "game/ui/Loading.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/SoundZManager.h"
#include "game/ui/guide/Guide.h"
#include "game/ui/guide/Tuto_DialogHelper.h"

#include <fmt/format.h>

#include <cmath>

// --- Figures

SkeletonAnimation* MapSceneController::addFigure(std::string_view spineName, int districtId) {
    // The loader carries the place on the map, and the spine is only shifted and turned inside it.
    // Other methods reach the loader as the spine's parent.
    auto& loader = PoolHelper::Spawn<SpineLoader>(PoolType::Map, "MapFigure", &scrollView->object());
    auto* spine = loader.Load(spineName);
    if (!spine) return nullptr;
    if (auto* node = districtNode(districtId)) loader.object().setPosition(node->object().position());
    // The bone's height is measured against the loader: with the bone at 30, the spine moves to
    // -30 and its ground meets the loader's origin.
    if (spine->hasBone("Ground")) // it stands on the district
        spine->object().setPosition(-glm::vec3(0, spine->bonePosition("Ground", loader.object()).y, 0));
    return spine;
}

SkeletonAnimation* MapSceneController::placeFigure(std::string_view spineName, int districtId) {
    // Both are set from the same result, so they name one figure or are both null. _hero2d_trans
    // is the loader around it, which the code below hides, shakes and measures from.
    _spineObj = addFigure(spineName, districtId);
    _hero2d_trans = _spineObj ? _spineObj->object().parent() : nullptr;
    return _spineObj;
}

void MapSceneController::generateCharacter() {
    auto* leader = _inGameData->leaderHero();
    auto* figure =
        placeFigure(fmt::format("#{}-spine", leader ? leader->asset_key : ""), _inGameData->currentDistrictId);
    // The side comes from the run and not from the scene, so a figure made anew looks the way the
    // run recorded.
    if (figure) changeCharacterFacingDirection(*figure, _inGameData->mapSceneCharacterFacingLeft);
}

glm::vec2 MapSceneController::getSpineObjSize() const {
    // The absolute value is needed because a figure turned left has a negative x scale. Without a
    // figure the size is 0, and floatText() starts from the place itself.
    return _spineObj ? glm::abs(_spineObj->size() * glm::vec2(_spineObj->object().scale())) : glm::vec2(0);
}

void MapSceneController::changeCharacterFacingDirection(SkeletonAnimation& figure, bool facingLeft) {
    glm::vec3 scale = figure.object().scale();
    // Sets the sign and keeps the size: for left, both 0.8 and -0.8 become -0.8, so repeated calls
    // do no harm.
    scale.x = facingLeft ? -std::abs(scale.x) : std::abs(scale.x);
    figure.object().setScale(scale);
}

void MapSceneController::generateBoss() {
    // Places a boss only for zones without a kill whose boss lives, and passes over a zone whose
    // current boss district isn't on the map.
    for (auto& zone : _inGameData->map->bossZoneList)
        if (auto* district = _inGameData->map->GetDistrict(zone.currentBossDistrictId);
            district && zone.bossGetKilledCount == 0 && !zone.isBossDead())
            generateBossAtDistrict(*district, zone);
}

SkeletonAnimation* MapSceneController::generateBossAtDistrict(const District& district, const BossZone& bossZone) {
    // Before the first kill, the district's own enemy gives the shape. After it, or if no shape is
    // found, the zone's displayAssetKey does.
    auto* shape = bossZone.bossGetKilledCount == 0
                      ? StoryShape::find(_inGameData->map->map_id, district.display_enemy_id)
                      : nullptr;
    std::string spine = fmt::format("#{}-spine", shape ? shape->asset_key : bossZone.displayAssetKey);
    auto* boss = addFigure(spine, district.districtId);
    if (!boss) return nullptr;
    // Mirrored on the parent, so that the spine's own scale stays free for
    // changeCharacterFacingDirection() and its sign means the same as for a hero: a negative x
    // below the mirrored parent looks left.
    boss->object().parent()->setScale({-1, 1, 1}); // enemies are drawn looking left
    auto *here = districtNode(_inGameData->currentDistrictId), *there = districtNode(district.districtId);
    changeCharacterFacingDirection(*boss, here && there && placeOf(*there).x < placeOf(*here).x);
    return boss;
}

void MapSceneController::setZoneCursor(UI_DistrictNode& node) {
    // Made on first use and then only moved, so the cursor leaves its former district when a new
    // one is marked.
    if (!_zoneCursorSpineObj)
        _zoneCursorSpineObj = &PoolHelper::Spawn<SkeletonAnimation>(PoolType::Map, "ZoneCursor", &scrollView->object());
    _zoneCursorSpineObj->object().setPosition(node.object().position());
    // Takes the depth of the district it marks, since depths differ from one district to the next.
    _zoneCursorSpineObj->setDepth(node.districtSprite->depth());
    if (auto appearing = _zoneCursorSpineObj->setAnimation("ani00", false)) // then it stays and beats
        _zoneCursorSpineObj->queueAnimation("ani01", true, 0);
}

// --- The heroes, who stand below the map with what their skills still need

class MapSceneController::HeroDisplay : public SkillDisplay {
public:
    // Keeps plain references, so it must not outlive the HUD or the run. setupHUD() makes it.
    explicit HeroDisplay(RunHUD& hud, InGameData& run) : _hud(hud), _run(run) {}

    Routine updateCharacterStateDisplay(InGame_Character& character) override {
        // The HUD has places for heroes only; other characters are passed over here and in the two
        // HP methods.
        if (auto* hero = character.asHero()) _hud.updateHeroState(*hero, hero->stateList);
        return {};
    }
    Routine updateHeroActiveSkillCD(InGame_Hero& hero, int targetValue) override {
        return _hud.changeHeroActiveSkillCD(hero, targetValue);
    }
    Routine updateHeroActiveSkillSealCD(InGame_Hero& hero, int turns) override {
        return _hud.updateHeroActiveSkillSealCD(hero, turns);
    }
    Routine updateCharacterHpBarMaxAndCurrent(InGame_Character& character, std::int64_t max,
                                              std::int64_t now) override {
        // The character only decides whether to show anything. The bar is one for the whole team,
        // so it isn't told which hero it was.
        return character.asHero() ? _hud.updateHpBarMaxAndCurrent(max, now) : Routine();
    }
    Routine updateCharacterHpBarValue(InGame_Character& character, std::int64_t diff) override {
        return character.asHero() ? _hud.updateHpBar(diff) : Routine();
    }
    Routine updateGlobalEffectInfo() override {
        _hud.updateGlobalEffects(_run.globalSkillEffectData, _run.globalAuraEffectData);
        return {};
    }

private:
    RunHUD& _hud;
    InGameData& _run;
};

// Both are defined here, where HeroDisplay is complete; destroying the owned display needs the
// full type.
MapSceneController::MapSceneController() = default;
MapSceneController::~MapSceneController() = default;

SkillDisplay& MapSceneController::display() {
    // Until setupHUD() has made the display, or if there is no HUD or leader, the base class's
    // display answers, so callers such as showHpChange() need no check.
    return _heroDisplay ? *_heroDisplay : SkillController_CallBack::display();
}

void MapSceneController::setupHUD() {
    if (!hud || !_inGameData->leaderHero()) return;
    auto& run = *_inGameData;
    hud->showRun(run, *this);
    _heroDisplay = std::make_unique<HeroDisplay>(*hud, run);
    hud->heroActiveSkillTrigger->button->object().setActive(false); // skills are used in battles
    for (auto& hero : run.inGameHeroList) {                         // no figures stand above their places here
        // pos counts from 1 and the list from 0. A pos of 0 would wrap round to a huge index.
        auto& place = hud->heroInfoContainerList[static_cast<std::size_t>(hero->pos) - 1];
        if (auto* face = PoolHelper::QuickSpawn(PoolType::UI, "MapHeroFace", place))
            UIAtlasManager::SetSprite(fmt::format("#{}-atlasicon", hero->asset_key), *face->componentBelow<Sprite>());
    }

    // Until the battle tutorial is finished, menu, tips, scrolling and the auto walk toggle are
    // held back, and the clock's speed is left alone.
    bool allControls = Tuto_Data::current()->IsFinishedTutor(Tuto_Step::Finished_STAGE_BATTLE);
    hud->menuButton->setTouchable(allControls);
    if (tipsButton) tipsButton->setActive(allControls);
    scrollView->setTouchable(allControls); // else from the first arrival on
    if (allControls) world().clock.scale = inGameSpeed();
    if (!autoWalkToggle) return;
    autoWalkToggle->object().setActive(allControls && LocalSettingData::current()->enableAutoMode == 1);
    // Set before the listener is added, so restoring the run's mode doesn't begin a walk.
    // playStartTransition_NotFirstTime() does that once the scene can be seen.
    autoWalkToggle->set(run.autoMode, false);
    autoWalkToggle->changed.add(this, [this] {
        bool automatic = _inGameData->autoMode = autoWalkToggle->value();
        // Switching off doesn't clear this, so the run remembers that auto mode was used at all.
        _inGameData->usedAutoMode |= automatic;
        if (automatic)
            startAutoMode();
        else
            autoMode = false; // the walk that has begun is the last
    });
}

void MapSceneController::updateUI(bool tweening) {
    // _heroDisplay exists only after setupHUD() found a HUD, so it also vouches for hud here.
    if (_heroDisplay) start(hud->updateTopBarUI(tweening));
    if (explorationLabel) explorationLabel->setText(fmt::format("{}%", _inGameData->map->exploration));
}

Routine MapSceneController::trigger(TriggerEvent event) {
    // Lives in the routine's own frame and so lasts until the last skill has been shown. The shows
    // run one after another, in the order given.
    SkillSys_Controller skills(*_inGameData, *this);
    for (auto& shown : skills.checkIfPassiveSkillTrigger({event})) co_await std::move(shown);
}

// --- What districts do

void MapSceneController::doCoinChange(UI_DistrictNode& node) {
    int change = node.district().coinChanged;
    // The run changes first, then the district is reported, and the show is started without
    // waiting for it. The two methods for HP and cooldowns keep this order too, so the data never
    // depends on an effect having played.
    _inGameData->coinsCount += change;
    onDistrictExlporated();
    start(showCoinChange(&node, change));
}
Routine MapSceneController::showCoinChange(Ref<UI_DistrictNode> node, int change) {
    co_await showChange(node, change, "GFX0015", "#sfx_003");
    // Comes after the effect, so the HUD counts up only once the coins have been seen.
    updateUI(true);
}

void MapSceneController::doHpChange(UI_DistrictNode& node) {
    auto* leader = _inGameData->leaderHero();
    // Nothing can change without a leader, but the district still has to be reported.
    if (!leader) return onDistrictExlporated();
    // The value is a fraction, and rounding goes upwards, in the player's favour: of 1005 HP, 0.1
    // heals 101 and -0.1 takes 100.
    auto change =
        static_cast<std::int64_t>(std::ceil(node.district().hpChangedPercentage * static_cast<float>(leader->maxHp())));
    // With 80 HP left the change can't go below -79, which leaves 1.
    change = std::max(change, 1 - leader->currentHp()); // nobody falls on the way
    leader->updateCurrentHp(change);
    onDistrictExlporated();
    start(showHpChange(&node, change));
}
Routine MapSceneController::showHpChange(Ref<UI_DistrictNode> node, std::int64_t change) {
    co_await showChange(node, change, change < 0 ? "GFX0016" : "GFX0012", change < 0 ? "#sfx_039" : "");
    // The punch plays with the figure's place, so it is left out while a walk is going on.
    if (change < 0 && !_moving && _hero2d_trans) punchPlace(*_hero2d_trans, {0, 12, 0}, 0.2f);
    // Only the difference is passed, as doHpChange() has already changed the leader's HP. Skills
    // that answer to HP are triggered after the bar.
    co_await display().updateCharacterHpBarValue(*_inGameData->leaderHero(), change);
    co_await trigger(TriggerEvent::OnHeroTeamHpChanged);
}

void MapSceneController::doHeroSkillCDChange(UI_DistrictNode& node) {
    int change = node.district().activeSkillCDMinus;
    for (auto& hero : _inGameData->inGameHeroList) hero->updateActiveSkillCD(change);
    onDistrictExlporated();
    start(showHeroSkillCDChange(&node, change));
}
Routine MapSceneController::showHeroSkillCDChange(Ref<UI_DistrictNode> node, int change) {
    co_await showChange(node, change, change < 0 ? "GFX0014" : "GFX0013", change < 0 ? "#sfx_053" : "#sfx_052");
    // Reads the cooldown now and not the change passed in, so whatever else has altered it during
    // the effect is shown as well.
    if (_heroDisplay)
        for (auto& hero : _inGameData->inGameHeroList)
            start(hud->updateHeroActiveSkillCD(*hero, hero->activeSkill_Current_CD));
}

Routine MapSceneController::showChange(Ref<UI_DistrictNode> node, std::int64_t change, std::string effect,
                                       std::string sound) {
    if (!sound.empty()) SoundZManager::Play(sound);
    // The text floats beside the effect, and only half of the effect is waited for. The sign is
    // written apart, so the number goes in without it: -30 reads "- 30", and 0 reads "+ 0".
    start(floatText(fmt::format("{} {}", change < 0 ? "-" : "+", std::abs(change)), {}));
    co_await playEffect(std::move(effect), 0.5f, node);
}

Routine MapSceneController::floatText(std::string text, Colour colour, int line) {
    auto& label = PoolHelper::Spawn<Label>(PoolType::Map, "MapFloatingText", &scrollView->object());
    Ref<Label> shown(&label);
    label.setText(std::move(text));
    label.setColour(colour);
    glm::vec3 place = _hero2d_trans ? _hero2d_trans->position() : glm::vec3(0);
    label.object().setPosition(place + glm::vec3(0, getSpineObjSize().y + 64 * static_cast<float>(line), 0));
    // Not awaited: it fills the first 0.4 seconds of the second that follows, and then the text
    // fades.
    moveBy(label.object(), {0, 60, 0}, 0.4f).ease(Ease::OutQuad);
    co_await seconds(1);
    // The label may have gone during a wait, so it is checked before each further use, and only a
    // living one returns to the pool.
    if (shown) co_await fadeTo(*shown, 0, 0.3f);
    if (shown) PoolHelper::QuickDespawn(PoolType::Map, &shown->object());
}

Routine MapSceneController::playEffect(std::string name, float share, UI_DistrictNode* node) {
    auto* effect = FXLManager::playGFX(name, mapBodyPanel);
    if (!effect) co_return;
    effect->setSortingOrder(10000);
    if (node) effect->object().setWorldPosition(node->object().worldPosition());
    // The caller waits for a share of the effect, which plays on by itself: 0.3 of a 2 second
    // effect is 0.6 seconds, and a share of 0 adds no wait.
    co_await seconds(effect->duration() * share);
}

// --- How the map opens and closes

Routine MapSceneController::playDialog(std::vector<int> dialogIds) {
    constexpr double inGameDialogMaxShowDuration = 300;
    // The flag belongs to the run, so one skip silences its later dialogs too, including the one
    // on leaving the map.
    if (_inGameData->skipped_dialog || dialogIds.empty()) co_return;
    auto& dialogs = PopupQueueController::GetInstance();
    auto run = _inGameData; // may outlive this scene
    auto listener = dialogs.skipped.add(this, [run](int) { run->skipped_dialog = true; });
    co_await DialogPopup::PlayDialog(DialogData::withIds(dialogIds), true, inGameDialogMaxShowDuration);
    // Taken off again, so that skipping some later dialog doesn't mark this run.
    dialogs.skipped.remove(listener);
}

Routine MapSceneController::playStartTransistion() {
    auto* here = districtNode(_inGameData->currentDistrictId);
    // Hidden until the effect on its district has played for 0.3 of its length, so the figure
    // seems to arrive with it.
    if (_hero2d_trans) _hero2d_trans->setActive(false);
    mapCamera->size = canvasSize.y;
    zoomTo(1, 1);
    start(playEffect("GFX0063", 0));
    co_await seconds(1);
    SoundZManager::Play("#sfx_022");
    co_await playEffect("GFX0165", 0.3f, here);
    if (_hero2d_trans) _hero2d_trans->setActive(true);
    co_await seconds(0.9);
    SoundZManager::Play("#sfx_023");
    co_await playEffect("GFX0057", 0.8f);
    enableInput(true);
    co_await playDialog(_inGameData->map->enterMap_DialogDataList);
}

Routine MapSceneController::playStartTransition_NotFirstTime() {
    {
        // The inner block ends the cover's life after 0.2 seconds, before input is allowed and a
        // walk can begin.
        LoadingCover cover({.opaqueBG = true, .runFadeInTweening = false});
        co_await seconds(0.2);
    }
    enableInput(true);
    // Auto mode must be on in the run and allowed by the settings; the run's own flag isn't
    // enough.
    if (!_inGameData->autoMode || !LocalSettingData::current()->enableAutoMode) co_return;
    startAutoMode();
}

Routine MapSceneController::playEndTransistion() {
    co_await seconds(0.2);
    co_await playDialog(_inGameData->map->leaveMap_DialogDataList);
    SoundZManager::Play("#sfx_032");
    co_await playEffect("GFX0035", 0.5f);
    SoundZManager::Play("#sfx_022");
    co_await playEffect("GFX0165", 0.3f, districtNode(_inGameData->currentDistrictId));
    if (_hero2d_trans) _hero2d_trans->setActive(false);
    co_await seconds(1.4);
    // The lobby has to wait for this flag however long the effects took. If it was set during
    // them, nothing more holds up the change of scene.
    co_await until([this] { return _gameEndApiSuccess; });
    Loading::LoadScene("LobbyScene", {.opaqueBG = true});
}

// The first maps say where to go.
Routine MapSceneController::showTutoDialogOrArrow() {
    struct Hint {
        int map_id, districtId;
        glm::vec2 finger;
    };
    constexpr Hint hints[] = {{362, 3, {345, 260}}, {362, 8, {355, 237}}, {362, 13, {356, 255}},
                              {363, 3, {350, 256}}, {363, 8, {355, 250}}, {364, 3, {368, -134}}};
    if (Tuto_Data::current()->IsFinishedTutor(Tuto_Step::Finished_STAGE_BATTLE)) co_return;
    for (auto& hint : hints) {
        // Compared afresh for each entry, also after a guide has ended. If the party has gone from
        // district 3 to 8 of map 362 by then, the same call shows the hint for 8.
        if (hint.map_id != _inGameData->map->map_id || hint.districtId != _inGameData->currentDistrictId) continue;
        auto phase = fmt::format("{}_{}", hint.map_id, hint.districtId);
        // Only this first hint has a dialog to wait for, so the finger doesn't point while it is
        // being read.
        if (phase == "362_3") co_await Tuto_DialogHelper::WaitForDialogDone(phase);
        Guide guide(GuideMark{.tag = phase, .finger = {hint.finger}, .cover = false});
        // The guide is a local of this round, so it has to be awaited here, or its mark would
        // vanish at once.
        co_await guide.ended();
    }
}
