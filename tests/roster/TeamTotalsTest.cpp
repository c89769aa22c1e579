/*
 * Works out the totals of many teams as the player sees them, then starts a battle with the same
 * heroes and compares attack by element and hit points. The teams are made first, while a player's
 * game exists; the battles follow once it is gone.
 */
#include "game/heroes/TeamTotals.h"
#include "tests/PlayerTest.h"
#include "tests/battle_flow/TestMission.h"

namespace {
// The empty body makes the fixture an ordinary object, which can live just as long as a block.
struct Player : PlayerTest {
    void TestBody() override {}
};
} // namespace

// The player chooses his team by these numbers, so the battle must begin with them, whoever leads and helps.
TEST(TeamTotals, AreThoseWithWhichTheBattleBegins) {
    struct Team {
        InGame_Team::Heroes heroes;
        TeamTotals totals;
        std::string name;
    };
    std::vector<Team> teams;
    {
        Player player;
        auto member = [](int hero_id, int userHeroId) {
            auto hero = UserHero::CreateDummyHero(hero_id, 1, 3);
            hero->userHeroId = userHeroId;
            auto skill = LocalSettingData::current()->skillDataList.find(hero->heroData->leader_skill_id);
            hero->leaderSkillDataList = parseLeaderSkill(skill->extra, userHeroId);
            return hero;
        };
        // Each hero leads with each as helper, so n heroes make n * n teams and the leader skills
        // meet in both roles.
        for (auto& leader : LocalSettingData::current()->heroDataList)
            for (auto& helper : LocalSettingData::current()->heroDataList) {
                UserHeroTeam team;
                using enum UserHeroTeam::JobRoll;
                team.teamHeroDict = {{Leader, member(leader->hero_id, 1)},
                                     {Member_1, member(1, 2)},
                                     {Member_2, member(6, 3)},
                                     {Friend, member(helper->hero_id, 0)}};
                // Battle heroes and totals come from the same team, so a difference can only arise
                // on the way into the battle.
                teams.push_back({InGame_Hero::createFrom(team), TeamTotals(team), leader->name + helper->name});
            }
    }
    for (auto& [heroes, totals, name] : teams) {
        TestMission mission;
        mission.battle({100000});
        mission.end();
        // The heroes of the mission are replaced before the battle starts, as their strength is
        // read after that.
        mission.run->inGameHeroList = heroes;
        InGame_Team::setupInGameTeam(heroes);
        mission.startBattle();
        std::map<Element::Type, double> attack;
        for (auto& hero : heroes) attack[hero->element.type] += hero->realAtk_plus_skillFix();
        EXPECT_EQ(attack, totals.attack) << name;
        EXPECT_EQ(heroes.front()->team->hitPoints.maxHp, totals.hp) << name;
    }
}
