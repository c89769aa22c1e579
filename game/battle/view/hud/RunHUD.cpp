/*
 * Shows the state of a run and lets the player open skills and the pause. showRun comes first: it
 * stores run and mission, makes a node for each hero and draws everything once; later calls update
 * single parts. Hit points are kept here as shown numbers, which tweens count towards the real
 * ones. Skills open through a hero's node and close on a tap elsewhere. Derived classes decide
 * through overrides when skills may open, and the frame handler passes their answer on to the
 * heroes.
 */
#include "game/battle/view/hud/RunHUD.h"

#include "engine/anim/Tween.h"
#include "engine/input/Input.h"
#include "engine/scene/World.h"
#include "engine/text/TextStore.h"
#include "game/battle/data/InGameData.h"
#include "game/battle/view/hud/BattlePopups.h"
#include "game/battle/view/hud/DamageHudText.h"
#include "game/battle/view/hud/PausePopupController.h"
#include "game/core/UserDefaultZManager.h"
#include "game/ui/FXLManager.h"
#include "game/ui/OpenScreens.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/SoundZManager.h"
#include "game/ui/WidgetHelper.h"
#include "game/ui/widgets/WidgetEventZManager.h"

#include <fmt/format.h>

COMPONENT(RunHUD)

void RunHUD::showRun(InGameData& run, MissionControl& mission) {
    _run = &run;
    _mission = &mission;
    for (auto& hero : run.inGameHeroList) {
        // Positions count from 1, slots from 0: position 1 goes to slot 0.
        auto& slot = heroInfoContainerList[static_cast<std::size_t>(hero->pos) - 1];
        auto& node = PoolHelper::Spawn<UI_HeroInfoNode>(PoolType::UI, "HeroInfoNode", slot);
        node.onUIHeroInfoNodeClick = [this](UI_HeroInfoNode& clicked) { showTriggerNode(clicked); };
        node.init(*hero);
        _heroInfoNodes.emplace_back(&node);
    }
    // Clicks that belong to the open skill are left alone; otherwise the click on its own button
    // would close it first.
    WidgetEventZManager::GetInstance().onClick.add(this, [this](Object& hit) {
        if (!keepsSkillOpen(hit)) closeTriggerNode();
    });
    menuButton->clicks.add(this, [this] { onMenuBtnClick(); });
    showElementTips();

    _maxHp = run.leaderHero()->maxHp();
    _currentHp = run.leaderHero()->currentHp();
    showHitPoints();
    hpBar->setValue(_maxHp > 0 ? static_cast<float>(_currentHp) / static_cast<float>(_maxHp) : 0);
    // A loop of its own, because updateHeroState looks the heroes up among the nodes, which have
    // to exist by now.
    for (auto& hero : run.inGameHeroList) {
        updateHeroState(*hero, hero->stateList);
        showReady(*hero, hero->activeSkill_Current_CD);
    }
    start(updateTopBarUI(false));
    updateGlobalEffects(run.globalSkillEffectData, run.globalAuraEffectData);
    updateTrapState();
    callEachFrame();
}

// For heroes that showRun has given a node. It compares addresses, so a copy of a hero would not
// be found.
UI_HeroInfoNode& RunHUD::nodeOf(InGame_Hero& hero) const {
    return **std::ranges::find(_heroInfoNodes, &hero, [](auto& node) { return &node->hero(); });
}

void RunHUD::showElementTips() {
    elementTips->setActive(
        UserDefaultZManager::GetInstance().Load<bool>("InGame_ElementTips", FileType::GlobalDefault));
    // The tips take room from the team's signs, so these have to be laid out again.
    arrangeEffects();
}

// --- The mission

Routine RunHUD::updateTopBarUI(bool tweening) {
    auto& run = *_run;
    battleValueLabel->setText(fmt::format("{} / {}", run.currentBattle(), run.totalBattles()));
    challenge->setActive(run.map->turn_limit >= 1 && run.turnRewardCount >= 0);
    int rewards = run.chipRewardCount + run.stoneRewardCount + run.heroRewardCount + run.coinsCount;
    // A negative count hides the sign above and must not show up as a number here.
    int turns = std::max(0, run.turnRewardCount);
    if (!tweening) {
        chestValueLabel->setText(std::to_string(rewards));
        challengeValueLabel->setText(std::to_string(turns));
        co_return;
    }
    // Both numbers count at the same time: the first is started, the second awaited, and then the
    // first. Awaiting them in turn would take 0.6 s instead of 0.3.
    auto counting = start(WidgetHelper::updateLabelWithNewValue(challengeValueLabel, turns, 0.3f));
    co_await WidgetHelper::updateLabelWithNewValue(chestValueLabel, rewards, 0.3f);
    co_await counting;
}

void RunHUD::updateGlobalEffects(const InGameGlobalSkillEffectData& effects, const InGameGlobalAuraEffectData& auras) {
    for (std::size_t i = 0; i < globalEffectList.size(); ++i)
        globalEffectList[i]->update(static_cast<GlobalEffectDisplayType>(i), effects);
    // The sign at index i stands for the kind at index i, so the order of the nodes has to match
    // kinds. A kind without an entry gets null.
    for (auto [nodes, entries] : {std::pair(&heroBuffList, &auras.heroBuffEffectDict),
                                  {&heroNerfList, &auras.heroNerfEffectDict},
                                  {&enemyBuffList, &auras.enemyBuffEffectDict},
                                  {&enemyNerfList, &auras.enemyNerfEffectDict}})
        for (std::size_t i = 0; i < nodes->size(); ++i) {
            auto entry = entries->find(InGameGlobalAuraEffectData::kinds[i]);
            (*nodes)[i]->update(entry == entries->end() ? nullptr : &entry->second);
        }
    arrangeEffects();
}

// What is hidden leaves no gap. The signs lie side by side, and many of them in two rows.
void RunHUD::arrangeEffects() {
    auto arrange = [](Grid& signs, float room) {
        constexpr float width = 74, leastInOneRow = 0.8f, mostInTwoRows = 0.68f;
        auto shown = static_cast<int>(
            std::ranges::count_if(signs.object().children(), [](auto& sign) { return sign->activeSelf(); }));
        auto scaleFor = [=](int inRow) { return room / (width * static_cast<float>(std::max(1, inRow))); };
        // In a room of 270, 4 signs would need a scale of 0.91 and stay in one row. 5 would need
        // 0.73, less than 0.8, so they go into two rows of up to 3 at 0.68.
        bool oneRow = scaleFor(shown) >= leastInOneRow;
        // Odd counts round up, and with no sign at all it stays at 1, which keeps the row length
        // above zero.
        signs.perLine = std::max(1, oneRow ? shown : (shown + 1) / 2);
        signs.object().setScale(std::min(oneRow ? 1 : mostInTwoRows, scaleFor(signs.perLine)));
        signs.reposition();
    };
    arrange(*teamEffects, elementTips->activeSelf() ? 270 : 560);
    arrange(*enemyEffects, 196);
}

void RunHUD::updateTrapState() {
    trapStateEffectNode->updateStateEffectNodes(_run->leaderHero()->team->trapStateList);
}

// --- The team

void RunHUD::showHitPoints() {
    hpValueLabel->setText(fmt::format("{}/{}", _currentHp, _maxHp));
}

Routine RunHUD::updateHpBarMaxAndCurrent(std::int64_t max, std::int64_t current) {
    auto& tweens = world().service<Tweens>();
    // Both numbers run under the id of _currentHp, so this stops the two of them; the bar has its
    // own.
    tweens.stop(&_currentHp);
    tweens.stop(hpBar.get());
    // The member pointer lets one piece of code count either number, and each step rewrites the
    // whole label.
    auto count = [this](std::int64_t RunHUD::* value, std::int64_t to) {
        change<std::int64_t>([this, value] { return this->*value; },
                             [this, value](std::int64_t shown) {
                                 this->*value = shown;
                                 showHitPoints();
                             },
                             to, 0.2f)
            .id(&_currentHp)
            .target(object());
    };
    count(&RunHUD::_maxHp, max);
    count(&RunHUD::_currentHp, current);
    // Takes the same 0.2 s as the numbers, so awaiting the bar covers them too.
    co_await change<float>([this] { return hpBar->value(); }, [this](float value) { hpBar->setValue(value); },
                           max > 0 ? static_cast<float>(current) / static_cast<float>(max) : 0, 0.2f)
        .id(hpBar.get())
        .target(object());
}

// What changes the team's hit points in the meantime takes the number's place.
void RunHUD::showChange(std::int64_t change) {
    for (auto* before : hpBarHudAnchor->componentsBelow<DamageHudText>())
        PoolHelper::QuickDespawn(PoolType::UI, &before->object());
    if (change > 0)
        DamageHudText::showHealing(*hpBarHudAnchor, change, {});
    else
        DamageHudText::show(*hpBarHudAnchor, {0, 0}, change, {}, {});
}

Routine RunHUD::updateHpBar(std::int64_t change) {
    // Completed, not stopped, so that the change is added to the final values. If a count from 500
    // to 400 were cut off at 450, a loss of 50 would end at 400 instead of 350.
    world().service<Tweens>().complete(&_currentHp);
    // Healing alone gets its number, sound and effect here; a loss just moves the bar.
    if (change > 0) {
        showChange(change);
        SoundZManager::Play("#sfx_036");
        FXLManager::playGFX("GFX0007", hpBarHudAnchor);
    }
    // Neither below 0 nor above the maximum: 980 + 50 of 1000 gives 1000.
    _currentHp = std::clamp<std::int64_t>(_currentHp + change, 0, _maxHp);
    showHitPoints();
    world().service<Tweens>().stop(hpBar.get());
    // The leading colons are needed because the parameter hides the function of the same name.
    co_await ::change<float>([this] { return hpBar->value(); }, [this](float value) { hpBar->setValue(value); },
                             _maxHp > 0 ? static_cast<float>(_currentHp) / static_cast<float>(_maxHp) : 0, 0.1f)
        .id(hpBar.get())
        .target(object());
}

void RunHUD::updateHeroState(InGame_Hero& hero, const std::vector<State>& states) {
    // The poison sign belongs to the hit points shown here, which are the leader's, so the other
    // heroes don't touch it.
    if (&hero == _run->leaderHero()) {
        int turns = 0;
        for (auto& state : states)
            if (state.stateType == State::Poison) turns = std::max(turns, state.duration);
        // Goes by the state and not by its turns: poison with a duration of 0 shows the sign
        // without a number.
        poisonSign->setActive(std::ranges::count(states, State::Poison, &State::stateType) > 0);
        poisonTurns->setText(turns > 0 ? std::to_string(turns) : "");
        arrangeEffects();
    }
    nodeOf(hero).updateStateUI(states);
}

Routine RunHUD::updateHeroActiveSkillCD(InGame_Hero& hero, int targetValue) {
    co_await nodeOf(hero).updateActiveSkillCD(targetValue, true);
    // After the await, so that the hero lights up when the count has arrived. An open skill of
    // this hero then has its button judged anew.
    showReady(hero, targetValue);
    if (heroActiveSkillTrigger->hero() == &hero) heroActiveSkillTrigger->updateButton(mayTrigger(hero));
}

Routine RunHUD::changeHeroActiveSkillCD(InGame_Hero& hero, int targetValue) {
    auto& node = nodeOf(hero);
    // Compared before the node is updated, while it still holds the old number. A drop and a rise
    // have different effects, and an equal value has none.
    if (targetValue != node.countDown() && node.skillIcon->active())
        FXLManager::playGFX(targetValue < node.countDown() ? "GFX0155" : "GFX0932", node.skillIcon);
    co_await updateHeroActiveSkillCD(hero, targetValue);
}

Routine RunHUD::updateHeroActiveSkillSealCD(InGame_Hero& hero, int turns) {
    return nodeOf(hero).updateSkillSealCD(turns > 0, turns, true);
}

void RunHUD::playHeroCDUpFx() {
    for (auto& node : _heroInfoNodes)
        if (node->skillIcon->active()) FXLManager::playGFX("GFX0155", node->skillIcon);
}

// --- Skills and the pause

void RunHUD::showTriggerNode(UI_HeroInfoNode& node) {
    if (!_inputEnabled || !opensSkills()) return;
    // A second tap on the same hero closes the skill instead of showing it again.
    if (heroActiveSkillTrigger->hero() == &node.hero()) return closeTriggerNode();
    heroActiveSkillTrigger->show(node.hero(), mayTrigger(node.hero()));
}

bool RunHUD::keepsSkillOpen(const Object& hit) const {
    return hit.isBelow(heroActiveSkillTrigger->object()) ||
           std::ranges::any_of(_heroInfoNodes, [&](auto& node) { return hit.isBelow(node->object()); });
}

void RunHUD::onFrame() {
    // Acts on a change alone. The countdown comes from the node, so the sign agrees with the
    // number that can be seen.
    if (bool calls = playerActs(); calls != std::exchange(_calling, calls))
        for (auto& node : _heroInfoNodes) {
            node->setCalling(calls);
            showReady(node->hero(), node->countDown());
        }
    // A pause that is due is tried in each frame until the mission allows it, and dropped as soon
    // as auto mode ends.
    if ((_run->pauseDue &= _run->autoMode) && _mission->canPause()) onMenuBtnClick();
    for (auto& touch : world().service<Input>().touches()) // on the board, or on nothing
        if (touch.phase == Touch::Phase::Began && !touch.pressed) closeTriggerNode();
    if (!_inputEnabled || !world().service<Input>().wentDown(Key::Back) || somethingCovers()) return;
    // The back key first closes an open skill; it takes another press to pause.
    if (heroActiveSkillTrigger->hero())
        closeTriggerNode();
    else
        onMenuBtnClick();
}

void RunHUD::onMenuBtnClick() {
    // While a pause is running, neither button nor key can start a second one.
    if (_paused || !menuButton->active()) return;
    bool can = _inputEnabled && _mission->canPause();
    _run->pauseDue = !can && _run->autoMode; // no turn will wait for the player; the next battle's may
    if (can) start(pause());
}

Routine RunHUD::pause() {
    _paused = true;
    _mission->setPaused(true);
    // Each round makes a new popup, so whoever declines to give up comes back to the pause, filled
    // afresh.
    for (;;) {
        auto& popup = PopupZManager::Create<PausePopupController>("PausePopup");
        popup.fill(*_run, *_mission);
        PopupButton answer = co_await PopupZManager::ShowOnce(popup);
        if (answer != PopupButton::LEFT) break;
        auto& quit = PopupZManager::Create<GameQuitPopupController>("GameQuitPopup");
        quit.setTitle("[[popup_title]]");
        quit.setDescription("[[popup_quit_game_confirm]]");
        quit.rightButtonText->setText(localised("[[common_giveup_mission]]"));
        quit.gainedReward = _run->getGainedReward(false);
        answer = co_await PopupZManager::ShowOnce(quit);
        // Leaves before the lines below, so _paused stays set and no further pause can start while
        // the mission ends.
        if (answer == PopupButton::RIGHT) co_return _mission->quitMission();
    }
    // The popup may have changed the speed or the tips, so the display catches up before the
    // mission goes on.
    settingsChanged();
    _paused = false;
    _mission->setPaused(false);
}
