/*
 * Plays missions through GameController with services and a display made for tests. A test adds
 * districts with battle, closes the route with end, may fix the first dice with lay, and then goes
 * through startBattle and endMove. It looks at run, at what services recorded (reports, events,
 * requested continues) and at where display left to. Battles take the district numbers from 2 on,
 * after the start at 1. Time passes as world is run, and restart goes on from services.snapshot,
 * so a test can stage a lost reply or a closed game.
 */
#include "TestMission.h"
#include "game/core/InfoController.h"

#include <gtest/gtest.h>

using DistrictType = District::DistrictType;
using Event = BattleServices::Event;

struct BattleFlow : testing::Test, TestMission {
    // The first board of all battles: so many dice of each element in a row of its own
    void lay(std::initializer_list<std::pair<DicePreset, int>> rows) {
        auto field = TestServices::plainField();
        int row = 0;
        for (auto& [dice, count] : rows) {
            for (auto& tile : field->layout.zoneData)
                if (tile.z == row && tile.x < count) tile.diceIdList = {static_cast<int>(dice)};
            // The free row in between keeps the laid rows from touching and joining.
            row += 2;
        }
        // The zones share this one field, so a change made through fields[2] shows in the others
        // too.
        for (int zone = 2; zone < 6; ++zone) services.fields[zone] = field;
    }
    InGame_Hero& leader() { return *run->leaderHero(); }
};

TEST_F(BattleFlow, AMissionIsWonBattleByBattle) {
    battle({1});
    battle({1, 1}).districtReward = Reward(Dict{{"coin", 5}});
    end();
    // Six Water dice lie ready as a block, so the move ends in a strike, and an enemy of 1 falls
    // to it.
    lay({{DicePreset::Water, 6}});
    startBattle();
    EXPECT_EQ(run->battleRoute, (std::vector{1, 2, 3, 4}));
    endMove();
    ASSERT_EQ(display.left, BattleDisplay::Next::Battle);
    EXPECT_EQ(run->currentDistrictId, 3);
    EXPECT_TRUE(services.reports.empty());

    services.lostReplies = 2;
    startBattle();
    endMove();
    ASSERT_EQ(display.left, BattleDisplay::Next::Lobby);
    EXPECT_EQ(display.errors, 2) << "the report is sent until it gets through";
    ASSERT_EQ(services.reports.size(), 1u);
    auto& report = services.reports[0];
    EXPECT_TRUE(report.win);
    // The route also had 1 and 4, but the report names just the two battles, each won in one turn.
    EXPECT_EQ(report.exploratedDistrictIdList, (std::vector{2, 3}));
    EXPECT_EQ(report.totalTurnPlayed, 2);
    EXPECT_EQ(toValue(report.statistics.enemy_kill).as_object().size(), 3u);
    EXPECT_EQ(report.gainedReward->TryGetCoin(), 5);
    EXPECT_EQ(InfoController::GetInstance().getInstanceInfo<EndGameTempData>()->completedGameId, 77);
    EXPECT_EQ(services.events, std::vector{Event::StageComplete});

    InGameData saved;
    // unanswered holds the state saved while a request had no reply yet. The kills have to survive
    // saving, or a restart would send a different report.
    saved.fromValue(decodeMessagePack(services.unanswered));
    EXPECT_TRUE(saved.reportPending) << "a restart before the confirmation reports it again";
    EXPECT_EQ(toValue(MissionReport::won(saved).statistics.enemy_kill), toValue(report.statistics.enemy_kill));
}

TEST_F(BattleFlow, WhoWinsGoesOnThoughPoisonFelledTheTeamBefore) {
    battle({1});
    battle({1});
    end();
    lay({{DicePreset::Water, 6}});
    startBattle();
    // Brings the team to exactly 0 before the strike that wins. The victory still counts, and the
    // next battle starts with 1 hit point.
    leader().updateCurrentHp(-leader().currentHp());
    endMove();
    ASSERT_EQ(display.left, BattleDisplay::Next::Battle);
    startBattle();
    EXPECT_FALSE(display.left);
    EXPECT_EQ(leader().currentHp(), 1);
}

TEST_F(BattleFlow, AStageHasALastWordUnlessStoriesWereSkipped) {
    battle({1});
    end();
    run->map->leaveMap_DialogDataList = {7};
    for (bool skipped : {false, true}) {
        run->skipped_dialog = skipped;
        display.stories.clear();
        lay({{DicePreset::Water, 6}});
        startBattle();
        endMove();
        EXPECT_EQ(display.left, BattleDisplay::Next::Lobby);
        EXPECT_EQ(display.stories, skipped ? std::vector<int>() : std::vector{7});
        run->currentDistrictId = 1; // the same mission once more
        run->firstTimeInGameScene = true;
        // The first pass killed the enemy of district 2, so the second one needs a new enemy to
        // win against.
        run->map->districtDict[2].inGameEnemyList = {enemy(21, 1, 1)};
    }
}

TEST_F(BattleFlow, ADefeatedTeamContinuesForItsPriceOrGivesUp) {
    battle({1000000}).inGameEnemyList[0]->attack = 1000000;
    end();
    run->continueRequireCredits = 3;
    services.credits = 5;
    display.continues = 2;
    services.lostReplies = 1;
    startBattle();
    // The enemy does not fell the team in the first turn, so this move ends in a normal new one.
    // The next brings the defeat and the revival, which opens turn 3.
    endMove();
    EXPECT_TRUE(game->canPause());
    auto whole = leader().maxHp();
    leader().team->hitPoints.maxHp /= 2; // as an effect had left it that ends with the defeat
    // The signatures decide what the revival keeps: the first shield comes from a leader skill and
    // stays, the second goes although its duration has not run out.
    leader().stateShieldList = {{State::Poison, "u:1_ls_id:2", -1, true}, {State::Stun, "u:0_id:1", 9}};
    endMove();
    EXPECT_TRUE(game->canPause()) << "revived";
    EXPECT_TRUE(leader().isInStateShield(State::Poison)) << "what a leader gives outlasts a defeat";
    EXPECT_FALSE(leader().isInStateShield(State::Stun));
    EXPECT_EQ(leader().maxHp(), whole);
    EXPECT_EQ(leader().currentHp(), whole);
    // The first continue takes 3 of the 5 credits and raises the price to 4, which the remaining 2
    // cannot pay at the next defeat.
    EXPECT_EQ(services.credits, 2);
    EXPECT_EQ(run->continueRequireCredits, 4);
    EXPECT_EQ(run->currentTurn, 3);
    ASSERT_EQ(services.continuesAsked.size(), 2u);
    EXPECT_EQ(services.continuesAsked[0], services.continuesAsked[1]) << "the same request, since its reply was lost";

    endMove();
    endMove();
    EXPECT_EQ(display.left, BattleDisplay::Next::Lobby) << "too few credits for the next one";
    ASSERT_EQ(services.reports.size(), 1u);
    EXPECT_FALSE(services.reports[0].win);
    EXPECT_EQ(services.events, (std::vector{Event::StageFail, Event::StageContinue, Event::StageFail}));
}

TEST_F(BattleFlow, AContinueIsPaidOnceThoughTheGameWasClosed) {
    battle({1000000}).inGameEnemyList[0]->attack = 1000000;
    end();
    run->continueRequireCredits = 3;
    services.credits = 5;
    display.continues = 1;
    startBattle();
    endMove();
    // This effect lasts until its resetEvent, so its absence at the end shows that the revived
    // game went on into a new turn.
    leader().skillEffectData.skillEffectDataList = {
        {{.lastForever = true, .resetEvent = TriggerEvent::OnTurnReset, .skillSignature = "u:1_ls_id:2"}}};
    endMove();
    auto asked = services.continuesAsked;
    ASSERT_EQ(asked.size(), 1u);
    // Stages a game closed after the request went out and before its reply came. The restart has
    // to send the same request again by itself, as display had a single yes to give and has given
    // it.
    services.snapshot = services.unanswered;
    restart();
    EXPECT_TRUE(game->canPause()) << "revived without another question";
    asked.push_back(asked[0]);
    EXPECT_EQ(services.continuesAsked, asked);
    EXPECT_TRUE(leader().skillEffectData.skillEffectDataList.empty()) << "a new turn has begun";
}

TEST_F(BattleFlow, ARefusedContinueIsForgottenThoughTheGameWasClosed) {
    battle({1000000}).inGameEnemyList[0]->attack = 1000000;
    end();
    run->continueRequireCredits = 3;
    services.credits = 5;
    services.refuses = true;
    display.continues = 1; // then he gives up
    startBattle();
    endMove();
    endMove();
    ASSERT_EQ(display.left, BattleDisplay::Next::Lobby);
    ASSERT_EQ(services.continuesAsked.size(), 1u);
    // The refusal has to clear the pending request from the save, or this restart would send it
    // once more.
    restart();
    EXPECT_EQ(services.continuesAsked.size(), 1u) << "nothing is paid without a question";
}

TEST_F(BattleFlow, WithoutAContinueADefeatEndsTheMission) {
    battle({1000000}).inGameEnemyList[0]->attack = 1000000;
    end();
    run->missionThemeType = MissionThemeType::WorldBoss;
    startBattle();
    endMove();
    endMove();
    EXPECT_EQ(display.left, BattleDisplay::Next::Lobby);
    auto record = InfoController::GetInstance().getInstanceInfo<EndGameTempData>();
    EXPECT_EQ(record->layerBtnChosen, LoseAdviceChoice::Upgrade);
    EXPECT_EQ(record->missionThemeType, MissionThemeType::WorldBoss);
}

TEST_F(BattleFlow, ThePlayerMayQuitBetweenTwoMoves) {
    battle({1000000});
    end();
    startBattle();
    // The cast to a reference throws if the current state takes no input, which fails the test.
    // inputStart sets the clock running, and the quit during the move is not obeyed.
    dynamic_cast<IGameStateInput&>(*game->gameState()).inputStart();
    game->quitMission();
    world.run(1);
    EXPECT_FALSE(display.left) << "not while the clock runs";
    endMove();
    run->recordTotalDamage(500); // by a skill
    game->quitMission();
    settle();
    EXPECT_EQ(display.left, BattleDisplay::Next::Lobby);
    EXPECT_FALSE(services.reports.at(0).win);
    EXPECT_GE(services.reports.at(0).statistics.cumulative_damage, 500);
    EXPECT_EQ(services.events, std::vector{Event::StageExist});
}

TEST_F(BattleFlow, AutomaticPlayTakesOverAndHandsBack) {
    battle({1000000});
    end();
    startBattle();
    game->setAutoMode(true);
    auto reaches = [&](int turn) {
        return world.runUntil([&] { return run->currentTurn == turn && game->canPause(); }, 60);
    };
    ASSERT_TRUE(reaches(3));
    EXPECT_GT(run->totalDiceCleared, 0);
    auto& board = game->board();
    auto dice = [&] { return board.getCurrentGridInfoDict(false); };
    game->setPaused(true);
    // Compares the whole board over 20 of world time: while paused, automatic play may neither end
    // the turn nor move a die.
    auto before = toValue(dice());
    world.run(20);
    EXPECT_EQ(run->currentTurn, 3);
    EXPECT_EQ(toValue(dice()), before);
    game->setPaused(false);
    game->setAutoMode(false);
    ASSERT_TRUE(reaches(4)) << "the turn under way goes on";
    world.run(20);
    EXPECT_EQ(run->currentTurn, 4) << "the next one is the player's";

    game->setAutoMode(true);
    world.run(0.3);
    game->setPaused(true);
    game->quitMission();
    settle();
    EXPECT_EQ(display.left, BattleDisplay::Next::Lobby);
    EXPECT_TRUE(services.reports.at(0).usedAutoMode);
}

TEST_F(BattleFlow, AutomaticPlayFindsItsWayOutThoughATrapHoldsEachBlock) {
    auto& district = battle({1000000});
    // Without an attack the team lasts through the 300 that the search may take.
    district.inGameEnemyList[0]->attack = 0;
    district.diceLimits = {0.07f, 0, 0}; // these three
    end();
    lay({{DicePreset::Fire, 3}});
    ZoneTrap ice;
    ice.zone_trap_id = ice.type = static_cast<int>(TrapType::DiceSeal);
    ice.init();
    // This has to follow lay, which replaces the field. The tile names its trap by zone_trap_id,
    // so the same id must be in zoneTrapList.
    services.fields[2]->zoneTrapList = {ice};
    for (auto& tile : services.fields[2]->layout.zoneData)
        if (tile.x == 1 && tile.z == 0) tile.trapIDList = {ice.zone_trap_id};
    startBattle();
    game->setAutoMode(true);
    EXPECT_TRUE(world.runUntil([&] { return run->totalDiceCleared > 0; }, 300));
}

TEST_F(BattleFlow, AutomaticPlayJoinsPairs) {
    auto& district = battle({1000000});
    district.diceLimits = {0.09f, 0, 0}; // these four
    end();
    // The four dice start as two pairs with a free row between them. To clear three or more,
    // automatic play has to bring the pairs together.
    lay({{DicePreset::Fire_Water, 2}, {DicePreset::Fire_Water, 2}});
    startBattle();
    game->setAutoMode(true);
    ASSERT_TRUE(world.runUntil([&] { return run->currentTurn == 2; }, 60));
    EXPECT_GE(run->totalDiceCleared, 3);
}

TEST_F(BattleFlow, ADefeatEndsAutomaticPlay) {
    battle({1000000}).inGameEnemyList[0]->attack = 1000000;
    end();
    run->continueRequireCredits = 3;
    services.credits = 5;
    display.continues = 1;
    startBattle();
    game->setAutoMode(true);
    ASSERT_TRUE(world.runUntil([&] { return !services.continuesAsked.empty() && game->canPause(); }, 60));
    int turn = run->currentTurn;
    world.run(20);
    EXPECT_EQ(run->currentTurn, turn);
    EXPECT_FALSE(run->autoMode);
    leader().updateCurrentHp(-leader().currentHp());
    game->setAutoMode(true);
    EXPECT_FALSE(run->autoMode) << "nobody switches it on while the team lies there";
}

TEST_F(BattleFlow, InAFeverTheTurnGoesOn) {
    battle({1000000});
    end();
    startBattle();
    run->feverMode = true;
    // While feverMode is on, ending a move leads into the fever state and leaves the turn number
    // alone. Turning it off is what lets turn 2 begin.
    endMove();
    ASSERT_TRUE(game->isInGameState<TurnFeverStart_GameState>());
    EXPECT_EQ(run->currentTurn, 1);
    world.run(20);
    EXPECT_EQ(run->currentTurn, 1) << "it has no clock";
    run->feverMode = false;
    EXPECT_TRUE(world.runUntil([&] { return run->currentTurn == 2 && game->canPause(); }, 20));

    run->feverMode = true;
    game->setAutoMode(true);
    EXPECT_TRUE(world.runUntil([&] { return run->currentTurn == 4; }, 120)) << "automatic play ends it by itself";

    // The using line makes healedShare public here, so the test can call it directly. The share
    // grows from a tenth at 2 to the whole at 7.
    struct Fever : TurnFeverEnd_GameState {
        explicit Fever(GameController& game) : TurnFeverEnd_GameState(game, {}) {}
        using TurnFeverEnd_GameState::healedShare;
    } fever(*game);
    EXPECT_FLOAT_EQ(fever.healedShare(2), 0.1f);
    EXPECT_FLOAT_EQ(fever.healedShare(3), 0.2375f);
    EXPECT_FLOAT_EQ(fever.healedShare(7), 1);
}

TEST_F(BattleFlow, BlocksHealChargeAndCount) {
    battle({1000000});
    end();
    lay({{DicePreset::Heart, 4}, {DicePreset::Fire_Water, 3}});
    services.battleSettings.elementDiceCDList = {1, 2, 3};
    startBattle();
    leader().updateCurrentAssignedHp(1000);
    int charge = run->inGameHeroList[1]->activeSkill_Current_CD;
    // No die has moved, so the laid blocks have to be looked for by hand before the input ends.
    game->board().checkIfCreatedAnyBlocks();
    dynamic_cast<IGameStateInput&>(*game->gameState()).inputEnd();
    world.step();
    EXPECT_GE(leader().currentHp(), 1000 + 1000) << "4 hearts heal a fifth of 5000";
    // elementDiceCDList goes by a die's number of elements: 4 hearts at 1 and 3 double dice at 2
    // make 4 + 6 = 10. The checks are bounds, so other dice may be cleared along with these.
    EXPECT_LE(run->inGameHeroList[1]->activeSkill_Current_CD, charge - 4 - 6);
    EXPECT_GE(run->totalDiceCleared, 7);
    EXPECT_GE(run->statistics.dice_clear[5], 4);
    EXPECT_GE(run->statistics.multi_element_dice_clear[2], 3);
}

TEST_F(BattleFlow, TheTurnHasItsTime) {
    battle({1000000});
    end();
    services.battleSettings.inputTime = 5;
    startBattle();
    game->setInGameSpeed(2);
    world.run(60);
    EXPECT_EQ(run->currentTurn, 1) << "the clock starts with the first move";
    dynamic_cast<IGameStateInput&>(*game->gameState()).inputStart();
    EXPECT_EQ(world.clock.scale, 1);
    // Goes to 1 and back to 2 during the move, so the speed restored afterwards must be the one
    // asked for last.
    game->setInGameSpeed(1);
    game->setInGameSpeed(2);
    EXPECT_EQ(world.clock.scale, 1) << "only remembered during a move";
    // 4.9 stays short of the inputTime of 5 and 5.1 is past it, so here the clock alone ends the
    // turn.
    world.run(4.9);
    EXPECT_EQ(run->currentTurn, 1);
    world.run(0.2);
    EXPECT_EQ(run->currentTurn, 2);
    EXPECT_EQ(world.clock.scale, 2);
}

TEST_F(BattleFlow, AChestIsOpenedOnItsKeyCell) {
    auto& chest = battle({1000000}, DistrictType::chest);
    chest.chestReward = Reward(Dict{{"coin", 9}});
    end();
    startBattle();
    ASSERT_NE(run->keyCoor, IntVector2(-1, -1));
    // This is a copy, so found stays valid while the board removes and moves its own dice.
    auto dice = game->board().activeDices();
    auto found = std::ranges::find(dice, Element::Chest, &Dice::diceTopFaceElementType);
    ASSERT_NE(found, dice.end());
    // Everything else makes way, and the chest rolls home.
    std::vector<int> others;
    for (auto& other : dice)
        if (other.id != found->id) others.push_back(other.id);
    int id = found->id;
    game->board().removeDices(others);
    // The die rolls cell by cell, along x and then along z, and its position is looked up anew
    // after each move. The loops end by arriving and in no other way, so the board has to be
    // cleared first.
    while (game->board().find(id)->coordinate.x != run->keyCoor.x)
        game->board().moveDice(id, game->board().find(id)->coordinate.x < run->keyCoor.x ? Direction::right
                                                                                         : Direction::left);
    while (game->board().find(id)->coordinate.z != run->keyCoor.z)
        game->board().moveDice(id, game->board().find(id)->coordinate.z < run->keyCoor.z ? Direction::front
                                                                                         : Direction::back);
    endMove();
    EXPECT_TRUE(run->isChestOpened);
    EXPECT_EQ(run->chestOpenedList, std::vector{2});
    EXPECT_EQ(run->getGainedReward(false).TryGetCoin(), 9);
    EXPECT_EQ(run->statistics.chest_open, 1);
    for (auto& other : game->board().activeDices()) EXPECT_NE(other.diceTopFaceElementType(), Element::Chest);
}

TEST_F(BattleFlow, ARestartGoesOnWhereItWas) {
    battle({1000000});
    end();
    startBattle();
    for (int turn = 0; turn < 4; ++turn) {
        // Plays each turn three times: straight on, from the snapshot taken before it, and from
        // that snapshot without two of its keys, since a save that lacks them must load as well.
        // The whole state has to come out equal, so whatever a move depends on must be in the
        // snapshot.
        auto saved = services.snapshot;
        endMove();
        auto unbroken = run->toValue();
        auto older = decodeMessagePack(saved);
        for (auto* later : {"begunTurn", "afterDefeat"}) older.get_object().erase(later);
        for (auto& snapshot : {saved, encodeMessagePack(older)}) {
            services.snapshot = snapshot;
            restart();
            endMove();
            EXPECT_EQ(difference(run->toValue(), unbroken), "") << turn;
        }
    }
}

TEST_F(BattleFlow, ALessonTakesThePlaceOfAPage) {
    // Static, because member functions of a local class cannot use automatic variables of the
    // test. It is set to 0 separately so that a repeated run starts afresh.
    static int lessons;
    lessons = 0;
    struct Lesson : TurnStart_GameState {
        explicit Lesson(TurnStart_GameState&& page) : TurnStart_GameState(std::move(page)) {}
        Routine afterTurnStart() override {
            ++lessons;
            return {};
        }
    };
    battle({1000000});
    end();
    game = &world.root().addChild("Game").add<GameController>(*run, services, display);
    // The state has to be swapped before startBattle enters it, which is why the controller is
    // made by hand here. The lesson is built by moving from the page it replaces.
    game->replaceState<TurnStart_GameState, Lesson>();
    game->startBattle();
    settle();
    EXPECT_EQ(lessons, 1);
    endMove();
    EXPECT_EQ(lessons, 2);
}

TEST_F(BattleFlow, TheClockCountsOnlyWhilePlaying) {
    battle({1000000});
    end();
    startBattle();
    auto& clock = game->playClock;
    auto played = [&] { return std::lround(clock.playTime()); };
    world.run(10);
    EXPECT_EQ(played(), 10);
    // Of the 21 that pass up to the next check, the 10 without focus do not count.
    world.focusChanged(false);
    world.run(10);
    world.focusChanged(true);
    world.run(1);
    EXPECT_EQ(played(), 11);
    game->setPaused(true);
    world.focusChanged(false);
    world.focusChanged(true);
    world.run(10);
    EXPECT_EQ(played(), 11) << "the pause outlasts lost focus";
    game->setPaused(false);
    world.focusChanged(false);
    game->setPaused(true); // asked for while the game plays by itself
    world.focusChanged(true);
    world.run(10);
    EXPECT_EQ(played(), 11) << "also if it begins meanwhile";
    game->setPaused(false);
    clock.resume();
    world.run(1);
    EXPECT_EQ(played(), 12);
    world.quitting();
    restart();
    // 10 + 1 + 1 = 12. The clock is read through game again, since the reference above was taken
    // from the controller before the restart.
    EXPECT_EQ(std::lround(game->playClock.playTime()), 12) << "and a restart";
}
