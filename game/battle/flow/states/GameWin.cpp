/*
 * Settles a won battle and leads to the next one, or to the report and the lobby when the route is
 * done. The run is brought up to date first: kills, boss zone, rewards, effects, board and
 * district. Then it is saved, and only after that does the scene change or the report go out.
 * Several steps read what earlier ones have written, so their order matters.
 */
#include "engine/scene/World.h"
#include "game/battle/flow/BattleRoute.h"
#include "game/battle/flow/EffectCountdown.h"
#include "game/battle/flow/GameStates.h"
#include "game/battle/flow/RewardIcons.h"
#include "game/core/InfoController.h"

Routine GameWin_GameState::play() {
    game.enableInput(false, false);
    auto* next = run.getNextDistrict();
    bool missionCompleted = !next || next->type == District::DistrictType::end;
    // Must precede settleBossZone(), which raises bossGetKilledCount. With three entries in
    // bossHpDivideList, the second victory would otherwise count as the final kill.
    countKills(run, run.statistics);
    settleBossZone();
    run.totalTurn += run.currentTurn;
    --run.turnRewardCount;
    run.updateDamageRecords();
    // Stopping also sets the end time; between battles the clock only pauses and the next opening
    // resumes it.
    if (missionCompleted)
        game.playClock.stop();
    else
        game.playClock.pause();
    co_await gainRewards();

    // Lets the next chest district choose a new place for its key.
    run.keyCoor = {-1, -1};
    for (auto& release : game.traps().updateTrapEffectTurn()) co_await display.trapStrike(std::move(release));
    game.traps().updateTeamTrapState();
    for (auto& hero : run.inGameHeroList) {
        clearHeroEffects(*hero);
        hero->stateShieldList.clear(); // leaders give theirs anew in each battle
        hero->activeSkillUsageCount = hero->passiveSkillUsageCount = 0;
    }
    clearGlobalEffects(run.globalSkillEffectData);
    run.globalAuraEffectData.removeAuraDisplay();
    auto& leader = *run.leaderHero();
    leader.updateHpMaxAndCurrent(false);
    if (!leader.alive()) leader.updateCurrentAssignedHp(1); // felled by poison, before the blow that won
    // The next opening passes these dice to spawnInitialDices.
    run.serializableGridInfoDict = game.board().getCurrentGridInfoDict(true);
    updateExploration(run, missionCompleted);
    // From here on the current district is the next one, so whatever concerns the battle just won
    // has to be done above.
    if (next) setDistrict(run, *next);
    run.reportPending = missionCompleted;
    // The won report counts kills once more from this list, so it has to be empty by then.
    if (missionCompleted) run.inGameEnemyList.clear(); // they have been counted
    game.services.saveSnapshot(run, false);

    if (missionCompleted)
        co_await endMission();
    else
        display.leaveBattle(BattleDisplay::Next::Battle);
}

void GameWin_GameState::settleBossZone() {
    auto* zone = run.currentBossZone();
    if (!zone) return;
    if (zone->fightingWithBoss) {
        zone->guessBossFailCount = 0;
        ++zone->bossGetKilledCount;
    } else {
        ++zone->guessBossFailCount;
    }
    // A boss that is not finally dead waits in another district.
    if (!zone->isBossDead()) zone->bossMoveToNextRandomDistrict(*run.getCurrentDistrict(), run.random);
}

Routine GameWin_GameState::gainRewards() {
    Reward gained;
    auto add = [&](const std::optional<Reward>& reward) {
        if (reward) gained.addReward(*reward);
    };
    add(run.getCurrentDistrict()->districtReward);
    for (auto& enemy : run.inGameEnemyList) add(enemy->dropReward);
    // Relies on settleBossZone() having counted this victory, so the reward comes with the last
    // one only.
    if (auto* zone = run.currentBossZone(); zone && zone->isBossDead()) add(zone->bossReward);
    if (!run.allDistrictGainedReward) run.allDistrictGainedReward.emplace();
    run.allDistrictGainedReward->addReward(gained);
    // Not a coroutine: the rewards are in the run as soon as this is called, and only the display
    // is left to await.
    return display.battleWon(takeRewards(gained, run));
}

Routine GameWin_GameState::farewell() {
    if (!run.skipped_dialog && !run.map->leaveMap_DialogDataList.empty())
        run.skipped_dialog = co_await display.showDialog(run.map->leaveMap_DialogDataList);
    co_await display.missionWon();
}

// The mission is over only when the server knows it.
Routine GameWin_GameState::endMission() {
    // Taken from the run before the report is sent, and handed to the lobby afterwards.
    auto record = std::make_shared<EndGameTempData>(EndGameTempData::of(run));
    co_await game.sendReport(MissionReport::won(run), record, farewell());
    InfoController::GetInstance().setInstanceInfo(record);
    game.services.track(BattleServices::Event::StageComplete, run);
    game.world().clock.scale = 1;
    display.leaveBattle(BattleDisplay::Next::Lobby);
}
