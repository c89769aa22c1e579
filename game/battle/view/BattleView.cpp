/*
 * Turns the events of a running battle into pictures, sound and camera moves by driving the board,
 * the units, the camera and the HUD together. openBattle builds these parts and has to run first,
 * since the other methods reach through them. Most events are coroutines: the caller waits as long
 * as the returned Routine runs, while what is handed to start runs on beside it. Figures come from
 * the mission's data, and refresh brings the display back in line with them after changes were
 * shown one by one. What skills change is captured when a Routine is made and played when it runs.
 */
#include "game/battle/view/BattleView.h"

#include "engine/anim/ParticleSystem.h"
#include "engine/anim/Tween.h"
#include "engine/scene/World.h"
#include "engine/text/TextStore.h"
#include "game/battle/flow/GameController.h"
#include "game/battle/flow/GameStates.h"
#include "game/battle/view/BattleScene.h"
#include "game/battle/view/hud/BattlePopups.h"
#include "game/core/NumberText.h"
#include "game/core/Texts.h"
#include "game/model/Tuto_Data.h"
#include "game/model/User.h"
#include "game/net/UIAtlasManager.h"
#include "game/purchases/CrystalPopup.h"
#include "game/purchases/SpecialOfferZManager.h"
#include "game/ui/BackGroundZManager.h"
#include "game/ui/DialogPopup.h"
#include "game/ui/Loading.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/SoundZManager.h"
#include "game/ui/UIRoot.h"

#include <fmt/format.h>

#include <ranges>

COMPONENT(BattleView)

namespace {
constexpr float enemyView = 308; // how far the camera goes up so that the enemies stand in the middle

// A reward without an item type counts as a hero. Heroes and chips are graded by display, stones
// by display_priority: up to 4 gives the plain stone, 5 the silver one and 6 or more the gold one.
// Other items share one picture.
std::string_view pictureOf(const ShownReward& reward) {
    constexpr std::string_view coins[] = {"reward_chip", "reward_chip_silver", "reward_chip_gold"};
    constexpr std::string_view heroes[] = {"reward_hero", "reward_hero_silver", "reward_hero_gold"};
    // The clamp keeps the index inside the three-element arrays: -1 becomes 0 and 7 becomes 2.
    auto grade = static_cast<std::size_t>(std::clamp(reward.display, 0, 2));
    if (!reward.itemType) return heroes[grade];
    if (reward.itemType == Item::ItemType::Chip) return coins[grade];
    if (reward.itemType != Item::ItemType::Stone) return "reward_item";
    return reward.display_priority <= 4   ? "reward_stone"
           : reward.display_priority == 5 ? "reward_stone_silver"
                                          : "reward_stone_gold";
}
} // namespace

// Reads through _game, which is null until openBattle has set it, so nothing that needs the
// mission's data may run earlier.
InGameData& BattleView::run() const {
    return _game->inGameData;
}

// --- The battle opens

Routine BattleView::openBattle(Opening opening) {
    // The controller sits on the same object as this view. From here on run() can be used, which
    // the parts built below may need.
    _game = object().component<GameController>();
    auto& background = object().addChild("Main Camera").add<Camera>();
    background.depth = -10;
    background.layers = 1u << static_cast<int>(RenderLayer::Default);
    auto& scenery = BackGroundZManager::GetInstance();
    scenery.SetCamera(background);
    scenery.changeBackground(BGTag::BattleMap);
    // There may be no current background, and then land is null and the planet's picture is left
    // out.
    auto* land = scenery.CurrentBackground() ? scenery.CurrentBackground()->componentBelow<Sprite>() : nullptr;
    // The atlas manager is tried first, under the name with "#" before it. If it returns false,
    // the picture comes from the "planets" sheet. An empty key leaves the background as it is.
    if (auto& planet = opening.field->layout.planetAssetKey; land && !planet.empty())
        if (!UIAtlasManager::SetSprite("#" + planet, *land)) land->setSprite("planets", planet);
    Object& air = background.object().addChild("Air"); // leaves, flakes or sparks before the scenery
    air.add<Panel>().setSortingOrder(1);
    // Zone types 1 to 7 map to GFX0158 to GFX0164: type 3 gives 157 + 3 = 160, padded to
    // "GFX0160". Other types get no effect in the air.
    if (int type = opening.field->zone.type; type >= 1 && type <= 7)
        FXLManager::playGFX(fmt::format("GFX{:04}", 157 + type), &air);

    // The order matters: the display takes the board's camera, and the characters and the HUD's
    // setup receive this whole view, so the parts they can ask it for are made before.
    _board = &object().addChild("Board").add<BoardView>();
    _board->build(opening.field, _game->board(), _game->traps(), _game->input(), opening.keyCoor);
    // This may fire at any time, because panToEnemies returns at once if the camera is home
    // already.
    _board->touchedFromAfar.add([this] { panToEnemies(false); });
    _ui = &object().addChild("Display").add<UIController>();
    _ui->init(_board->camera());
    _hud = &PoolHelper::Spawn<HUD>(PoolType::UI, "BattleHUD", &UIRoot::GetInstance().scene());
    _characters = &object().addChild("Characters").add<CharacterController>();
    _characters->spawnCharacters(*this, opening.storyMode);
    _hud->setupUI(*this);

    auto& sound = SoundZManager::GetInstance();
    // Music that is playing already, for instance from the battle before, goes on and isn't
    // started again.
    if (!sound.checkIfBGMIsPlaying(opening.music)) SoundZManager::PlayBGM(opening.music);
    // One frame passes under the loading screen, so that the new parts have had their first frame
    // before they are uncovered.
    co_await nextFrame();
    Loading::Hide();
}

Returning<bool> BattleView::showDialog(std::vector<int> dialogIds) {
    // The result is true if a skip was reported while the dialog ran. The number that comes with
    // the report is ignored.
    auto heard = std::make_shared<bool>(false); // a story may be cut off with its scene, and skipped after that
    auto listener = PopupQueueController::GetInstance().skipped.add([heard](int) { *heard = true; });
    co_await DialogPopup::PlayDialog(DialogData::withIds(dialogIds));
    PopupQueueController::GetInstance().skipped.remove(listener);
    co_return *heard;
}

Routine BattleView::announceMission() {
    return _ui->showBanner(localised(run().map->name), "#sfx_023", "GFX0057");
}
Routine BattleView::announceChest() {
    return _ui->showBanner(localised("[[common_battle_chest]]"), "#sfx_023", "GFX0229");
}
Routine BattleView::announceBoss() {
    return _ui->showBanner(localised("[[common_battle_boss]]"), "#sfx_033", "GFX0058");
}

// --- Input

void BattleView::enableInput(bool board, bool widgets) {
    if (!_hud) return; // before the battle opens nothing takes input
    _hud->enableInput(widgets);
    if (board && widgets) refresh(); // the player decides by what he sees
    // The way back has no conditions in panToEnemies, so closing the board brings the camera home
    // even in auto mode or fever.
    if (!board && _panned) panToEnemies(false);
}

void BattleView::resetSkillTimer() {
    _hud->diceTimer->stopTimer();
    _hud->diceTimer->resetTimer();
}

void BattleView::panToEnemies(bool panned) {
    // Asking for the present state does nothing, so callers needn't check and no tween is started
    // twice.
    if (panned == _panned) return;
    // Just the way up is refused: in auto mode, in fever, or while the game can't be paused.
    // Returning must work at all times, or the camera could be stuck above the board.
    if (panned && (run().autoMode || run().feverMode || !_game->canPause())) return;
    _panned = panned;
    if (panned) _game->input().stopTouching(); // he may hold a die, which would roll after the camera
    _board->setTouchable(!panned);
    _ui->setColorLayerEnabled(panned, 0.2f);
    _ui->moveCameraTo({0, panned ? enemyView : 0}, 0.3f);
    _characters->updateEnemiesArrowEnabled(panned);
}

// --- The board

Routine BattleView::trapStrike(TrapStrike strike) {
    // Both values are taken out first, because the strike is moved into the board's routine on the
    // next step and mustn't be read after that.
    auto poisoned = strike.newlyPoison;
    std::int64_t damage = strike.damage;
    co_await _board->strike(std::move(strike));
    for (auto& cell : poisoned) { // a drop flies from each cell to the team
        auto* drop = FXLManager::playGFX("GFX0265", &_hud->object());
        if (!drop) continue;
        drop->object().setWorldPosition(_ui->fromBoardToUI(_board->placeOf(cell)));
        // Each flight is awaited, so the drops go one after another: three cells take about 3 ×
        // (0.8 + 0.2) = 3 seconds.
        co_await moveWorldTo(drop->object(), _hud->trapAnchor(), 0.8f);
        drop->stopAndDespawnFX();
        if (auto* splash = FXLManager::playGFX("GFX0264", &_hud->object()))
            splash->object().setWorldPosition(_hud->trapAnchor());
        co_await seconds(0.2);
    }
    // The HUD shows the new trap state when the drops have arrived, not when the cells were
    // struck.
    _hud->updateTrapState();
    if (damage <= 0) co_return;
    co_await showTeamLoss(damage);
    co_await seconds(0.4); // to read it, before hearts that clear take its place
}

// Starts the many small reactions to a cleared block side by side and waits for none of them. The
// block is owned by this coroutine, and its members are moved out one by one, so whatever reads a
// member must come before the line that moves it.
Routine BattleView::blockCleared(ClearedBlock block) {
    glm::vec3 middle(0);
    // Each die adds its share of the average: places at x = 0, 1 and 2 give 1. The dice are read
    // here because they are moved away at the end.
    for (auto& die : block.dice) middle += _board->placeOf(die.coordinate) / static_cast<float>(block.dice.size());
    auto place = _ui->fromBoardToUI(middle);
    _hud->comboUp(block.block.blockSize);
    BlockSize::show(_hud->object(), place, block.block.blockSize);
    start(showAttackValues(std::move(block.attackValues)));
    if (block.heal > 0) start(_hud->updateHpBar(block.heal));
    if (!block.answers.empty()) start(_game->play(std::move(block.answers)));
    _hud->playHeroCDUpFx();
    refreshSkillCharges();
    if (block.inFever)
        if (auto* burst = FXLManager::playGFX("GFX0193", &_hud->object())) burst->object().setWorldPosition(place);
    start(_board->destroy(std::move(block.dice), block.block.blockSize)); // runs on beside the next blocks
    // In fever there is no pause, so the next block can follow at once.
    if (!block.inFever) co_await seconds(0.2);
}

Routine BattleView::chestOpened(Dice chest, std::vector<ShownReward> rewards) {
    // Converts the chest's cell into a place on the display, raised by height on the board. It is
    // worked out anew at each call, since the camera has moved between the two uses.
    auto place = [&](float height = 0) {
        return _ui->fromBoardToUI(_board->placeOf(chest.coordinate) + glm::vec3(0, height, 0));
    };
    constexpr float way = 1, back = 0.2f;
    _ui->cameraZoomTo(0.5f, way);
    _ui->moveCameraTo(place(), way);
    // The zoom and the move run together for the same time, so one wait covers both, and the lid
    // opens when the camera has arrived.
    co_await seconds(way);
    co_await _board->openChest(chest);
    co_await gainRewards(std::move(rewards), place(1.4f), true); // out of the open lid
    co_await _board->closeChest(chest);
    _ui->resetCamera(back);
    co_await seconds(back);
}

// --- The fight

Routine BattleView::showAttackValues(AttackValues values) {
    bool changed = false;
    // The |= calls the update for each hero, whereas || would stop updating after the first
    // change.
    for (auto& [hero, value] : values) changed |= _characters->heroOf(*hero).updateAttackValueLabel(value);
    // The wait is there to let the new values be seen. If no label changed, no time is lost.
    if (changed) co_await seconds(0.3);
}

void BattleView::speak(std::string_view lines) { // one of them
    std::vector<std::string> names;
    // The names are separated by single spaces. An empty list yields no names, and then nothing is
    // played.
    for (auto name : std::views::split(lines, ' ')) names.emplace_back(name.begin(), name.end());
    if (!names.empty()) SoundZManager::Play("#" + world().service<Random>().pick(names));
}

Routine BattleView::heroesAttack(AttackRound round) {
    // The board sinks even if nobody attacks, so what follows finds it down in either case.
    co_await _board->sink(true);
    // A round without attacks ends here: the combo is hidden and neither banner nor attack is
    // shown.
    if (round.attacks.empty()) {
        _hud->hideCombo();
        co_return;
    }
    if (round.isFullStrike) {
        speak(run().leaderHero()->soundAssetBundleInfo_fullStrike_VO_List_sep_by_space);
        co_await _ui->showBanner(localised("[[common_full_strike]]"), "#sfx_031");
    }
    // On a full strike the combo stays visible until the banner has passed. The round is moved on
    // the next step, so isFullStrike is read before.
    _hud->hideCombo();
    co_await _characters->runHeroesNormalAttackPeriod(std::move(round));
    start(_hud->updateTopBarUI(true));
}

Routine BattleView::enemiesTurn() {
    // The countdowns change before the wait, so the player sees them while the board goes down.
    _characters->updateEnemiesCountDown();
    co_await _board->sink(true);
}

Routine BattleView::enemySkill(Routine skill, bool beforeFirstTurn) {
    // The skill was handed over as a Routine that hasn't run yet, so the board can go down before
    // it begins.
    co_await _board->sink(true);
    co_await std::move(skill);
    // Before the first turn the board has to come up again here. In the course of a turn,
    // turnReset raises it.
    if (beforeFirstTurn) co_await _board->sink(false);
}

Routine BattleView::enemiesAttack(AttackRound round) {
    if (!round.attacks.empty()) co_await _characters->runEnemiesNormalAttackPeriod(std::move(round));
}

void BattleView::heroActiveSkillStart(InGame_Hero& hero) {
    speak(hero.soundAssetBundleInfo_activeSkill_VO_List_sep_by_space);
    start(_hud->updateHeroActiveSkillCD(hero, hero.activeSkill_Current_CD));
}
// Clears the dark layer and the camera position that a skill may have left, then shows the data as
// it stands after the skill.
void BattleView::heroActiveSkillDone() {
    _ui->setColorLayerEnabled(false, 0.2f);
    _ui->resetCamera(0.2f);
    refresh();
}

Routine BattleView::heroActiveSkillTrigger(InGame_Hero& hero, SkillEffectOutput output) {
    return _characters->heroActiveSkillTrigger(hero, std::move(output));
}
Routine BattleView::enemySkillTrigger(InGame_Enemy& enemy, SkillEffectOutput output,
                                      const CompleteEnemySkillData& skill) {
    // Both routines are made now and played later. updateGlobalEffectInfo copies the effects at
    // this moment, so a later skill can't change what this one shows.
    return playEnemySkill(_characters->enemySkillTrigger(enemy, std::move(output), skill.skillName, skill.asset_key,
                                                         skill.soundAssetBundleInfo_activeSkill),
                          updateGlobalEffectInfo());
}

Routine BattleView::playEnemySkill(Routine skill, Routine globalEffects) {
    // The effects' display follows the skill's own show, and the half second keeps the next event
    // from covering it. Both routines are parameters by value, so this coroutine keeps them alive
    // until they have run.
    co_await std::move(skill);
    co_await std::move(globalEffects);
    co_await seconds(0.5);
}

// --- The round ends

Routine BattleView::stateDamage(AttackRound round, bool) {
    // The second argument, which tells the side, isn't used: the round alone is passed on.
    return _characters->runCharacterStateDamagedPeriod(std::move(round));
}

void BattleView::refreshSkillCharges() {
    for (auto& hero : run().inGameHeroList) start(_hud->updateHeroActiveSkillCD(*hero, hero->activeSkill_Current_CD));
}

void BattleView::refresh() {
    // The team shares one HP bar, and the leader's figures stand for it. A leader has to be
    // present.
    auto* leader = run().leaderHero();
    // The routines started from here run side by side and aren't awaited, so refresh returns while
    // bars may still be moving. Callers that want the change to be seen add their own pause.
    start(_hud->updateTopBarUI(true));
    start(_hud->updateHpBarMaxAndCurrent(leader->maxHp(), leader->currentHp()));
    _hud->updateGlobalEffects(run().globalSkillEffectData, run().globalAuraEffectData);
    _hud->updateTrapState();
    _hud->showAutoMode();
    refreshSkillCharges();
    for (auto& hero : run().inGameHeroList) {
        start(_hud->updateHeroActiveSkillSealCD(*hero, hero->maxSkillSealTurn_ActiveSkill()));
        start(showStates(*hero, hero->stateList));
    }
    for (auto* enemy : _characters->enemies()) {
        auto& record = enemy->enemy();
        start(showStates(record, record.stateList));
        start(showShields(record, shieldInfos(record)));
        enemy->info().updateCountDownUI(record.current_CD);
        start(enemy->info().updateHpBarMaxAndCurrent(record.maxHp(), record.currentHp()));
        // This routine is started on the enemy itself, unlike the others here, which are started
        // on this view.
        enemy->start(enemy->tryDestroy());
    }
}

Routine BattleView::effectsCountedDown() {
    refresh();
    co_await seconds(0.2);
}

Routine BattleView::turnReset() {
    _hud->hideCombo();
    _hud->diceTimer->resetTimer();
    for (auto* hero : _characters->heroes()) hero->fadeOutAttackValueLabel();
    refresh();
    _ui->setColorLayerEnabled(false, 0.2f);
    _ui->resetCamera(0.2f);
    // Raising the board comes last and is awaited, so the routine doesn't end before the board is
    // up.
    co_await _board->sink(false);
}

// --- The battle is over

Routine BattleView::gainRewards(std::vector<ShownReward> rewards, glm::vec3 from, bool forChest) {
    // Rewards take off 0.1 seconds apart and fly for about 0.2 + 0.2 + 0.5 + 0.6 = 1.5 seconds.
    // With five of them the first lands at about 1.5 seconds and the last at about 1.9.
    std::vector<RoutineHandle> flying;
    for (auto& reward : rewards) {
        flying.push_back(start(flyReward(reward, from, forChest)));
        co_await seconds(0.1);
    }
    // Without rewards there is no first flight to wait for, and front() on an empty vector is
    // undefined.
    if (flying.empty()) co_return;
    co_await flying.front();
    co_await _hud->updateTopBarUI(true); // counts up while the others arrive
    // The caller may go on when the last one has landed, not just when the bar has finished
    // counting.
    for (auto& reward : flying) co_await reward;
}

Routine BattleView::flyReward(ShownReward reward, glm::vec3 from, bool forChest) {
    // The node comes from a pool and may have flown before, so its picture, alpha, trail, place
    // and scale are set anew. The Ref holds on to it across the waits.
    Ref<Object> node = PoolHelper::QuickSpawn(PoolType::UI, "RewardFlight", &_hud->object());
    auto* picture = node->componentBelow<Sprite>();
    picture->setSprite("ui", pictureOf(reward));
    // An earlier flight left the picture faded to 0, so without this a reused one would be
    // invisible.
    picture->setAlpha(1);
    auto& trail = node->componentBelow<ParticleSystem>()->object();
    trail.setActive(false);
    node->setWorldPosition(from);
    node->setScale(forChest ? 1.2f : 0.9f);
    if (!forChest) { // several from one place lie side by side
        // A turn is about 6.28 radians, so the reward is shifted by 50 units in a random
        // direction: an angle of 0 gives (50, 0).
        float angle = world().service<Random>().unit() * 6.28f;
        node->setPosition(node->position() + glm::vec3(std::cos(angle) * 50, std::sin(angle) * 50, 0));
    }
    SoundZManager::Play("#sfx_025");
    co_await moveBy(*node, {0, 50, 0}, 0.2f);
    co_await moveBy(*node, {0, -50, 0}, 0.2f);
    co_await seconds(0.5);
    SoundZManager::Play("#sfx_026");
    trail.setActive(forChest);
    // The fade isn't awaited. It takes the same 0.6 seconds as the flight below, so the picture is
    // gone on arrival, when the node goes back to the pool.
    fadeTo(*picture, 0, 0.6f).ease(Ease::InQuad);
    co_await moveWorldTo(*node, rewardAnchor(), 0.6f);
    PoolHelper::QuickDespawn(PoolType::UI, node);
}

Routine BattleView::battleWon(std::vector<ShownReward> rewards) {
    for (auto* hero : _characters->heroes()) {
        hero->skeleton().setAnimation("win00", true);
        hero->fadeOutAttackValueLabel(); // the enemy fell before it could strike
    }
    // The rewards rise from one fixed place, P_3, wherever the last enemy stood. flyReward then
    // spreads them around it.
    auto middle = CharacterController::getSpawnPosition(false, InGame_Character::General_Pos::P_3);
    co_await gainRewards(std::move(rewards), _ui->fromFieldToUI({middle, 0}));
    co_await seconds(0.4);
}

Routine BattleView::missionWon() {
    resetSkillTimer();
    _ui->setColorLayerEnabled(true, 0.3f);
    co_await _ui->showBanner(localised("[[common_battle_won]]"), "#sfx_032", "GFX0273", 2, UIController::aboveHeroes);
}

Routine BattleView::heroesDefeated() {
    resetSkillTimer();
    _hud->showAutoMode();
    _ui->setColorLayerEnabled(true, 0.3f);
    // The false plays the fall once, without repeating. revived sets the idle animation again if
    // the player goes on.
    for (auto* hero : _characters->heroes()) hero->skeleton().setAnimation("die00", false);
    SoundZManager::Play("#sfx_037");
    FXLManager::playGFX("GFX0020", &_hud->object());
    co_await seconds(1.5);
}

Returning<bool> BattleView::offerContinue(int credits, Reward atStake) {
    // The special offer comes before the question, and just when going on has a price and the
    // tutorial step is finished.
    if (credits > 0 && Tuto_Data::current()->IsFinishedTutor(Tuto_Step::Finished_STAGE_BATTLE)) {
        auto& offers = SpecialOfferZManager::GetInstance();
        offers.updateStats("battleGameOverCount");
        co_await offers.showSpecialOfferPopupCoroutine(SpecialOfferType::GameOver);
    }
    auto& popup = PopupZManager::Create<GameQuitPopupController>("GameQuitPopup");
    // A free revival needs no choice, so it gets the popup with one button. With a price the
    // player can also decline.
    popup.popupName = credits > 0 ? PopupName::POPUP_GENERAL_CONFIRM : PopupName::POPUP_GENERAL_OK;
    popup.setTitle("[[common_battle_lost]]");
    popup.setDescription(
        credits > 0 ? filled(localised("[[popup_game_over]]"), {grouped(credits), grouped(User::current()->credit)})
                    : "[[popup_game_over_free]]");
    // Both buttons get the same text, since the kind of popup decides which of them is used.
    for (auto& label : {popup.centerButtonText, popup.rightButtonText})
        label->setText(localised("[[common_confirm_relive]]"));
    popup.leftButtonText->setText(localised("[[common_giveup_mission]]"));
    popup.gainedReward = std::move(atStake);
    PopupButton answer = co_await PopupZManager::ShowOnce(popup);
    // At a price of 0 the answer is true whatever was pressed. Otherwise just the right button
    // means yes. Nothing is paid here, nor is it checked whether the credit suffices.
    co_return credits == 0 || answer == PopupButton::RIGHT;
}

Returning<bool> BattleView::offerCredits(int price) {
    std::string question = filled(localised("[[popup_buy_zephra]]"), {grouped(price)});
    // The credit is read again after each sale: with a price of 100 and 30 in hand, buying 50
    // leaves 80, so the question comes back. Whoever has enough from the start sees no popup.
    while (User::current()->credit < price) {
        auto answer =
            co_await GeneralPopupController::Choose(question, "[[common_giveup_mission]]", "[[common_ok_button]]");
        if (answer != PopupButton::RIGHT) co_return false;
        co_await sellCrystals(price, "[[shop_stand_up_again]]");
    }
    co_return true;
}

Routine BattleView::revived() {
    SoundZManager::Play("#sfx_036");
    for (auto* hero : _characters->heroes()) {
        hero->skeleton().setAnimation("idle00", true);
        hero->playGFX("GFX0224");
    }
    // Brings the HP bar, states and charges up to the data after the revival, as heroesDefeated
    // left them alone.
    refresh();
    _ui->setColorLayerEnabled(false, 0.3f);
    co_await seconds(0.5);
}

Returning<LoseAdviceChoice> BattleView::adviseAfterDefeat() {
    auto& popup = PopupZManager::Create<EndGameOptionPopupController>("EndGameOptionPopup");
    // Closing the popup without a pick then counts as no choice.
    popup.choice = LoseAdviceChoice::None;
    popup.showPicture(run().map->gameOverAssetKey);
    // The popup may be destroyed during the wait, which would leave the plain reference dangling.
    // The Ref can be tested afterwards.
    Ref shown = &popup;
    co_await PopupZManager::ShowOnce(popup);
    co_return shown ? shown->choice : LoseAdviceChoice::None; // none if the game is about to start anew
}

Routine BattleView::showError(std::string text, bool noNetwork) {
    // A given text wins, even if noNetwork is set. Without one, the flag picks between the two
    // general messages.
    co_await GeneralPopupController::Tell(!text.empty() ? text
                                          : noNetwork   ? "[[popup_connection_time_out]]"
                                                        : "[[popup_try_again_later]]");
}

std::shared_ptr<void> BattleView::coverScreen() {
    // The caller owns the cover and ends it by dropping the pointer. Null is a normal answer and
    // means that an open popup has to stay reachable; one that is closing doesn't count.
    auto* popup = PopupZManager::getLatestPopup();
    bool asks = popup && popup->popStatus() != PopupState::CLOSING; // what the server had to say can be answered
    return asks ? nullptr : std::make_shared<LoadingCover>();
}

void BattleView::leaveBattle(Next next) {
    auto& scene = BattleScene::GetInstance();
    // Anything but Next::Battle ends the mission.
    if (next == Next::Battle)
        scene.nextBattle();
    else
        scene.leave();
}

// --- What skills have changed

Routine BattleView::skillDamage(std::vector<MakeDamageData> damages) {
    return _characters->runSkillDamagedPeriod(std::move(damages));
}

// Starts all routines together but waits for the first alone, so that one sets the length: with
// 0.3 and 0.8 seconds it returns after 0.3, while the second may still run. An empty group ends at
// once.
Routine BattleView::group(std::vector<Routine> routines) {
    std::vector<RoutineHandle> running;
    for (auto& routine : routines) running.push_back(start(std::move(routine)));
    if (!running.empty()) co_await running.front();
}

// Plays an effect on all the characters at the same moment. Each call returns a length, and the
// one from the last call is waited for; an empty list gives 0. The list and the callable are held
// by value, since the routine may run long after the caller has returned.
template <class Play> Routine BattleView::playOnAll(std::vector<InGame_Character*> characters, Play play) {
    float wait = 0;
    for (auto* character : characters) wait = play(_characters->unitOf(*character));
    co_await seconds(wait);
}

Routine BattleView::doIconFlash(InGame_Character& character) {
    if (auto* hero = character.asHero()) co_await _characters->playLeaderSkillFx(*hero);
}

Routine BattleView::updateCharacterStateDisplay(InGame_Character& character) {
    // This is no coroutine, so it runs when it is called and copies the state list into the
    // routine it returns. With a co_await or co_return here, the list would be read later, when it
    // may have changed.
    return showStates(character, character.stateList);
}
Routine BattleView::showStates(InGame_Character& character, std::vector<State> states) {
    _characters->unitOf(character).updateStateFx(states);
    if (auto* hero = character.asHero())
        _hud->updateHeroState(*hero, states);
    else
        _characters->enemyOf(*character.asEnemy()).info().updateStateUI(states);
    // Nothing is awaited, but this makes the function a coroutine, so its body waits until the
    // routine is run.
    co_return;
}

Routine BattleView::updatEnemyeShieldDisplay(InGame_Character& character) {
    // The shields are worked out now and shown later. Heroes have no such display and get an empty
    // Routine.
    if (auto* enemy = character.asEnemy()) return showShields(*enemy, shieldInfos(*enemy));
    return {};
}
Routine BattleView::showShields(InGame_Enemy& enemy, std::vector<ShieldInfo> shields) {
    _characters->enemyOf(enemy).info().updateShieldUI(std::move(shields));
    co_return;
}

Routine BattleView::playCharacterStateInFx(std::vector<InGame_Character*> characters, State::StateType type) {
    // The type is captured by value, because the lambda is called after this function has
    // returned. The same holds for the captures below.
    return playOnAll(std::move(characters), [type](BattleUnit& unit) { return unit.playStateInFx(type); });
}
Routine BattleView::playCharacterStateOutFx(std::vector<InGame_Character*> characters) {
    return playOnAll(std::move(characters), [](BattleUnit& unit) { return unit.playStateOutFX(); });
}
Routine BattleView::playCharacterActiveSkillEffectFX(std::vector<InGame_Character*> characters, Effect::EffectType type,
                                                     bool add) {
    return playOnAll(std::move(characters),
                     [type, add](BattleUnit& unit) { return unit.playActiveSkillEffectFX(type, add); });
}

Routine BattleView::updateHeroActiveSkillCD(InGame_Hero& hero, int targetValue) {
    return _hud->changeHeroActiveSkillCD(hero, targetValue);
}
Routine BattleView::updateHeroActiveSkillSealCD(InGame_Hero& hero, int turns) {
    return _hud->updateHeroActiveSkillSealCD(hero, turns);
}
Routine BattleView::updateCharacterHpBarMaxAndCurrent(InGame_Character& character, std::int64_t max, std::int64_t now) {
    // An enemy has a bar of its own, while a change to any hero goes to the team's bar.
    if (auto* enemy = character.asEnemy()) return showEnemyHp(_characters->enemyOf(*enemy), max, now);
    return _hud->updateHpBarMaxAndCurrent(max, now);
}
Routine BattleView::updateCharacterHpBarValue(InGame_Character& character, std::int64_t diff) {
    if (auto* enemy = character.asEnemy()) return showEnemyChange(_characters->enemyOf(*enemy), diff);
    // showTeamLoss takes the loss as a positive number: a diff of -120 becomes 120 there and is
    // turned back to -120 for the bar.
    return diff < 0 ? showTeamLoss(-diff) : _hud->updateHpBar(diff);
}
Routine BattleView::showTeamLoss(std::int64_t damage) { // that nobody dealt
    _hud->showChange(-damage);
    co_await _hud->updateHpBar(-damage);
}
// Whoever has fallen by now only loses: what healed it before may show after the blow that felled it.
Routine BattleView::showEnemyHp(Enemy& enemy, std::int64_t max, std::int64_t now) {
    // Life is checked when the routine runs, while max and now were fixed when it was made. If the
    // bar of a fallen enemy shows 50 and now says 300, it stays at 50.
    if (!enemy.enemy().alive()) now = std::min(now, enemy.info().currentHp());
    co_await enemy.info().updateHpBarMaxAndCurrent(max, now);
}
Routine BattleView::showEnemyChange(Enemy& enemy, std::int64_t diff) {
    // Healing that comes to show after the enemy has fallen is dropped, number and bar alike.
    // Losses still pass.
    if (diff > 0 && !enemy.enemy().alive()) co_return;
    if (diff < 0)
        enemy.showLoss(-diff);
    else if (diff > 0)
        enemy.showHealing(diff);
    co_await enemy.info().updateHpBarValue(diff);
}

Routine BattleView::updateGlobalEffectInfo() {
    // Both sets of effects are passed by value, so they are copied here and not when the routine
    // runs.
    return showGlobalEffects(run().globalSkillEffectData, run().globalAuraEffectData);
}
Routine BattleView::showGlobalEffects(InGameGlobalSkillEffectData effects, InGameGlobalAuraEffectData auras) {
    _hud->updateGlobalEffects(effects, auras);
    co_return;
}

Routine BattleView::enemyRevival(InGame_Enemy& enemy) {
    return _characters->enemyOf(enemy).revival();
}
