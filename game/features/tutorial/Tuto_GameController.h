#pragma once
#include "game/battle/flow/GameController.h"
#include "game/features/tutorial/Lesson.h"
#include "game/features/tutorial/Tuto_BattleView.h"

// A battle that teaches: its turns follow a lesson. It is over when the player has learnt it, when he skips it, or when
// an enemy falls too early, and always by the same way.
class Tuto_GameController : public GameController {
public:
    Tuto_GameController(InGameData& run, BattleServices& services, Tuto_BattleView& view, Lesson lesson);

    Tuto_BattleView& view;
    const LessonStep& step() const { return _lesson.steps[_step]; }
    Routine firstWords();
    Routine showMove(); // as if somebody played
    Routine meetBoss();
    const LessonStep& beginStep();
    Routine prepareTurn(); // the board of this step, and what is said about it
    void learnt();         // what this step teaches
    Routine skillUsed();
    bool judgeMove(); // goes on to the next step, or has the turn tried again
    void leave();

protected:
    std::unique_ptr<DiceController> makeBoard(const IntRect& zone, const DiceController::DiceSettings& dice) override;

private:
    Routine layOut();
    Routine unlockSkills();
    Routine anotherTurn(std::string says);
    Routine exit();

    Lesson _lesson;
    std::size_t _step = 0;
    bool _laidOut = true; // the first board comes with the battle
    bool _leaving = false;
};
