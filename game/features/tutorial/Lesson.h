#pragma once
#include "engine/data/Records.h"
#include "game/battle/data/InGameData.h"
#include "game/model/IntVector2.h"

#include <memory>
#include <string>
#include <vector>

// What one turn of a scripted battle teaches: a row of content/lessons, where the members are explained
struct LessonStep {
    enum class Task { Roll, ChooseEnemy, UseSkill };
    std::string phase;
    Task task = Task::Roll;
    int begun = 0, learnt = 0; // steps of the newcomers' funnel
    bool clock = true;
    std::vector<std::string> board, refill;
    std::string from, over, way, filled; // cells: "1|3 2|3"
    int marked = 0;
    std::string says, done; // tags of dialogs: before the player's turn, and after his task
    FIELDS(LessonStep, NoFields, phase, task, begun, learnt, clock, board, refill, from, over, way, filled, marked,
           says, done)

    static std::vector<std::string> words(const std::string& list);
    static std::vector<IntVector2> cells(const std::string& list);
};
ENUMERATORS(LessonStep::Task, Roll, ChooseEnemy, UseSkill)

struct Lesson {
    std::vector<LessonStep> steps;
    std::vector<std::string> figures; // of the heroes, in place of their own
    std::string voice;                // of the leader's skill
    Dict mission;                     // the server's answer to the start of a mission, as it would be
    FIELDS(Lesson, NoFields, steps, figures, voice, mission)

    static Lesson read(std::string_view name); // throws if it is missing or malformed
    std::shared_ptr<InGameData> createRun() const;
};
