/*
 * Builds the requests that open a mission, report its end, revive a team and draw the turn limit
 * reward, and turns the replies into the header's structs. Each request pairs its fields with a
 * function that reads the reply later. Besides filling a struct, these readers hand sections of
 * the reply to ResponseParserHelper, which updates the user's data as a side effect. A start reply
 * then becomes the battle's state through createRun.
 */
#include "game/battle/flow/BattleRequests.h"

#include "game/core/Secrets.h"
#include "game/model/Entries.h"
#include "game/model/NotificationZManager.h"
#include "game/model/ResponseParserHelper.h"
#include "game/model/User.h"
#include "game/net/ActionName.h"
#include "game/net/ServerConnection.h"

#include <boost/json/serialize.hpp>

using boost::json::serialize;

namespace {
constexpr auto userSectionWanted = R"({"us":[]})";

// Start and continue replies share this section; the -1 set beforehand is what stands for no
// price.
int continuePrice(const Dict& reply) {
    int credit = -1;
    readOptional(objectAt(reply, "continue_requirement"), "credit", credit);
    return credit;
}

// Builds the team from the reply, not from the user's own teams. An empty slot gets no entry in
// teamHeroDict, so whoever looks up a role must be ready not to find it. A reply without a
// user_team object throws here, which makes the whole start fail.
std::shared_ptr<const UserHeroTeam> battleTeam(int team_id, const Dict& reply) {
    auto team = std::make_shared<UserHeroTeam>();
    team->team_id = team_id;
    int friendStatus = 0;
    readOptional(reply, "friend_status", friendStatus);
    using enum UserHeroTeam::JobRoll;
    for (auto [key, role] : {std::pair{"leader", Leader},
                             {"member_1", Member_1},
                             {"member_2", Member_2},
                             {"member_3", Member_3},
                             {"friend", Friend}}) {
        auto& hero = objectAt(reply.at("user_team").as_object(), key);
        if (hero.empty()) continue;
        team->teamHeroDict[role] = role == Friend
                                       ? std::make_shared<UserHero>(hero, static_cast<FriendStatus>(friendStatus))
                                       : std::make_shared<UserHero>(hero);
    }
    return team;
}

std::shared_ptr<const UserHeroTeam> teamOf(int team_id) {
    for (auto& team : UserHeroTeam::list())
        if (team->team_id == team_id) return team;
    return nullptr;
}

// Parsing works on a new Map made from the stage's data, so the caller's MapData stays as it is.
// The user's data is updated only after map and team have been read: if either throws, the user's
// section hasn't been applied.
GameStartReply readStart(const Dict& reply, int userHeroTeamId, int friendAccountId, const MapData& map) {
    GameStartReply start;
    int coinPool = 0;
    Dict mapData, skills, mapReward;
    readEntries(reply, "user_game_id", start.userGameId, "map_data", mapData, "enemy_skill_list", skills,
                "district_coin_pool", coinPool, "map_reward", mapReward);
    start.map = std::make_shared<Map>(map);
    start.map->parsingMapData(mapData, skills);
    start.map->parsingMapRewardAndCoinPool(mapReward, coinPool);
    start.team = battleTeam(userHeroTeamId, reply);
    start.friendAccountId = friendAccountId;
    start.continueReuireCredits = continuePrice(reply);
    ResponseParserHelper::update(objectAt(reply, "i"));
    // Has to follow the update, which may have changed the energy compared here. With full energy,
    // without a user or at tutor_step 1 and below, nothing is scheduled.
    if (auto user = User::current(); user && user->tutor_step > 1 && user->energy < user->max_energy)
        NotificationZManager::GetInstance().scheduleNewNotification(ReceiveType::STA_Full,
                                                                    user->energyFullyRecoveredTime(), nullptr, true);
    return start;
}

GameEndReply readEnd(const Dict& reply, int team_id, int friendHeroId, int friendHeroLevel) {
    GameEndReply end;
    int turnLimitReward = 0;
    readEntries(reply, "turn_limit_reward", turnLimitReward, "completed_achievement_count",
                end.completedAchievementCount);
    readOptional(reply, "world_boss_progress", end.world_boss_progress);
    end.challengeSuccess = turnLimitReward == 1;

    // The section nests a second object of the same name: the inner one becomes gainedReward, the
    // outer one updates the user. The team is looked up after both updates; without a reward it
    // stays null.
    if (auto& given = objectAt(reply, "reward"); !given.empty()) {
        end.gainedReward.emplace(objectAt(given, "reward"));
        ResponseParserHelper::update(given);
        ResponseParserHelper::updateUserHeroes(given, false);
        end.lastGameTeam = teamOf(team_id);
    }
    auto& sections = objectAt(reply, "i");
    // Only the first friend counts, and is given the hero id and level that the report carried.
    if (auto& friends = listAt(sections, "uf"); !friends.empty()) {
        auto helper = std::make_shared<UserFriend>(friends.front().as_object());
        helper->setFriendDummyHero(friendHeroId, friendHeroLevel);
        end.lastGameFriend = std::move(helper);
    }
    if (sections.contains("uwb")) end.worldBossInfo = std::make_shared<WorldBossInfo>(objectAt(sections, "uwb"));
    return end;
}
} // namespace

// The reader captures by value, so it owns a copy of the whole MapData and the reply may arrive
// after the caller's is gone. An askedAt of 0 sends no time at all.
Request<GameStartReply> ActionGameStart(int userHeroTeamId, int friendAccountId, const MapData& map,
                                        std::int64_t askedAt) {
    Dict fields{{"c", "g"},
                {"a", "s"},
                {"f", friendAccountId},
                {"h", userHeroTeamId},
                {"m", map.map_id},
                {"i", userSectionWanted}};
    if (askedAt) fields["ts"] = askedAt;
    return {ActionName::ACTION_GAMESTART, std::move(fields), [=](const Dict& reply) {
                try {
                    return readStart(reply, userHeroTeamId, friendAccountId, map);
                } catch (const std::exception&) { // the server shouldn't wait for a mission that nobody plays
                    // Stays 0 if the reply has no id, and then there is nothing to give up. The
                    // exception goes on either way.
                    int id = 0;
                    readOptional(reply, "user_game_id", id);
                    if (id) ServerConnection::GetInstance().sendQuietly(giveUpMission(id, map.map_id));
                    throw;
                }
            }};
}

// Needs a reply whose map and team are set. The run shares the map with the reply instead of
// copying it, so what the battle changes in it shows in both.
std::shared_ptr<InGameData> GameStartReply::createRun(MissionThemeType missionThemeType, int energy,
                                                      std::vector<MissionAchievement> missionBonusList,
                                                      int world_boss_id) const {
    auto made = std::make_shared<InGameData>();
    auto& run = *made;
    run.userGameId = userGameId;
    run.missionThemeType = missionThemeType;
    run.isInGameScene = true;
    run.map = map;
    run.energy = energy;
    run.team_id = team->team_id;
    run.inGameHeroList = InGame_Hero::createFrom(*team);
    InGame_Team::setupInGameTeam(run.inGameHeroList);
    run.currentDistrictId = map->start_district_id;
    run.turnRewardCount = map->turn_limit;
    run.friendAccountId = friendAccountId;
    if (auto helper = team->teamHeroDict.find(UserHeroTeam::JobRoll::Friend); helper != team->teamHeroDict.end()) {
        run.friendHeroId = helper->second->heroId;
        run.friendHeroLevel = helper->second->level;
    }
    run.continueRequireCredits = continueReuireCredits;
    run.missionBonusList = std::move(missionBonusList);
    run.world_boss_id = world_boss_id;
    return made;
}

// Lists and objects travel as JSON text inside a string field: districts 3 and 5 become "[3,5]".
// The field i names the sections wanted back, and an id of -1 leaves its section out: friend
// account 7 without a world boss gives {"uf":{"account_id":7}}, and with neither the field is
// missing.
Request<GameEndReply> ActionGameEnd(const MissionReport& report) {
    auto ids = [](const std::vector<int>& list) { return serialize(List(list.begin(), list.end())); };
    Dict fields{{"c", "g"},
                {"a", "e"},
                {"g", report.userGameId},
                {"m", report.mapId},
                {"p", ids(report.exploratedDistrictIdList)},
                {"w", report.win ? 1 : 0},
                {"l", report.totalTurnPlayed},
                {"u", report.usedAutoMode ? 1 : 0},
                {"o", ids(report.chestOpenedList)},
                {"s", report.statistics.ToJson(Secrets::current().requestSalt)}};
    if (report.gainedReward) fields["r"] = serialize(report.gainedReward->rewardDict);
    Dict wanted;
    if (report.world_boss_id != -1) wanted["uwb"] = {{"w", report.world_boss_id}};
    if (report.friendAccountId != -1) wanted["uf"] = {{"account_id", report.friendAccountId}};
    if (!wanted.empty()) fields["i"] = serialize(wanted);
    if (report.madeAt) fields["ts"] = report.madeAt;
    return {ActionName::ACTION_GAMEEND, std::move(fields),
            [team = report.team_id, hero = report.friendHeroId, level = report.friendHeroLevel](const Dict& reply) {
                return readEnd(reply, team, hero, level);
            },
            false};
}

// Borrows the fields of an end report in which only the two ids are set, and drops its reader, so
// nothing from the reply is applied.
Request<void> giveUpMission(int userGameId, int mapId) {
    return {ActionName::ACTION_GAMEEND, ActionGameEnd({.userGameId = userGameId, .mapId = mapId}).fields, {}, false};
}

Request<int> ActionGameContinue(int userGameId, int mapId, const std::string& adTransactionId, std::int64_t askedAt) {
    Dict fields{{"c", "g"}, {"a", "r"}, {"g", userGameId}, {"m", mapId}};
    if (!adTransactionId.empty()) fields["u"] = adTransactionId;
    fields["i"] = userSectionWanted;
    if (askedAt) fields["ts"] = askedAt;
    return {ActionName::ACTION_GAMECONTINUE, std::move(fields), [](const Dict& reply) {
                ResponseParserHelper::update(objectAt(reply, "i"));
                return continuePrice(reply);
            }};
}

Request<TurnLimitReward> ActionClaimTurnLimitReward(int userGameId, int mapId) {
    return {ActionName::ACTION_CLAIM_TURN_LIMIT_REWARD,
            {{"c", "g"}, {"a", "c"}, {"g", userGameId}, {"m", mapId}},
            [](const Dict& reply) {
                TurnLimitReward claimed;
                readEntries(reply, "drawn", claimed.drawnRewardIdx);
                // The result of updateReward only tells whether there was a reward. If not,
                // rewardClaimed stays empty although an index was drawn.
                if (auto given = ResponseParserHelper::updateReward(reply))
                    claimed.rewardClaimed.emplace(objectAt(objectAt(reply, "reward"), "reward"));
                return claimed;
            }};
}
