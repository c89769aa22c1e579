/*
 * Reads scripted tutorial battles from data files, cuts them down to the battle in which a phase
 * lies, and builds a playable run from a stored server answer. LessonStep holds the script of one
 * turn: it unpacks the compact lists of cells and judges whether the board or the run meets what
 * the step asks for. from() builds on read(), and createRun() looks at the first step that is
 * left.
 */
#include "game/features/tutorial/Lesson.h"

#include "engine/assets/AssetLoader.h"
#include "engine/scene/World.h"
#include "game/battle/flow/BattleRequests.h"
#include "game/model/MapData.h"

#include <sstream>
#include <stdexcept>

namespace {
constexpr const char* firstBattle = "firstBattle";
}

std::vector<std::string> LessonStep::words(const std::string& list) {
    std::istringstream all(list);
    std::vector<std::string> words;
    for (std::string word; all >> word;) words.push_back(word);
    return words;
}

std::vector<IntVector2> LessonStep::cells(const std::string& list) {
    std::vector<IntVector2> cells;
    for (auto& key : words(list)) cells.emplace_back(key);
    return cells;
}

std::vector<std::vector<IntVector2>> LessonStep::drags() const {
    std::vector<std::vector<IntVector2>> drags;
    std::istringstream all(way);
    // "1|3 2|3,4|1 4|2" gives two drags of two cells each.
    for (std::string drag; std::getline(all, drag, ',');) drags.push_back(cells(drag));
    return drags;
}

std::optional<Element> LessonStep::elementOf(char sign) {
    switch (sign) {
    case 'f': return Element::Fire;
    case 'w': return Element::Water;
    case 'l': return Element::Wood;
    case 't': return Element::Thunder;
    case 'c': return Element::Chest;
    default: return {};
    }
}

int LessonStep::enemyAmong(std::size_t standing) const {
    // The list is indexed by how many enemies stand: with two it is the second entry, with more
    // than it holds the last, with none the first. It must not be empty, since clamp needs an
    // upper bound of at least 1.
    return enemy.at(std::clamp<std::size_t>(standing, 1, enemy.size()) - 1);
}

bool LessonStep::isOver(const InGameData& run) const {
    auto alive = run.allAlivesInGameEnemyList();
    // True on turns 3, 5, 7 and so on, but not on the first.
    bool everySecondTurn = run.currentTurn > 1 && run.currentTurn % 2 == 1;
    // Any one of three things ends a step: no enemy is left to choose, the chest of a step with a
    // key is open, or an awaited boss stands there on such a turn.
    return (task == Task::ChooseEnemy && enemyAmong(alive.size()) == 0) || (!key.empty() && run.isChestOpened) ||
           (awaitsBoss && everySecondTurn && std::ranges::any_of(alive, &InGame_Enemy::isBoss));
}

bool LessonStep::accepts(const DiceController& board) const {
    auto holdsDice = [&](const std::string& list) {
        return std::ranges::all_of(cells(list), [&](IntVector2 cell) {
            auto* die = board.getTakenDice(cell);
            // An empty sign takes any die. Of a longer one only the first letter counts, and an
            // unknown letter matches no die.
            return die && (sign.empty() || die->diceTopFaceElementType() == elementOf(sign.front()));
        });
    };
    // An empty list holds by itself, so a step without filled cells passes here whatever orFilled
    // says.
    if (!holdsDice(filled) && (orFilled.empty() || !holdsDice(orFilled))) return false;
    auto isMarked = [&](auto& die) { return board.isShaking(die); };
    // The number has to match exactly: with 3 wanted, 4 shaking dice are refused.
    return marked == 0 || marked == std::ranges::count_if(board.activeDices(), isMarked);
}

Lesson Lesson::read(std::string_view name) {
    auto& files = World::current().service<DataFiles>().byKind["lesson"];
    auto file = files.find(std::string(name));
    Lesson lesson;
    if (file == files.end() || !fromValue(file->second, lesson))
        throw std::runtime_error("a lesson is missing or malformed");
    // Other lessons borrow the mission of the first battle. The check of the name keeps that
    // lesson from reading itself without end when it has no mission.
    if (lesson.mission.empty() && name != firstBattle) lesson.mission = read(firstBattle).mission;
    return lesson;
}

Lesson Lesson::from(std::string_view phase) {
    for (auto name : {firstBattle, "otherBattles"}) {
        Lesson lesson = read(name);
        auto step = std::ranges::find(lesson.steps, phase, &LessonStep::phase);
        if (step == lesson.steps.end()) continue;
        // The search starts behind the found step, so a step that opens a battle doesn't cut
        // itself off. With A opening, then B, C and D opening, phase B leaves B and C.
        auto nextBattle = std::ranges::find(step + 1, lesson.steps.end(), true, &LessonStep::opens);
        // The tail goes first, because erasing at the front would invalidate both iterators.
        lesson.steps.erase(nextBattle, lesson.steps.end());
        lesson.steps.erase(lesson.steps.begin(), step);
        return lesson;
    }
    // A phase that neither lesson knows starts the first battle from its beginning.
    return read(firstBattle);
}

std::shared_ptr<InGameData> Lesson::createRun() const {
    MapData map;
    map.map_id = 1;
    // The request isn't sent; only its parser is used, on the stored answer.
    auto start = ActionGameStart(1, 1, map).parse(mission);
    auto run = start.createRun(MissionThemeType::Normal, 0, {}, -1);
    auto& heroes = run->inGameHeroList;
    // Stops at the shorter list, so heroes without a figure keep their own.
    for (std::size_t i = 0; i < std::min(figures.size(), heroes.size()); ++i) heroes[i]->asset_key = figures[i];
    // Only a key in the first remaining step counts. It places the key, and each district with
    // enemies becomes a chest district.
    if (!steps.empty() && !steps.front().key.empty()) {
        run->keyCoor = IntVector2(steps.front().key);
        for (auto& [id, district] : run->map->districtDict)
            if (!district.inGameEnemyList.empty()) district.type = District::DistrictType::chest;
    }
    return run;
}
