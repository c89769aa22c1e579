// The sample world as a new player meets it. The page that this prints is how it is balanced:
//
//     build/release/first_hour_tests
//
// It plays a few draws of heroes and boards; LUCK=7 plays only that one. With RUNS=40 it tells more exactly how often
// he would win each stage, and luck alone.
#include "Newcomer.h"

namespace {
struct Deed {
    const char* name;    // as the page says it
    const char* feature; // that a stage opens; "" if it is there from the start
    Newcomer::Done (*attempt)(Newcomer&);
};
constexpr Deed deeds[] = {
    {"letters", "", [](Newcomer& player) { return player.readLetters(); }},
    {"daily gift", "", [](Newcomer& player) { return player.takeDailyGift(); }},
    {"newcomer's basket", "", [](Newcomer& player) { return player.takeBasket(); }},
    {"daily task", "daily_mission", [](Newcomer& player) { return player.claimTasks("daily"); }},
    {"newcomers' task", "", [](Newcomer& player) { return player.claimTasks("newbie"); }},
    {"weekly task", "daily_mission", [](Newcomer& player) { return player.claimTasks("weekly"); }},
    {"achievement", "", [](Newcomer& player) { return player.claimTasks("achievements"); }},
    {"goals of stages", "", [](Newcomer& player) { return player.claimStageGoals(); }},
    {"goddess", "", [](Newcomer& player) { return player.thankGoddess(); }},
    {"small tasks", "", [](Newcomer& player) { return player.finishSideMission(); }},
    {"event", "", [](Newcomer& player) { return player.trade(); }},
    {"summon", "", [](Newcomer& player) { return player.summon(); }},
    {"summon from chips", "hero_summon_chip", [](Newcomer& player) { return player.callWithChips(); }},
    {"raise a talent", "hero_talent", [](Newcomer& player) { return player.raiseTalent(); }},
    {"evolve", "", [](Newcomer& player) { return player.evolve(); }},
    {"merge", "hero_merge", [](Newcomer& player) { return player.merge(); }},
    {"awaken", "hero_awake", [](Newcomer& player) { return player.swallow(); }},
    {"train a skill", "", [](Newcomer& player) { return player.trainSkill(); }},
    {"choose a team", "", [](Newcomer& player) { return player.chooseTeam(); }},
    {"level up", "", [](Newcomer& player) { return player.levelUp(); }},
    {"retire", "hero_retire", [](Newcomer& player) { return player.partWithSomebody(true); }},
    {"sell", "hero_sell", [](Newcomer& player) { return player.partWithSomebody(false); }},
    {"key", "locked_theme", [](Newcomer& player) { return player.useKey(); }},
    {"star", "constellation", [](Newcomer& player) { return player.gatherStar(); }},
};

struct Draw : testing::WithParamInterface<unsigned> { // of heroes and boards
    Draw() { ServerTest::luck = GetParam(), ServerTest::clockStands = true; }
};
struct FirstHourTest : Draw, Newcomer {
    void lookAround() { // until nothing is left to do
        constexpr int timeOfDeed = 12, most = 60;
        savedCoins = 0;
        for (int done = -1, before = -2; done != before && done < most;) {
            before = done;
            for (auto& deed : deeds)
                for (auto what = attempt(deed); !what.empty() && ++done < most; what = attempt(deed)) {
                    pass(timeOfDeed);
                    writeNew(deed.name, what);
                }
        }
    }
    Done attempt(const Deed& deed) { return unlocked(deed.feature) ? deed.attempt(*this) : ""; }

    static std::string_view featureOf(const Theme& theme) {
        switch (theme.missionThemeType) {
        case MissionThemeType::Normal:
        case MissionThemeType::WorldBoss: return "";
        case MissionThemeType::Tower: return "tower_mission";
        case MissionThemeType::TimeLimit_Locked:
        case MissionThemeType::Special_Locked: return "locked_theme";
        case MissionThemeType::Special: return "special_mission";
        default: return "event_mission";
        }
    }
    // New things first; then what was lost least often. A stage of the story he tries once more before he looks
    // elsewhere.
    int nextStage() {
        int next = 0, fewest = 1000;
        for (auto& map : LocalSettingData::current()->mapList) {
            auto theme = Themes::find(map->theme_id);
            if (!theme || theme->type == 0 || !unlocked(std::string(featureOf(*theme)))) continue;
            auto& before = map->mapRequirement.requirementDict;
            if (before.contains("map") && std::ranges::any_of(before.at("map").as_array(), [this](auto& id) {
                    return !won.contains(ObjectExtensions::ToInt(id));
                }))
                continue;
            if (!ThemeAccess(*theme).isOpen()) continue;
            bool story = theme->missionThemeType == MissionThemeType::Normal;
            int weight = tries[map->map_id] * 3 + (won.contains(map->map_id) ? 5 : 0) - (story ? 4 : 0);
            if (weight < fewest) fewest = weight, next = map->map_id;
        }
        return next;
    }
};
std::vector<unsigned> draws() {
    if (std::getenv("LUCK")) return {ServerTest::luck};
    return {1, 2, 3, 4};
}
} // namespace

INSTANTIATE_TEST_SUITE_P(Draws, FirstHourTest, testing::ValuesIn(draws()));
TEST_P(FirstHourTest, LeadsThroughEverything) {
    constexpr double end = 90;
    weighsStages = GetParam() == draws().front();  // once is enough
    constexpr std::int64_t wednesday = 1999999245; // when all events are open; which stars shine follows from the time
    later(std::chrono::seconds(wednesday - server->time()));
    server->change(token, [](Account& account) { account.create_ts = wednesday; }); // he is new
    lookAround();
    while (minutes < end) {
        int stage = nextStage();
        auto map = LocalSettingData::current()->mapList.find(stage);
        if (!map->mapRequirement.checkMapReq(map->theme_id)) {
            write("        waits for energy");
            pass(300);
            refresh();
            continue;
        }
        play(stage);
        lookAround();
    }
    for (auto& deed : deeds) EXPECT_TRUE(known.contains(deed.name)) << "he never came to: " << deed.name;
    constexpr double patience = 10;
    std::erase_if(news, [](double minute) { return minute > end; }); // the last stage may take him beyond
    news.push_back(end);
    for (std::size_t i = 1; i < news.size(); ++i)
        EXPECT_LT(news[i] - news[i - 1], patience) << "nothing new until minute " << news[i];
}
