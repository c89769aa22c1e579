#include "game/battle/view/hud/HUD.h"

#include "engine/anim/Tween.h"
#include "engine/input/Input.h"
#include "engine/scene/World.h"
#include "engine/text/TextStore.h"
#include "game/battle/flow/GameController.h"
#include "game/battle/flow/GameStates.h"
#include "game/battle/view/BattleView.h"
#include "game/battle/view/hud/BattlePopups.h"
#include "game/battle/view/hud/DamageHudText.h"
#include "game/battle/view/hud/PausePopupController.h"
#include "game/core/InfoController.h"
#include "game/core/UserDefaultZManager.h"
#include "game/model/Tuto_Data.h"
#include "game/ui/OpenScreens.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/SoundZManager.h"
#include "game/ui/WidgetHelper.h"
#include "game/ui/widgets/WidgetEventZManager.h"

#include <fmt/format.h>

COMPONENT(HUD)

namespace {
constexpr int tutorialWithBattles = 128; // the step after which the player has all controls
}

void HUD::setupUI(BattleView& battle) {
    _battle = &battle;
    auto& run = battle.run();
    heroRow->setPosition({-CharacterController::teamShift(run), heroRow->position().y, 0});
    for (auto& hero : run.inGameHeroList) {
        auto& slot = heroInfoContainerList[static_cast<std::size_t>(hero->pos) - 1];
        auto* node = PoolHelper::Spawn<UI_HeroInfoNode>(PoolType::UI, "HeroInfoNode", slot);
        node->onUIHeroInfoNodeClick = [this](UI_HeroInfoNode& clicked) { showTriggerNode(clicked); };
        node->init(*hero);
        _heroInfoNodes.emplace_back(node);
    }
    heroActiveSkillTrigger->onTrigger = [this] { onSkillTriggerNodeClick(); };
    WidgetEventZManager::GetInstance().onClick.add(this, [this](Object& hit) { onClickAnywhere(hit); });
    menuButton->clicks.add(this, [this] { onMenuBtnClick(); });
    remainEnemyBtn->clicks.add(this, [this] {
        if (_inputEnabled) _battle->panToEnemies(!_battle->isPanned());
    });

    auto tutorial = InfoController::GetInstance().getInstanceInfo<Tuto_Data>();
    bool allControls = tutorial && tutorial->IsFinishedTutor(tutorialWithBattles);
    speedToggle->object().setActive(allControls);
    speedToggle->set(battle.game().inGameSpeed() > 1, false);
    speedToggle->changed.add(this, [this] { _battle->game().setInGameSpeed(speedToggle->value() ? 2 : 1); });
    showElementTips();

    comboContainer->resetCounter();
    _maxHp = run.leaderHero()->maxHp();
    _currentHp = run.leaderHero()->currentHp();
    showHitPoints();
    hpBar->setValue(_maxHp > 0 ? static_cast<float>(_currentHp) / static_cast<float>(_maxHp) : 0);
    for (auto& hero : run.inGameHeroList) {
        updateHeroState(*hero, hero->stateList);
        showReady(*hero, hero->activeSkill_Current_CD);
    }
    start(updateTopBarUI(false));
    updateGlobalEffects(run.globalSkillEffectData, run.globalAuraEffectData);
    updateTrapState();
    callEachFrame();
}

UI_HeroInfoNode& HUD::nodeOf(InGame_Hero& hero) const {
    return **std::ranges::find(_heroInfoNodes, &hero, [](auto& node) { return &node->hero(); });
}

void HUD::showElementTips() {
    elementTips->setActive(
        UserDefaultZManager::GetInstance().Load<bool>("InGame_ElementTips", FileType::GlobalDefault));
    closeUpEffects();
}

// --- The mission

Routine HUD::updateTopBarUI(bool tweening) {
    auto& run = _battle->run();
    battleValueLabel->setText(fmt::format("{} / {}", run.currentBattle(), run.totalBattles()));
    challenge->setActive(run.map->turn_limit >= 1 && run.turnRewardCount >= 0);
    int rewards = run.chipRewardCount + run.stoneRewardCount + run.heroRewardCount + run.coinsCount;
    int turns = std::max(0, run.turnRewardCount);
    if (!tweening) {
        chestValueLabel->setText(std::to_string(rewards));
        challengeValueLabel->setText(std::to_string(turns));
        co_return;
    }
    auto counting = start(WidgetHelper::updateLabelWithNewValue(challengeValueLabel, turns, 0.3f));
    co_await WidgetHelper::updateLabelWithNewValue(chestValueLabel, rewards, 0.3f);
    co_await counting;
}

void HUD::updateGlobalEffects(const InGameGlobalSkillEffectData& effects, const InGameGlobalAuraEffectData& auras) {
    for (std::size_t i = 0; i < globalEffectList.size(); ++i)
        globalEffectList[i]->update(static_cast<GlobalEffectDisplayType>(i), effects);
    for (auto [nodes, entries] : {std::pair(&heroBuffList, &auras.heroBuffEffectDict),
                                  {&heroNerfList, &auras.heroNerfEffectDict},
                                  {&enemyBuffList, &auras.enemyBuffEffectDict},
                                  {&enemyNerfList, &auras.enemyNerfEffectDict}})
        for (std::size_t i = 0; i < nodes->size(); ++i) {
            auto entry = entries->find(InGameGlobalAuraEffectData::kinds[i]);
            (*nodes)[i]->update(entry == entries->end() ? nullptr : &entry->second);
        }
    closeUpEffects();
}

void HUD::closeUpEffects() { // what is hidden leaves no gap, and many move closer so that they stay in their place
    auto place = [](Grid& icons, float room) {
        constexpr float width = 74;
        auto shown = std::ranges::count_if(icons.object().children(), [](auto& icon) { return icon->activeSelf(); });
        icons.cellSize.x = std::min(width, room / static_cast<float>(std::max<std::ptrdiff_t>(1, shown - 1)));
        icons.reposition();
    };
    place(*teamEffects, elementTips->activeSelf() ? 220 : 500);
    place(*enemyEffects, 148);
}

void HUD::updateTrapState() {
    trapStateEffectNode->updateStateEffectNodes(_battle->run().leaderHero()->team->trapStateList);
}

// --- The team

void HUD::showHitPoints() {
    hpValueLabel->setText(fmt::format("{}/{}", _currentHp, _maxHp));
}

Routine HUD::updateHpBarMaxAndCurrent(std::int64_t max, std::int64_t current) {
    auto& tweens = world().service<Tweens>();
    tweens.stop(&_currentHp);
    tweens.stop(hpBar.get());
    auto count = [this](std::int64_t HUD::* value, std::int64_t to) {
        change<std::int64_t>([this, value] { return this->*value; },
                             [this, value](std::int64_t shown) {
                                 this->*value = shown;
                                 showHitPoints();
                             },
                             to, 0.2f)
            .id(&_currentHp)
            .target(object());
    };
    count(&HUD::_maxHp, max);
    count(&HUD::_currentHp, current);
    co_await change<float>([this] { return hpBar->value(); }, [this](float value) { hpBar->setValue(value); },
                           max > 0 ? static_cast<float>(current) / static_cast<float>(max) : 0, 0.2f)
        .id(hpBar.get())
        .target(object());
}

Routine HUD::updateHpBar(std::int64_t change) {
    world().service<Tweens>().complete(&_currentHp);
    if (change > 0) {
        DamageHudText::showHealing(*hpBarHudAnchor, change);
        SoundZManager::Play("#sfx_036");
        FXLManager::playGFX("GFX0007", hpBarHudAnchor);
    }
    _currentHp = std::clamp<std::int64_t>(_currentHp + change, 0, _maxHp);
    showHitPoints();
    world().service<Tweens>().stop(hpBar.get());
    co_await ::change<float>([this] { return hpBar->value(); }, [this](float value) { hpBar->setValue(value); },
                             _maxHp > 0 ? static_cast<float>(_currentHp) / static_cast<float>(_maxHp) : 0, 0.1f)
        .id(hpBar.get())
        .target(object());
}

void HUD::updateHeroState(InGame_Hero& hero, const std::vector<State>& states) {
    if (&hero == _battle->run().leaderHero()) {
        int turns = 0;
        for (auto& state : states)
            if (state.stateType == State::Poison) turns = std::max(turns, state.duration);
        poisonSign->setActive(std::ranges::count(states, State::Poison, &State::stateType) > 0);
        poisonTurns->setText(turns > 0 ? std::to_string(turns) : "");
        closeUpEffects();
    }
    nodeOf(hero).updateStateUI(states);
}

Routine HUD::updateHeroActiveSkillCD(InGame_Hero& hero, int targetValue) {
    co_await nodeOf(hero).updateActiveSkillCD(targetValue, true);
    showReady(hero, targetValue);
    if (heroActiveSkillTrigger->hero() == &hero) heroActiveSkillTrigger->updateButton(mayTrigger(hero));
}

Routine HUD::changeHeroActiveSkillCD(InGame_Hero& hero, int targetValue) {
    auto& node = nodeOf(hero);
    if (targetValue != node.countDown() && node.skillIcon->active())
        FXLManager::playGFX(targetValue < node.countDown() ? "GFX0155" : "GFX0932", node.skillIcon);
    co_await updateHeroActiveSkillCD(hero, targetValue);
}

void HUD::showReady(InGame_Hero& hero, int countDown) {
    _battle->characters().heroOf(hero).showActiveSkillReady(hero.isActiveSkillAvailible && countDown < 1);
}

Routine HUD::updateHeroActiveSkillSealCD(InGame_Hero& hero, int turns) {
    return nodeOf(hero).updateSkillSealCD(turns > 0, turns, true);
}

void HUD::playHeroCDUpFx() {
    for (auto& node : _heroInfoNodes)
        if (node->skillIcon->active()) FXLManager::playGFX("GFX0155", node->skillIcon);
}

// --- Blocks

void HUD::comboUp(int blockSize) {
    constexpr std::pair<int, const char*> sounds[] = {
        {10, "#sfx_030"}, {6, "#sfx_029"}, {4, "#sfx_028"}, {0, "#sfx_027"}};
    for (auto& [from, sound] : sounds)
        if (blockSize >= from) SoundZManager::Play(sound);
    comboContainer->comboUp();
}

// --- Active skills

bool HUD::mayTrigger(InGame_Hero& hero) const {
    return hero.isActiveSkillAvailible && !hero.isInState(State::Stun) && hero.isActiveSkillCD_Ready() &&
           !hero.isInSkillSeal_ActiveSkill() && _battle->game().skills.checkIfHeroActiveSkillReady(hero);
}

void HUD::showTriggerNode(UI_HeroInfoNode& node) {
    auto* turn = dynamic_cast<TurnStart_GameState*>(_battle->game().gameState());
    auto& run = _battle->run();
    if (!_inputEnabled || !turn || !turn->waitsForPlayer() || run.autoMode || run.feverMode) return;
    if (heroActiveSkillTrigger->hero() == &node.hero()) return closeTriggerNode();
    heroActiveSkillTrigger->show(node.hero(), mayTrigger(node.hero()));
}

void HUD::closeTriggerNode() {
    heroActiveSkillTrigger->hide();
}

void HUD::onSkillTriggerNodeClick() {
    auto* shown = heroActiveSkillTrigger->hero();
    if (!shown || !mayTrigger(*shown)) return;
    auto& run = _battle->run();
    bool singleTarget = std::ranges::any_of(shown->activeSkillDataList, [](auto& rule) {
        return std::ranges::count(rule.targetFilterList, TargetFilter::FilterType::Single_Target, &TargetFilter::type) >
               0;
    });
    auto alive = run.allAlivesInGameEnemyList();
    if (singleTarget && std::ranges::none_of(alive, &InGame_Enemy::isTargeted)) {
        _battle->panToEnemies(true); // the player chooses whom it strikes
        return;
    }
    closeTriggerNode();
    for (auto& hero : run.inGameHeroList)
        if (hero.get() == shown) _battle->game().onActiveSkillTrigger(*hero);
}

// A tap elsewhere closes the skill.
void HUD::onClickAnywhere(const Object& hit) {
    bool onHero = std::ranges::any_of(_heroInfoNodes, [&](auto& node) { return hit.isBelow(node->object()); });
    bool onEnemy =
        std::ranges::any_of(_battle->characters().enemies(), [&](auto* enemy) { return hit.isBelow(enemy->object()); });
    if (!onHero && !onEnemy && !hit.isBelow(heroActiveSkillTrigger->object())) closeTriggerNode();
}

// --- The pause

void HUD::onFrame() {
    // Nothing lies over a close-up of the fighters.
    float wanted = _battle->ui().isCameraAtCentre() ? 1 : 0, step = static_cast<float>(world().clock.frameTime()) * 5;
    team->setAlpha(std::clamp(wanted, team->alpha() - step, team->alpha() + step));
    followFinger();
    if (!_inputEnabled || !world().service<Input>().wentDown(Key::Back) || somethingCovers()) return;
    if (heroActiveSkillTrigger->hero())
        closeTriggerNode();
    else
        onMenuBtnClick();
}

void HUD::followFinger() {
    for (auto& touch : world().service<Input>().touches()) // on the board, or on nothing
        if (touch.phase == Touch::Phase::Began && !touch.pressed) closeTriggerNode();
    _battle->board().timeLeft = diceTimer->timeLeft();
    bool letGo = _battle->game().input().endsSoon();
    if (letGo != std::exchange(_letGo, letGo)) diceTimer->runOut(letGo, static_cast<float>(InputController::idleTime));
}

void HUD::onMenuBtnClick() {
    if (_inputEnabled && !_paused && menuButton->active() && _battle->game().canPause()) start(pause());
}

Routine HUD::pause() {
    auto& game = _battle->game();
    _paused = true;
    game.setPaused(true);
    for (;;) {
        auto* popup = PopupZManager::Create<PausePopupController>("PausePopup");
        popup->fill(game);
        PopupButton answer = co_await PopupZManager::ShowOnce(*popup);
        if (answer != PopupButton::LEFT) break;
        auto* quit = PopupZManager::Create<GameQuitPopupController>("GameQuitPopup");
        quit->setTitle("[[popup_title]]");
        quit->setDescription("[[popup_quit_game_confirm]]");
        quit->rightButtonText->setText(localised("[[common_giveup_mission]]"));
        quit->gainedReward = _battle->run().getGainedReward(false);
        answer = co_await PopupZManager::ShowOnce(*quit);
        if (answer == PopupButton::RIGHT) co_return game.quitMission();
    }
    speedToggle->set(game.inGameSpeed() > 1, false);
    showElementTips();
    _paused = false;
    game.setPaused(false);
}
