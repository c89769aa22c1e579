#include "game/features/tutorial/Lesson.h"

#include "engine/assets/AssetLoader.h"
#include "engine/scene/World.h"
#include "game/battle/flow/BattleRequests.h"
#include "game/model/MapData.h"

#include <sstream>
#include <stdexcept>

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

Lesson Lesson::read(std::string_view name) {
    auto& files = World::current().service<DataFiles>().byKind["lesson"];
    auto file = files.find(std::string(name));
    Lesson lesson;
    if (file == files.end() || !fromValue(file->second, lesson) || lesson.mission.empty())
        throw std::runtime_error("a lesson is missing or malformed");
    return lesson;
}

std::shared_ptr<InGameData> Lesson::createRun() const {
    MapData map;
    map.map_id = 1;
    auto start = ActionGameStart(1, 1, map).parse(mission);
    auto run = start.createRun(MissionThemeType::Normal, 0, {}, -1);
    auto& heroes = run->inGameHeroList;
    for (std::size_t i = 0; i < std::min(figures.size(), heroes.size()); ++i) heroes[i]->asset_key = figures[i];
    if (!voice.empty()) run->leaderHero()->soundAssetBundleInfo_activeSkill_VO_List_sep_by_space = voice;
    return run;
}
