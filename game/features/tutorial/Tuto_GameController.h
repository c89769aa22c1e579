#pragma once
#include "game/battle/flow/GameController.h"
#include "game/features/tutorial/Lesson.h"
#include "game/features/tutorial/Tuto_BattleView.h"

// A battle that teaches: its turns follow a lesson. It is over when the player has learnt it, when he skips it, or when
// all enemies have fallen, and always by the same way.
class Tuto_GameController : public GameController {
public:
    Tuto_GameController(InGameData& run, BattleServices& services, Tuto_BattleView& view, Lesson lesson);

    Tuto_BattleView& view;
    const LessonStep& step() const { return _lesson.steps[_step]; }
    bool isFirst() const { return !_lesson.goesOn; } // of all battles
    void onActiveSkillTrigger(InGame_Hero& hero) override;
    Routine firstWords();
    Routine showMove(); // as if somebody played
    Routine meetBoss();
    const LessonStep& beginStep();
    Routine prepareTurn(); // the board of this step, and what is said about it
    void learnt();         // what this step teaches
    Routine skillUsed();
    bool judgeMove(); // goes on to the next step, or has the turn tried again
    void skip();
    enum class Ending { Learnt, Won };
    void leave(Ending ending = Ending::Learnt);

protected:
    std::unique_ptr<DiceController> makeBoard(const IntRect& zone, const DiceController::DiceSettings& dice) override;

private:
    void goOn(const std::string& phase = {}); // else to the next row
    Routine layOut();
    Routine unlockSkills();
    Routine readyLeader();
    Routine anotherTurn(std::string says);
    Routine exit(Ending ending);

    Lesson _lesson;
    std::size_t _step = 0;
    const LessonStep* _told = nullptr; // the step whose words the player knows
    bool _laidOut = true;              // the first board comes with the battle
    bool _leaving = false;
};
