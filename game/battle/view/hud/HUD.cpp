/*
 * Ties the run's display to a battle: its buttons and toggles act on the game, and its overrides
 * tell the base when skills may open, be used or stay open. setupUI has to run first, because the
 * rest goes through the battle pointer that it stores. A tap on a skill either triggers it or,
 * when it needs a marked enemy, turns the view to the enemies and waits for another tap. Each
 * frame then brings view, timer and buttons in line with the state of the game.
 */
#include "game/battle/view/hud/HUD.h"

#include "engine/scene/World.h"
#include "game/battle/flow/GameController.h"
#include "game/battle/flow/GameStates.h"
#include "game/battle/view/BattleView.h"
#include "game/model/LocalSettingData.h"
#include "game/model/Tuto_Data.h"
#include "game/ui/SoundZManager.h"

COMPONENT(HUD)

void HUD::setupUI(BattleView& battle) {
    _battle = &battle;
    showRun(battle.run(), battle.game());
    heroActiveSkillTrigger->onTrigger = [this] { onSkillTriggerNodeClick(); };
    remainEnemyBtn->clicks.add(this, [this] {
        if (_inputEnabled) _battle->panToEnemies(!_battle->isPanned());
    });

    // Until the tutorial is finished, neither toggle is shown; the one for auto mode needs its
    // setting as well.
    bool allControls = Tuto_Data::current()->IsFinishedTutor(Tuto_Step::Finished_STAGE_BATTLE);
    speedToggle->object().setActive(allControls);
    speedToggle->set(battle.game().inGameSpeed() > 1, false);
    speedToggle->changed.add(this, [this] { _battle->game().setInGameSpeed(speedToggle->value() ? 2 : 1); });
    autoMoveToggle->object().setActive(allControls && LocalSettingData::current()->enableAutoMode == 1);
    autoMoveToggle->changed.add(this, [this] { _battle->game().setAutoMode(autoMoveToggle->value()); });
    showAutoMode();
    comboContainer->resetCounter();
}

void HUD::showAutoMode() {
    autoMoveToggle->set(_battle->run().autoMode, false);
}

void HUD::settingsChanged() {
    RunHUD::settingsChanged();
    speedToggle->set(_battle->game().inGameSpeed() > 1, false);
}

void HUD::showReady(InGame_Hero& hero, int countDown) {
    // The countdown comes from the caller, so that the sign follows the number on the node.
    bool answers = hero.isActiveSkillAvailible && !hero.isInState(State::Stun);
    _battle->characters().heroOf(hero).showActiveSkillReady(answers && countDown < 1 && playerActs());
}

// --- Blocks

void HUD::comboUp(int blockSize) {
    constexpr std::pair<int, const char*> sounds[] = {
        {10, "#sfx_030"}, {6, "#sfx_029"}, {4, "#sfx_028"}, {0, "#sfx_027"}};
    // There is no break, so the sounds pile up: a block of 7 plays those from 6, 4 and 0 together.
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
    RunHUD::showTriggerNode(node);
    // Read after the base call, which may have closed the node, and then there is no hero to speak
    // of.
    auto* shown = heroActiveSkillTrigger->hero(); // "GO!" may shine while the board lacks the dice that it clears
    if (shown && shown->isActiveSkillCD_Ready() && !_battle->game().skills.checkIfHeroActiveSkillReady(*shown))
        heroActiveSkillTrigger->tellNoTarget();
}

bool HUD::opensSkills() const {
    // In any other state the cast gives null, and skills stay shut.
    auto* turn = dynamic_cast<TurnStart_GameState*>(_battle->game().gameState());
    return turn && turn->waitsForPlayer() && playerActs();
}

bool HUD::playerActs() const { // else neither heroes nor enemies answer a tap
    return !_battle->run().autoMode && !_battle->run().feverMode;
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
    // The node stays open here, so that the player can mark an enemy and then tap the skill again.
    if (singleTarget && std::ranges::none_of(alive, &InGame_Enemy::isTargeted)) {
        heroActiveSkillTrigger->askForEnemy();
        _battle->panToEnemies(true);
        _asksForEnemy = true;
        return;
    }
    closeTriggerNode();
    for (auto& hero : run.inGameHeroList)
        if (hero.get() == shown) _battle->game().onActiveSkillTrigger(*hero);
}

// Without the enemies in this test, the tap that marks one would close the skill that asked for
// it.
bool HUD::keepsSkillOpen(const Object& hit) const {
    return RunHUD::keepsSkillOpen(hit) || std::ranges::any_of(_battle->characters().enemies(), [&](auto* enemy) {
               return hit.isBelow(enemy->object());
           });
}

void HUD::onFrame() {
    // Comes before the next test: if the view has already turned back, the request is over and
    // nothing is left to undo.
    _asksForEnemy &= _battle->isPanned();
    if (_asksForEnemy && !heroActiveSkillTrigger->hero()) _battle->panToEnemies(false); // he has changed his mind
    // Nothing lies over a close-up of the fighters.
    float wanted = _battle->ui().isCameraAtCentre() ? 1 : 0, step = static_cast<float>(world().clock.frameTime()) * 5;
    // Alpha moves towards its goal by at most one step, 5 per second: a frame of 0.02 s takes it
    // from 1 to 0.9, a whole fade 0.2 s.
    for (Panel* panel : {team.get(), diceTimer->object().component<Panel>()})
        panel->setAlpha(std::clamp(wanted, panel->alpha() - step, panel->alpha() + step));
    // This is the share on the bar, so the board sees an early run-out as well.
    _battle->board().timeLeft = diceTimer->timeLeft();
    if (bool acts = playerActs(); acts != remainEnemyBtn->touchable()) remainEnemyBtn->setTouchable(acts);
    bool letGo = _battle->game().input().endsSoon();
    // Called on a change alone; a call in each frame would start the run-out anew and it would
    // never get to its end.
    if (letGo != std::exchange(_letGo, letGo)) diceTimer->runOut(letGo, static_cast<float>(InputController::idleTime));
    RunHUD::onFrame();
}
