/*
 * Opens a battle, be it the first of a mission, a later one or one resumed after a relaunch. The
 * first state prepares the run and lays the board, the second shows the story, and the third makes
 * the announcements, starts the clock and lets the first skills act. The flag checkedInGame tells
 * a resumed battle from a new one, so that its turn, chest and skills are not begun again. From
 * there it goes on to a turn, or to the defeat if the team has fallen.
 */
#include "game/battle/flow/BattleRoute.h"
#include "game/battle/flow/GameStates.h"

namespace {
bool chestWaits(const InGameData& run) {
    return run.getCurrentDistrict()->type == District::DistrictType::chest && !run.isChestOpened;
}

const char* musicOf(const InGameData& run) {
    auto alive = run.allAlivesInGameEnemyList();
    auto faces = [&](int map_id, int enemy_id) {
        return run.map->map_id == map_id && std::ranges::count(alive, enemy_id, &InGame_Enemy::enemy_id) > 0;
    };
    // These pairs of map and enemy come before the boss zone's music, and only while that enemy is
    // alive.
    if (faces(102, 200052) || faces(103, 200061)) return "#bgm_7";
    auto* zone = run.currentBossZone();
    return zone && zone->fightingWithBoss ? "#bgm_6" : "#bgm_5";
}
} // namespace

void StartGame_GameState::prepareMission() {
    run.battleRoute = generateBattleRoute(run);
    bool atStart = run.currentDistrictId == run.map->start_district_id; // else the map led to a battle
    // A mission begins in the start district, so the run moves on to the first one of the route.
    if (auto* first = run.getNextDistrict(); first && atStart) setDistrict(run, *first);
    game.services.missionStarted(run);
}

Routine StartGame_GameState::play() {
    game.enableInput(false, false);
    // The flag lives in the run, so later battles of the mission find it cleared and keep their
    // route.
    bool missionStarts = std::exchange(run.firstTimeInGameScene, false);
    if (missionStarts) prepareMission();

    auto* bossZone = run.currentBossZone();
    // A boss zone has two fields, one for the boss and one for its minions; any other district
    // brings its own.
    int zoneId = !bossZone                    ? run.getCurrentDistrict()->zone_id
                 : bossZone->fightingWithBoss ? bossZone->bossZoneId
                                              : bossZone->minionsZoneId;
    auto field = game.services.field(zoneId);
    if (!field) throw std::runtime_error(fmt::format("no battle field {}", zoneId));

    bool resumed = run.globalSkillEffectData.checkedInGame;
    if (!resumed) {
        run.currentTurn = 1;
        run.totalDamageInOneTurn = 0;
        // Districts without a chest count as opened, which makes chestWaits() false for them. It
        // depends on the district set in prepareMission().
        run.isChestOpened = run.getCurrentDistrict()->type != District::DistrictType::chest;
    }
    constexpr IntVector2 none(-1, -1);
    bool chest = chestWaits(run);
    // A key place already in the run wins, then the preset of the layout, then a random cell. So a
    // resumed battle keeps its key where it was.
    if (chest && run.keyCoor == none) run.keyCoor = field->layout.presetKey();
    if (chest && run.keyCoor == none) run.keyCoor = field->layout.randomCell(run.random);
    run.zoneTrapList = field->layout.trapCells(field->zoneTrapList);
    game.layBoard(*field);
    co_await display.openBattle(
        {field, chest ? run.keyCoor : none, musicOf(run), StartupStory_GameState::shouldPresentStory(run)});
    if (missionStarts) co_await game.trigger({TriggerEvent::OnFirstTimeInMapScene});

    // What is saved here lays the same board again.
    game.services.saveSnapshot(run, true);
    co_await beforeInitialDices();
    // Takes over the dice kept in the run; resumed tells whether they belong to this battle or to
    // the one before.
    auto dice = game.board().spawnInitialDices(run.serializableGridInfoDict, chest, run.keyCoor, resumed,
                                               field->layout.presetDices());
    co_await display.diceFall(std::move(dice), true);
    co_await afterInitialDices();
    goTo<StartupStory_GameState>();
}

bool StartupStory_GameState::shouldPresentStory(const InGameData& run) {
    return run.isFirstBattleFirstTurn() && !run.skipped_dialog && !run.map->enterMap_DialogDataList.empty();
}

Routine StartupStory_GameState::play() {
    if (shouldPresentStory(run)) {
        game.enableInput(false, true);
        // Once skipped, the dialogs of the boss and of leaving the map stay away too.
        run.skipped_dialog = co_await display.showDialog(run.map->enterMap_DialogDataList);
    }
    goTo<BeforeFirstTimeStartTurn_GameState>();
}

Routine BeforeFirstTimeStartTurn_GameState::play() {
    game.enableInput(false, false);
    bool resumed = run.globalSkillEffectData.checkedInGame;
    bool missionStarts = run.isFirstBattleFirstTurn();
    if (missionStarts) co_await display.announceMission();
    if (chestWaits(run) && !resumed) co_await display.announceChest();
    auto* zone = run.currentBossZone();
    // The exchange comes last, so the flag is used up only when the boss itself is met, not its
    // minions.
    if (zone && zone->fightingWithBoss && std::exchange(zone->firstTimeMeetThisBoss, false)) {
        // Auto mode leaves out the dialog but not the announcement after it.
        if (!run.skipped_dialog && !run.autoMode && !zone->enterBossZone_DialogDataList.empty())
            run.skipped_dialog = co_await display.showDialog(zone->enterBossZone_DialogDataList);
        co_await display.announceBoss();
    }
    // start() sets the time to zero, so a first turn that is resumed must not call it.
    if (missionStarts && !resumed)
        game.playClock.start();
    else
        game.playClock.resume();
    if (!resumed) co_await firstTurnSkills();
    game.save();
    using AfterDefeat = InGameData::AfterDefeat;
    // After 12 turns in earlier battles, turn 3 of this one is number 15. If begunTurn is 15 too,
    // the turn had begun, and even a fallen team goes on to TurnStart.
    bool turnBegun = run.begunTurn == run.totalTurn + run.currentTurn; // such a turn is played to its end
    // If the app was closed during a defeat, GameLose replaces the Turn given here with the stage
    // kept in the run.
    if (run.afterDefeat != AfterDefeat::Nothing || (game.checkIfGameLose() && !turnBegun))
        goTo<GameLose_GameState>(AfterDefeat::Turn);
    else
        goTo<TurnStart_GameState>();
}

// Once a battle
Routine BeforeFirstTimeStartTurn_GameState::firstTurnSkills() {
    // Reaches the save that play() makes after these skills; from then on a relaunch counts as
    // resumed and leaves them out.
    run.globalSkillEffectData.checkedInGame = true;
    co_await game.trigger({TriggerEvent::OnGameStart});
    co_await game.trigger({TriggerEvent::OnHeroTeamHpChanged});
    // Asked for after the triggers above, so enemies felled by them don't strike first.
    for (auto* enemy : run.allAlivesInGameEnemyList())
        if (auto skill = game.skills.checkIfEnemyActiveSkillTrigger(TriggerEvent::OnEnemyPreemptive, *enemy))
            co_await display.enemySkill(std::move(*skill), true);
}
