#pragma once
#include "engine/anim/SkeletonAnimation.h"
#include "engine/ui/Label.h"
#include "engine/ui/ProgressBar.h"
#include "game/battle/flow/BattleDisplay.h"
#include "game/battle/view/board/BoardView.h"

// The battle on the screen: the board below, the enemies above, the heroes between them.
class BattleView : public Component, public BattleDisplay {
public:
    Routine openBattle(Opening opening) override;
    void startTimer(float seconds) override { _time = _timeLeft = seconds; }
    void stopTimer() override { _time = 0; }

    Routine diceRest() override { return _board->rest(); }
    Routine diceFall(std::vector<int> ids, bool initial) override { return _board->fall(std::move(ids), initial); }
    Routine diceChange(std::vector<int> ids) override { return _board->change(std::move(ids)); }
    Routine diceDestroyed(std::vector<Dice> dice) override { return _board->destroy(std::move(dice)); }
    Routine trapStrike(TrapStrike strike) override { return _board->strike(std::move(strike)); }
    Routine blockCleared(ClearedBlock block) override { return _board->destroy(std::move(block.dice)); }
    Routine chestOpened(Dice chest, std::vector<ShownReward>) override { return _board->openChest(chest); }
    Routine heroesAttack(AttackRound round) override { return attack(std::move(round)); }
    Routine enemiesAttack(AttackRound round) override { return attack(std::move(round)); }
    Routine stateDamage(AttackRound round, bool) override { return attack(std::move(round)); }
    Routine turnReset() override;
    void leaveBattle(Next next) override;

protected:
    void onFrame() override;

private:
    struct Unit {
        InGame_Character* character;
        Ref<SkeletonAnimation> figure;
        Ref<ProgressBar> hp;
    };
    void addUnit(InGame_Character& character, const std::string& assetKey, glm::vec2 at, float scale);
    Unit* unitOf(const InGame_Character& character);
    Routine attack(AttackRound round);
    void showHitPoints();

    Ref<BoardView> _board;
    Ref<Object> _stage;
    Ref<Label> _timer;
    std::vector<Unit> _units;
    float _time = 0, _timeLeft = 0;
};
