#pragma once
#include "engine/data/Records.h"
#include "engine/data/Vectors.h"
#include "game/battle/board/DiceController.h"

#include <memory>
#include <string>
#include <vector>

// What one turn of a scripted battle teaches: a row of content/lessons, where the members are explained
struct LessonStep {
    enum class Task { Roll, Watch, Play, ChooseEnemy, MeetBoss, UseSkill };
    enum class Skills { All, Leader, Others };
    enum class Skip { Battle, Step, Nothing };
    std::string phase;
    Task task = Task::Roll;
    int begun = 0, learnt = 0; // steps of the newcomers' funnel
    bool opens = false, clock = true;
    std::vector<std::string> board, refill;
    int dices = 0;
    bool chains = true;
    std::string from, over, way; // cells: "1|3 2|3", and a "," between two drags
    std::string filled, orFilled, sign;
    int marked = 0;
    std::vector<int> enemy{3};
    Skills skills = Skills::All;
    int othersWait = 0;
    std::string shown;
    std::vector<float> pace{0.2f, 0}; // seconds of a step, and of a rest
    std::string order, boss, key;
    bool awaitsBoss = false;
    glm::vec2 rewardsTo{0};
    std::string says, done, struck, won; // tags of dialogs: before the player's turn, after his task …
    std::string voice, sounds;           // of the leader's skill
    std::string next, again;             // phases
    Skip skip = Skip::Battle;
    FIELDS(LessonStep, NoFields, phase, task, begun, learnt, opens, clock, board, refill, dices, chains, from, over,
           way, filled, orFilled, sign, marked, enemy, skills, othersWait, shown, pace, order, boss, key, awaitsBoss,
           rewardsTo, says, done, struck, won, voice, sounds, next, again, skip)

    int enemyAmong(std::size_t standing) const; // the place of the one to choose; 0 if there is no choice
    bool isOver(const InGameData& run) const;   // there is nothing left to do in it
    bool lasts() const { return skills != Skills::All || enemy.size() > 1 || awaitsBoss; } // whatever he rolls
    bool accepts(const DiceController& board) const; // what the player has made of it
    static std::vector<std::string> words(const std::string& list);
    static std::vector<IntVector2> cells(const std::string& list);
    std::vector<std::vector<IntVector2>> drags() const; // of the way
    static std::optional<Element> elementOf(char sign);
};
ENUMERATORS(LessonStep::Task, Roll, Watch, Play, ChooseEnemy, MeetBoss, UseSkill)
ENUMERATORS(LessonStep::Skills, All, Leader, Others)
ENUMERATORS(LessonStep::Skip, Battle, Step, Nothing)

struct Lesson {
    std::vector<LessonStep> steps;
    std::string says;                 // before the first turn
    std::vector<std::string> figures; // of the heroes, in place of their own
    bool goesOn = false;              // whoever wins finds the map in the phase in which he won
    Dict mission;                     // the server's answer to the start of a mission, as it would be
    FIELDS(Lesson, NoFields, steps, says, figures, goesOn, mission)

    static Lesson read(std::string_view name);  // throws if it is missing or malformed
    static Lesson from(std::string_view phase); // the battle to which this step belongs, without those before it
    std::shared_ptr<InGameData> createRun() const;
};
