// The sample world, read as the client reads it: whatever is malformed shows in the log.
#include "ServerFixture.h"

#include "engine/scene/World.h"
#include "game/battle/data/InGame_SkillData.h"
#include "game/battle/flow/BattleRequests.h"
#include "game/battle/flow/BattleRoute.h"
#include "game/core/DatabaseZManager.h"
#include "game/core/InfoController.h"
#include "game/model/ResponseParserHelper.h"
#include "game/model/User.h"

#include <boost/json/parse.hpp>

#include <fstream>
#include <sstream>

namespace {
struct ContentTest : ServerTest {
    std::vector<std::string> complaints;
    LogSink before = setLogSink([this](LogLevel level, std::string_view text) {
        if (level != LogLevel::Info) complaints.emplace_back(text);
    });
    World world;
    ContentTest() {
        std::stringstream manifest;
        manifest << std::ifstream(std::filesystem::path(PACKED_CONTENT) / "manifest.json").rdbuf();
        DBFileNames names{std::filesystem::path(PACKED_CONTENT) / "files", {}};
        Value lists = boost::json::parse(manifest.str());
        for (auto& entry : lists.at("data").as_array())
            names.tableNameToHash[std::string(entry.at("table_name").as_string())] = entry.at("hash").as_string();
        InfoController::GetInstance().setInstanceInfo(std::move(names));
    }
    ~ContentTest() override {
        setLogSink(before);
        for (auto& text : complaints) ADD_FAILURE() << text;
    }
};
} // namespace

TEST_F(ContentTest, EveryRowSkillAndStageIsSound) {
    auto settings = std::make_shared<LocalSettingData>();
    settings->setupLocalSettingData();
    InfoController::GetInstance().setInstanceInfo(std::shared_ptr<const LocalSettingData>(settings));
    for (auto& hero : settings->heroDataList) {
        auto leader = settings->skillDataList.find(hero->leader_skill_id),
             active = settings->skillDataList.find(hero->active_skill_id);
        ASSERT_TRUE(leader && active) << hero->name;
        EXPECT_FALSE(loadSkillRules(parseLeaderSkill(leader->extra, 1)).empty()) << leader->name;
        EXPECT_FALSE(loadSkillRules(parseActiveSkill(active->extra)).empty()) << active->name;
    }

    join();
    Dict login = ask({{"i",
                       {{"us", List()},
                        {"ui", List()},
                        {"uh", List()},
                        {"ut", List()},
                        {"ug", List()},
                        {"uf", List()},
                        {"uc", List()},
                        {"se", List()},
                        {"un", List()},
                        {"uu", List()},
                        {"ub", List()},
                        {"pr", List()},
                        {"usb", List()},
                        {"mp", List()},
                        {"tp", List()},
                        {"tb", List()},
                        {"ts", List()},
                        {"sp", List()}}}});
    ASSERT_TRUE(ResponseParserHelper::handleLoginUserData(login.at("i").as_object(), settings));
    EXPECT_EQ(User::current()->name, "Tess");
    ASSERT_TRUE(User::current()->getDefaultUserHeroTeam());

    for (int id : {1, 2, 3, 4, 5}) {
        auto map = settings->mapList.find(id);
        auto request = ActionGameStart(1, 900002, *map);
        Dict reply = ask(request.fields);
        ASSERT_EQ(reply.at("suc"), 1) << id;
        auto run = request.parse(reply).createRun(MissionThemeType::Normal, map->energy, {}, -1);
        auto route = generateBattleRoute(*run);
        EXPECT_GE(run->totalBattles(), 1) << id;
        EXPECT_EQ(run->inGameHeroList.size(), 5u);
        Dict report{{"c", "g"}, {"a", "e"}, {"g", run->userGameId}, {"m", id}, {"w", 1}, {"l", 9}};
        EXPECT_EQ(ask(report).at("suc"), 1);
    }
}
