#pragma once
#include "engine/data/Records.h"
#include "game/battle/board/DiceController.h"

#include <memory>
#include <string>
#include <vector>

// What one turn of a scripted battle teaches: a row of content/lessons, where the members are explained
struct LessonStep {
    enum class Task { Roll, Watch, ChooseEnemy, MeetBoss, UseSkill };
    enum class Skills { All, Leader, Others };
    std::string phase;
    Task task = Task::Roll;
    int begun = 0, learnt = 0; // steps of the newcomers' funnel
    bool clock = true;
    std::vector<std::string> board, refill;
    std::string from, over, way; // cells: "1|3 2|3"
    std::string filled, orFilled, sign;
    int marked = 0;
    std::vector<int> enemy{3};
    Skills skills = Skills::All;
    std::string shown, order, boss, key;
    std::string says, done; // tags of dialogs: before the player's turn, and after his task
    FIELDS(LessonStep, NoFields, phase, task, begun, learnt, clock, board, refill, from, over, way, filled, orFilled,
           sign, marked, enemy, skills, shown, order, boss, key, says, done)

    int enemyAmong(std::size_t standing) const; // the place of the one to choose; 0 if there is no choice
    bool lasts() const { return skills != Skills::All || enemy.size() > 1; } // whatever the player rolls
    bool accepts(const DiceController& board) const;                         // what the player has made of it
    static std::vector<std::string> words(const std::string& list);
    static std::vector<IntVector2> cells(const std::string& list);
    static std::optional<Element> elementOf(char sign);
};
ENUMERATORS(LessonStep::Task, Roll, Watch, ChooseEnemy, MeetBoss, UseSkill)
ENUMERATORS(LessonStep::Skills, All, Leader, Others)

struct Lesson {
    std::vector<LessonStep> steps;
    std::string says;                 // before the first turn
    std::vector<std::string> figures; // of the heroes, in place of their own
    std::string voice;                // of the leader's skill
    Dict mission;                     // the server's answer to the start of a mission, as it would be
    FIELDS(Lesson, NoFields, steps, says, figures, voice, mission)

    static Lesson read(std::string_view name);  // throws if it is missing or malformed
    static Lesson from(std::string_view phase); // the battle to which this step belongs, without those before it
    std::shared_ptr<InGameData> createRun() const;
};
