/*
 * Fills in what is sent to the server at the end of a mission. A won report is built as a lost one
 * and then extended, so what both share is set in one place. Kills are added to the report's own
 * copy of the statistics, never to the run, so building a report leaves the run unchanged.
 */
#include "game/battle/flow/MissionReport.h"

#include "game/core/DateTimeHelper.h"

MissionReport MissionReport::won(const InGameData& run) {
    MissionReport report = lost(run);
    report.exploratedDistrictIdList = run.exploratedDistrictIdList;
    report.chestOpenedList = run.chestOpenedList;
    report.gainedReward = run.getGainedReward(true);
    report.totalTurnPlayed = run.totalTurn;
    report.win = true;
    report.team_id = run.team_id;
    // The friend fields keep their default of -1 here; the run's 0 is not copied.
    if (run.friendHeroId == 0) return report; // nobody helped
    report.friendAccountId = run.friendAccountId;
    report.friendHeroId = run.friendHeroId;
    report.friendHeroLevel = run.friendHeroLevel;
    return report;
}

MissionReport MissionReport::lost(const InGameData& run) {
    MissionReport report;
    report.userGameId = run.userGameId;
    report.mapId = run.map->map_id;
    report.madeAt = DateTimeHelper::getCurrentTimeStamp();
    report.usedAutoMode = run.usedAutoMode;
    report.statistics = run.statistics;
    report.world_boss_id = run.world_boss_id;
    countKills(run, report.statistics);
    return report;
}

void countKills(const InGameData& run, GamePlayStatistics& statistics) {
    auto* zone = run.currentBossZone();
    // With three entries in bossHpDivideList the boss gets away at counts 0 and 1 and is a kill at
    // 2. The count must not include the current battle yet.
    bool bossEscapes = zone && zone->fightingWithBoss &&
                       zone->bossGetKilledCount + 1 < static_cast<int>(zone->bossHpDivideList.size());
    for (auto& enemy : run.inGameEnemyList)
        if ((!enemy->alive() || enemy->revived) && !(enemy->isBoss && bossEscapes))
            statistics.enemyKill(enemy->enemy_id, 1);
}
