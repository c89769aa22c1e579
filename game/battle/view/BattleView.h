/*
 * Receives the events of the battle through BattleDisplay and passes them to the parts that show
 * them. Plain events go straight to the board or the dice timer in the inline methods, while those
 * that need several parts in step are composed as coroutines. The parts are empty until openBattle
 * has run, and the accessors and inline methods don't check for that. The display methods for
 * skills return routines that are made first and run later, so their private helpers take the
 * values to show as copies.
 */
#pragma once
#include "game/battle/flow/BattleDisplay.h"
#include "game/battle/view/board/BoardView.h"
#include "game/battle/view/display/UIController.h"
#include "game/battle/view/hud/HUD.h"
#include "game/battle/view/units/CharacterController.h"

// The battle on the screen: the board below, the enemies above, the heroes between them, and the HUD over all. It puts
// together what these show of each event.
class BattleView : public Component, public BattleDisplay {
public:
    // These accessors let units and widgets that were given the view reach one another. They
    // dereference unchecked, so they hold from the point in openBattle where the part is made.
    GameController& game() const { return *_game; }
    InGameData& run() const;
    UIController& ui() const { return *_ui; }
    CharacterController& characters() const { return *_characters; }
    HUD& hud() const { return *_hud; }
    BoardView& board() const { return *_board; }

    bool isPanned() const { return _panned; }
    // Going up is refused unless the moment allows it, so check isPanned afterwards instead of
    // assuming that it worked. Coming back works at any time.
    void panToEnemies(bool panned); // only while the player may choose

    Routine openBattle(Opening opening) override;
    Returning<bool> showDialog(std::vector<int> dialogIds) override;
    Routine announceMission() override;
    Routine announceChest() override;
    Routine announceBoss() override;

    // Does nothing before the HUD exists. Turning on both brings the whole display up to date, and
    // turning off the board ends a look at the enemies.
    void enableInput(bool board, bool widgets) override;
    void startTimer(float seconds, bool hurries) override { _hud->diceTimer->startTimer(seconds, hurries); }
    void stopTimer() override { _hud->diceTimer->stopTimer(); }
    void resumeTimer() override { _hud->diceTimer->resumeTimer(); }
    // Skills use the same clock as the dice, so the two countdowns can't run beside each other,
    // and stopTimer and resumeTimer act on whichever was started last.
    void startSkillTimer(float seconds) override { _hud->diceTimer->startTimer(seconds); }
    void resetSkillTimer() override;

    Routine diceRest() override { return _board->rest(); }
    Routine diceFall(std::vector<int> ids, bool initial) override { return _board->fall(std::move(ids), initial); }
    Routine diceChange(std::vector<int> ids) override { return _board->change(std::move(ids)); }
    // Used for dice that go without forming a block, so no block size is passed. blockCleared
    // hands its size over.
    Routine diceDestroyed(std::vector<Dice> dice) override { return _board->destroy(std::move(dice)); }
    Routine trapStrike(TrapStrike strike) override;
    void trapStatesChanged() override { _hud->updateTrapState(); }
    Routine blockCleared(ClearedBlock block) override;
    // Just a short pause after the last block; the dice may still be vanishing, since blockCleared
    // doesn't wait for them.
    Routine blocksCleared() override { co_await seconds(0.15f); }
    Routine chestOpened(Dice chest, std::vector<ShownReward> rewards) override;

    Routine showAttackValues(AttackValues values) override;
    Routine heroesAttack(AttackRound round) override;
    Routine enemiesTurn() override;
    Routine enemySkill(Routine skill, bool beforeFirstTurn) override;
    Routine enemiesAttack(AttackRound round) override;
    void heroActiveSkillStart(InGame_Hero& hero) override;
    void heroActiveSkillDone() override;
    Routine heroActiveSkillTrigger(InGame_Hero& hero, SkillEffectOutput output) override;
    Routine enemySkillTrigger(InGame_Enemy& enemy, SkillEffectOutput output,
                              const CompleteEnemySkillData& skill) override;

    Routine stateDamage(AttackRound round, bool onHeroes) override;
    Routine effectsCountedDown() override;
    Routine turnReset() override;

    Routine battleWon(std::vector<ShownReward> rewards) override;
    Routine missionWon() override;
    Routine heroesDefeated() override;
    // True means that the player goes on. The credit is neither checked nor taken by this call;
    // offerCredits makes sure that there is enough.
    Returning<bool> offerContinue(int credits, Reward atStake) override;
    Returning<bool> offerCredits(int price) override;
    Routine revived() override;
    Returning<LoseAdviceChoice> adviseAfterDefeat() override;
    Routine showError(std::string text, bool noNetwork) override;
    // The screen stays covered for as long as the caller keeps the pointer. It may be null, if a
    // popup is waiting for an answer.
    std::shared_ptr<void> coverScreen() override;
    void leaveBattle(Next next) override;

    // --- What skills have changed. It shows when the routine runs, as it was when the routine was made: other skills
    // may have done more since.
    Routine skillDamage(std::vector<MakeDamageData> damages) override;
    // Put the routine that sets the pace first: the group ends with it, not with the longest.
    Routine group(std::vector<Routine> routines) override;
    Routine doIconFlash(InGame_Character& character) override;
    Routine updateCharacterStateDisplay(InGame_Character& character) override;
    Routine updatEnemyeShieldDisplay(InGame_Character& character) override;
    Routine playCharacterStateInFx(std::vector<InGame_Character*> characters, State::StateType type) override;
    Routine playCharacterStateOutFx(std::vector<InGame_Character*> characters) override;
    Routine playCharacterActiveSkillEffectFX(std::vector<InGame_Character*> characters, Effect::EffectType type,
                                             bool add) override;
    Routine updateHeroActiveSkillCD(InGame_Hero& hero, int targetValue) override;
    Routine updateHeroActiveSkillSealCD(InGame_Hero& hero, int turns) override;
    Routine updateCharacterHpBarMaxAndCurrent(InGame_Character& character, std::int64_t max, std::int64_t now) override;
    Routine updateCharacterHpBarValue(InGame_Character& character, std::int64_t diff) override;
    Routine updateGlobalEffectInfo() override;
    Routine enemyRevival(InGame_Enemy& enemy) override;

protected:
    // A derived view can send the rewards elsewhere. It is asked during each flight, just before
    // the last stretch, so it may change between two rewards.
    virtual glm::vec3 rewardAnchor() const { return _hud->rewardAnchor(); } // where what is won flies

private:
    // Starts its updates without waiting for them.
    void refresh(); // everything as it is now
    void refreshSkillCharges();
    // The characters come by reference and must outlive the routine, while states, shields and
    // effects come by value, to show them as they were when the routine was made.
    Routine showStates(InGame_Character& character, std::vector<State> states);
    Routine showShields(InGame_Enemy& enemy, std::vector<ShieldInfo> shields);
    Routine showGlobalEffects(InGameGlobalSkillEffectData effects, InGameGlobalAuraEffectData auras);
    void speak(std::string_view lines);
    Routine showTeamLoss(std::int64_t damage);
    // For max and now the caller gives the figures of its moment; whether the enemy is alive is
    // looked up when it shows.
    Routine showEnemyHp(Enemy& enemy, std::int64_t max, std::int64_t now);
    Routine showEnemyChange(Enemy& enemy, std::int64_t diff);
    Routine playEnemySkill(Routine skill, Routine globalEffects);
    Routine gainRewards(std::vector<ShownReward> rewards, glm::vec3 from, bool forChest = false); // to the top bar
    Routine flyReward(ShownReward reward, glm::vec3 from, bool forChest);
    // The template is defined in the source file, so it can be used just there.
    template <class Play> Routine playOnAll(std::vector<InGame_Character*> characters, Play play);

    // Set at the start of openBattle and not owned: it is a component of the same object.
    GameController* _game = nullptr;
    Ref<BoardView> _board;
    Ref<UIController> _ui;
    Ref<CharacterController> _characters;
    Ref<HUD> _hud;
    // Changed in panToEnemies alone, together with the camera, the board's touch and the enemies'
    // arrows. Setting it elsewhere would let them fall out of step.
    bool _panned = false;
};
