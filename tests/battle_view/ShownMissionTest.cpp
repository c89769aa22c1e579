/*
 * Plays battles with their full display and compares what the screen shows with the battle's own
 * record. Random players go through whole missions, and after each turn difference() walks over
 * hit points, signs, auras and dice and reports the first mismatch. The other tests prepare one
 * situation each, tap buttons or touch the board as a player would and let the world run on before
 * they look. In these, watch() attaches the display to the mission first, and startBattle() then
 * builds the view that the test takes from the game object. Enemies and run settings that must
 * count from the start are changed before that call.
 */
#include "WatchedBattle.h"
#include "engine/base/Log.h"
#include "engine/text/TextStore.h"
#include "game/battle/flow/BattleRoute.h"
#include "game/core/InfoController.h"
#include "game/core/Texts.h"
#include "game/model/LocalSettingData.h"
#include "game/model/Tuto_Data.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/SoundZManager.h"
#include "tests/battle_flow/RandomPlayer.h"

#include <gtest/gtest.h>

#include <cstdlib>

// Whoever watches changes nothing: the same moves lead to the same end, whatever is shown and however long it takes.
TEST(BattleView, ShownMissionsEndAsSilentOnes) {
    // Plays one mission to its end and returns its record as a value. Both runs of a seed get the
    // same player and the same changes to the heroes, so that watching is the sole difference
    // between them.
    auto play = [](std::uint64_t seed, bool watched) {
        SkillCatalog skills;
        RandomPlayer player(seed, skills);
        player.restarts = false;
        // Of the seeds 1 to 4, the even ones play in automatic mode and the odd ones by the
        // player's moves.
        player.automatic = seed % 2 == 0;
        for (auto& hero : player.mission().run->inGameHeroList) hero->asset_key = "hero_1";
        if (watched) watch(player.mission());
        player.playMission();
        EXPECT_EQ(player.fault, "");
        auto& run = *player.mission().run;
        // The times depend on when and how long a run is played, so they are set to 0 and do not
        // count as a difference.
        run.statistics.start_time = run.statistics.play_time = 0;
        run.statistics.end_time = 0;
        return run.toValue();
    };
    for (std::uint64_t seed = 1; seed <= 4; ++seed)
        EXPECT_EQ(difference(play(seed, false), play(seed, true)), "") << "seed " << seed;
}

// What the screen shows otherwise than it is; empty if nothing
static std::string difference(BattleView& view) {
    std::string found;
    // Keeps just the first mismatch, since later ones often follow from it. The values must be
    // comparable and printable by fmt.
    auto compare = [&](std::string_view what, const auto& shown, const auto& real) {
        if (found.empty() && shown != real) found = fmt::format("{}: {} is shown, not {}", what, shown, real);
    };
    // Slots exist whether or not they are filled, so only those with an EffectMark below them
    // count.
    auto signs = [](const std::vector<Ref<Object>>& slots) {
        return std::ranges::count_if(
            slots, [](const Ref<Object>& slot) { return slot->componentBelow<EffectMark>() != nullptr; });
    };
    auto& run = view.run();
    // The heroes share their hit points, poison and traps, and the leader's record is the one that
    // is read for them.
    auto& leader = *run.leaderHero();
    compare("team", view.hud().hpValueLabel->text(), fmt::format("{}/{}", leader.currentHp(), leader.maxHp()));
    compare("poison", view.hud().poisonSign->activeSelf(), leader.isInState(State::Poison));
    compare("traps", view.hud().trapStateEffectNode->object().activeSelf(), !leader.team->trapStateList.empty());
    for (auto* enemy : view.characters().enemies()) {
        auto& record = enemy->enemy();
        auto name = record.getDebugName();
        compare(name + " down", enemy->isDown(), !record.alive());
        // The body's horizontal scale is above 0 for a living enemy and not for a fallen one, a
        // second sign beside isDown().
        compare(name + " stands", enemy->body().scale().x > 0, record.alive());
        compare(name + " hit points", enemy->info().currentHp(), record.currentHp());
        // What hangs on a fallen enemy, such as its count-down and signs, is no longer compared.
        if (!record.alive()) continue;
        compare(name + " count-down", enemy->info().countDown->text(), std::to_string(record.current_CD));
        compare(name + " shields", enemy->info().shieldInfoList().size(), shieldInfos(record).size());
        // count_if returns a signed number, so ssize keeps the comparison between signed ones.
        compare(name + " states", signs(enemy->info().stateSlots), std::ssize(stateMarks(record.stateList)));
    }
    for (auto& hero : run.inGameHeroList) {
        // Positions count from 1 and containers from 0: the hero at pos 1 is found in container 0.
        auto& node = *view.hud()
                          .heroInfoContainerList[static_cast<std::size_t>(hero->pos) - 1]
                          ->componentBelow<UI_HeroInfoNode>();
        // A charge of 2 must read "2", and from 0 downwards the label must read "GO!".
        int charge = hero->activeSkill_Current_CD;
        compare(hero->getDebugName(), node.countDownValueLabel->text(), charge > 0 ? std::to_string(charge) : "GO!");
        compare(hero->getDebugName() + " sealed", node.skillLockIcon->activeSelf(), hero->isInSkillSeal_ActiveSkill());
        auto states = stateMarks(hero->stateList);
        std::erase_if(states, [](auto& mark) {
            return mark.kind == static_cast<int>(State::Poison);
        }); // the team's, beside its hit points
        compare(hero->getDebugName() + " states", signs(node.stateSlots), std::ssize(states));
    }
    auto& auras = run.globalAuraEffectData;
    auto shown = [](auto& nodes) {
        return std::ranges::count_if(nodes, [](auto& node) { return node->object().activeSelf(); });
    };
    // An aura stays in its dictionary with a duration of 0 or less, but its sign must then be
    // hidden. Only those with time left are counted.
    auto lasting = [](auto& auras) {
        return std::ranges::count_if(auras, [](auto& aura) { return aura.second.duration > 0; });
    };
    compare("raised heroes", shown(view.hud().heroBuffList), lasting(auras.heroBuffEffectDict));
    compare("lowered heroes", shown(view.hud().heroNerfList), lasting(auras.heroNerfEffectDict));
    compare("raised enemies", shown(view.hud().enemyBuffList), lasting(auras.enemyBuffEffectDict));
    compare("lowered enemies", shown(view.hud().enemyNerfList), lasting(auras.enemyNerfEffectDict));
    compare("less or more time", view.hud().globalEffectList[0]->object().activeSelf(),
            run.globalSkillEffectData.inputTimeFix() != 0);

    // The views are keyed by their cell, so each die of the board is looked up by its coordinate
    // and not by its place in a list.
    std::map<IntVector2, const DieView*> dice;
    for (auto* die : view.object().componentsBelow<DieView>()) dice[die->cell()] = die;
    auto& board = view.game().board();
    compare("dice", dice.size(), board.activeDices().size());
    for (auto& real : board.activeDices()) {
        auto cell = std::string(real.coordinate);
        auto shown = dice.find(real.coordinate);
        compare("a die on " + cell, shown != dice.end(), true);
        // Without this break the lines below would read through the end iterator.
        if (shown == dice.end()) break;
        // A die that has finished falling and growing lies at height 0 and has size 1, which is
        // why the callers let the world run before they compare.
        compare("the height on " + cell, shown->second->height, 0.f);
        compare("the size on " + cell, shown->second->size, 1.f);
        // The expected look comes from a second view, freshly made from the same die. It is
        // destroyed at once, because the next call would otherwise find it among the board's dice.
        auto& fresh = view.object().addChild("Fresh").add<DieView>();
        fresh.init(real);
        compare("the right die on " + cell, shown->second->mesh().materials == fresh.mesh().materials, true);
        fresh.object().destroy();
    }
    return found;
}

// Takes a whole number from the environment, or the given default if the variable is not set. Text
// that does not start with a number becomes 0, as atoi does it.
static int number(const char* name, int otherwise) {
    const char* given = std::getenv(name);
    return given ? std::atoi(given) : otherwise;
}

// MISSIONS=1000 looks at more of them, FIRST=seed at a certain one.
TEST(BattleView, AfterEachTurnTheScreenShowsTheBattleAsItIs) {
    auto sink = setLogSink([](LogLevel, std::string_view) {});
    std::string fault;
    int first = number("FIRST", 1), missions = number("MISSIONS", 8);
    // Stops at the first seed with a fault, so that the message names one mission which FIRST can
    // repeat alone.
    for (int seed = first; seed < first + missions && fault.empty(); ++seed) {
        SkillCatalog skills;
        RandomPlayer player(seed, skills);
        player.restarts = false;
        // Goes by pairs of seeds, while the leader skills below go by odd and even ones. Four
        // seeds in a row thus cover each combination: 1 is automatic with the skills, 2 neither, 3
        // has only the skills and 4 is only automatic.
        player.automatic = seed / 2 % 2 == 0;
        auto& mission = player.mission();
        for (auto& hero : mission.run->inGameHeroList) {
            hero->asset_key = "hero_1";
            // Gives the heroes a talent that spreads their attacks, so that one blow can change
            // several enemies at once.
            hero->talentDataList = {{TalentType::SpreadAttack, {{"percentage", 0.3}}}};
        }
        watch(mission);
        std::string unseen;
        // Wraps the function that watch() has installed, so watch() must come first. The old
        // function is copied into the capture, as the new one would call itself if it read
        // mission.shownBy when it runs.
        mission.shownBy = [&, shownBy = mission.shownBy](Object& battle) -> BattleDisplay& {
            auto& shown = static_cast<WatchedBattle&>(shownBy(battle));
            // A full refresh sets the screen right and would hide a rise or fall that had not been
            // shown. The check therefore comes just before it.
            shown.beforeAllIsRefreshed = [&](BattleView& view) {
                // isDown() and alive() being equal means a contradiction: lying but alive has
                // risen unseen, standing but dead has fallen unseen. Only the first case is kept.
                for (auto* enemy : view.characters().enemies())
                    if (enemy->isDown() == enemy->enemy().alive() && unseen.empty())
                        unseen = fmt::format("seed {}: {} {} unseen, shown {}, is {}", seed,
                                             enemy->enemy().getDebugName(), enemy->isDown() ? "rose" : "fell",
                                             enemy->info().currentHp(), enemy->enemy().currentHp());
            };
            return shown;
        };
        player.built =
            [&] { // in every second one the leader adds to full strikes, and the friend makes all of them such
                if (seed % 2 == 0) return;
                // Replaces a hero's leader skills by the given rule and marks it with the hero's
                // own number, for example "12_ls" for userHeroId 12.
                auto give = [&](InGame_Hero& hero, const char* rule) {
                    hero.leaderSkillDataList = loadSkillRules(rule);
                    hero.leaderSkillDataList.at(0).ownner_id = std::to_string(hero.userHeroId) + "_ls";
                };
                give(*mission.run->inGameHeroList.front(), R"([{"id": "2", "triggerEvent": "OnChainReactionDone",
                "triggerChance": 1, "conditionList": [{"condition": {"IsFullStrike": {}}}], "target": "EnemyTeam",
                "effect": {"MakeDamage": {"fixPoint": -1, "baseOn": 0, "percentage": 0.5, "element": 1,
                                          "ignoreDef": 0}}}])");
                give(*mission.run->inGameHeroList.back(),
                     R"([{"id": "1", "triggerEvent": "OnTurnReset", "triggerChance": 1,
                "target": "HeroTeam", "effect": {"FullStrikeTrigger": {"duration": 1}}}])");
            };
        player.lookAtScreen = [&] {
            mission.world.run(1); // what goes on beside the battle ends
            // A change that was missed before a refresh goes first, since the screen may look
            // right again by now.
            return unseen.empty() ? difference(*mission.game->object().component<BattleView>()) : unseen;
        };
        player.playMission();
        // The last stretch of a mission may end without another look at the screen, so unseen is
        // asked once more.
        fault = player.fault.empty() ? unseen : player.fault;
    }
    setLogSink(sink);
    EXPECT_EQ(fault, "");
}

TEST(BattleView, NobodyStandsWhoWasHealedBeforeTheBlowThatFelledIt) {
    TestMission mission;
    mission.battle({900, 1000, 1000});
    mission.end();
    watch(mission);
    // The first battle is district 2. The healing rule is given to the enemy with 900 hit points,
    // fewer than the 1000 of the others, and it acts on the whole enemy team when an enemy dies.
    mission.run->map->districtDict[2].inGameEnemyList[0]->passiveSkillDataList = loadSkillRules(
        R"([{"triggerEvent": "OnEnemyDeath", "triggerChance": 1, "target": "EnemyTeam",
             "effect": {"Healing": {"baseOn": 1, "percentage": 150}}}])");
    mission.startBattle();
    auto& hero = *mission.run->inGameHeroList[1];
    hero.attack = 5000;
    auto& game = *mission.game;
    auto& view = *game.object().component<BattleView>();
    ComboBlock::List fullStrike{{1, hero.element.type, std::vector<int>(6, 1)}};
    // calculateHeroDamage_Final has settled the whole strike in the records before the view begins
    // to show it. The assertion below confirms that nobody is alive there, so any enemy still
    // standing would be an error of the display.
    view.start(view.heroesAttack(game.damage.calculateHeroDamage_Final(fullStrike)));
    ASSERT_TRUE(game.checkIfGameWin());
    mission.world.run(6);
    for (auto* enemy : view.characters().enemies()) EXPECT_TRUE(enemy->isDown()) << enemy->enemy().getDebugName();
}

TEST(BattleView, ABossFleesOnItsFeetUntilItsLastFight) {
    TestMission mission;
    mission.battle({1000, 1000});
    mission.end();
    watch(mission);
    mission.startBattle();
    auto& run = *mission.run;
    auto& view = *mission.game->object().component<BattleView>();
    auto& zone = run.map->bossZoneList.emplace_back();
    // Two shares mean two fights. The first fall, with a kill count of 0, is a flight, and the
    // second, with a count of 1, is the last one.
    zone.bossHpDivideList = {0.5f, 0.5f};
    run.currentBossZoneIdx = 0;
    for (auto& boss : run.inGameEnemyList) {
        boss->isBoss = true;
        // The record must be at 0 before the bar and tryDestroy are started, as both show what has
        // already happened.
        boss->updateCurrentHp(-1000);
        auto& unit = view.characters().enemyOf(*boss);
        view.start(view.updateCharacterHpBarValue(*boss, -1000));
        view.start(unit.tryDestroy());
        mission.world.run(0.5);
        // The count is raised only after the fall has begun, so tryDestroy runs with the number of
        // earlier kills. The fleeing boss first stands idle and walks half a second later.
        bool flees = zone.bossGetKilledCount++ == 0;
        EXPECT_EQ(unit.skeleton().animationName(), flees ? "idle00" : "die00");
        mission.world.run(0.5);
        EXPECT_EQ(unit.skeleton().animationName(), flees ? "walk00" : "die00");
    }
}

TEST(BattleView, NothingLiesOverACloseUp) {
    TestMission mission;
    mission.battle({1000});
    mission.end();
    watch(mission);
    mission.startBattle();
    auto& view = *mission.game->object().component<BattleView>();
    // Brings out the dice timer, so that there is something to fade besides the team's display.
    view.startTimer(6, false);
    // The first round moves the camera to an enemy and expects an opacity of 0, the second one
    // moves it back and expects 1. The move takes 0.2, so after 0.5 the values must be reached
    // exactly.
    for (float seen : {0.f, 1.f}) {
        seen == 0 ? view.ui().mainCameraFollowTarget(view.characters().enemies().front()->object(), {0, 0}, 0.2f)
                  : view.ui().resetCamera(0.2f);
        mission.world.run(0.5);
        EXPECT_EQ(view.hud().team->alpha(), seen);
        EXPECT_EQ(view.hud().diceTimer->object().component<Panel>()->alpha(), seen);
    }
    // The second shake starts 0.1 after the first. However they overlap, the lens must come back
    // to the exact centre and keep no remainder of either.
    for (int blow = 0; blow < 2; ++blow) {
        view.ui().shakeCamera();
        mission.world.run(0.1);
    }
    mission.world.run(0.5);
    EXPECT_EQ(view.board().camera().lensCentre, glm::vec2(0)) << "the board takes touches again";
}

TEST(BattleView, WhoSwitchesSoundOffHearsNothing) {
    TestMission mission;
    mission.battle({1000});
    mission.end();
    watch(mission);
    SoundZManager::GetInstance().UpdateVolume(0, 0);
    // Starting below any volume makes the test fail if nothing is played at all: the 0 expected at
    // the end can only come from a sound that was really there.
    float loudest = -1; // until something sounds
    // Looks at the running sounds whenever the world draws, so that short ones are noticed while
    // they last.
    mission.world.at(World::Stage::Draw).add([&] {
        for (auto& sound : mission.world.service<Sounds>().effects()) loudest = std::max(loudest, sound->volume);
    });
    mission.startBattle();
    EXPECT_EQ(loudest, 0);
}

TEST(BattleView, PauseGoesOnOrGivesUp) {
    TestMission mission;
    mission.battle({1000, 1000});
    mission.end();
    watch(mission);
    mission.startBattle();
    auto& world = mission.world;
    world.tap("menuButton");
    world.run(0.5);
    world.tap("PausePopup/continueButton");
    world.run(0.5);
    EXPECT_FALSE(world.shows("PausePopup"));

    // The back key opens the pause as the menu button does. From here the way leads to the
    // question whether to quit, back from it, and there again.
    world.press(Key::Back);
    world.run(0.5);
    world.tap("PausePopup/quitButton");
    world.run(0.5);
    world.tap("GameQuitPopup/leftButton");
    world.run(0.5);
    EXPECT_TRUE(world.shows("PausePopup")) << "back to where the player came from";
    world.tap("PausePopup/quitButton");
    world.run(0.5);
    // Opening the question must not leave the battle yet; only the right button does, and it
    // reports a single defeat.
    EXPECT_FALSE(mission.display.left);
    world.tap("GameQuitPopup/rightButton");
    mission.settle();
    EXPECT_EQ(mission.display.left, BattleDisplay::Next::Lobby);
    ASSERT_EQ(mission.services.reports.size(), 1u);
    EXPECT_FALSE(mission.services.reports[0].win);
}

TEST(BattleView, ATouchOnTheBoardEndsTheLookAtTheEnemies) {
    TestMission mission;
    mission.battle({1000, 1000});
    mission.end();
    watch(mission);
    mission.startBattle();
    auto& world = mission.world;
    auto& view = *mission.game->object().component<BattleView>();
    world.tap("remainEnemyBtn");
    world.run(0.5);
    ASSERT_TRUE(view.isPanned());
    auto die = mission.game->board().activeDices().back().coordinate;
    // Touches one die and tells whether the board's input holds on to it. The place is worked out
    // anew each time because the camera has moved in between, and a step is needed before the
    // input can have noticed the finger.
    auto touch = [&] {
        glm::vec2 place(view.board().camera().worldToScreen(view.board().placeOf(die)));
        world.service<Input>().touchDown(0, place);
        world.step();
        bool holds = mission.game->input().touching();
        world.service<Input>().touchUp(0, place);
        world.run(0.5);
        return holds;
    };
    // The first touch is spent on leading the view back and must not pick up the die. The second
    // one, at the same die, does.
    EXPECT_FALSE(touch());
    EXPECT_FALSE(view.isPanned());
    EXPECT_TRUE(touch());
}

static void allowAutomaticPlay() { // to who has won the tutorial's stage
    auto& info = InfoController::GetInstance();
    Tuto_Data tutorial;
    tutorial.FinishTutor(Tuto_Step::Finished_STAGE_BATTLE);
    info.setInstanceInfo(std::move(tutorial));
    auto settings = std::make_shared<LocalSettingData>();
    settings->enableAutoMode = 1;
    info.setInstanceInfo(std::shared_ptr<const LocalSettingData>(settings));
}

TEST(BattleView, ASwitchHandsTheDiceToTheGameAndBack) {
    TestMission mission;
    allowAutomaticPlay();
    // With a million hit points the enemy outlives all the turns that are played here.
    mission.battle({1000000});
    mission.end();
    watch(mission);
    mission.startBattle();
    auto& world = mission.world;
    auto& run = *mission.run;
    auto& view = *mission.game->object().component<BattleView>();
    // Reaching a turn means that its number has come up and that the game can be paused again, not
    // merely that the previous strike has begun.
    auto reaches = [&](int turn) {
        return world.runUntil([&] { return run.currentTurn == turn && mission.game->canPause(); }, 60);
    };
    world.tap("remainEnemyBtn");
    world.run(0.5);
    ASSERT_TRUE(view.isPanned());
    world.tap("autoMoveToggle");
    world.run(0.5);
    EXPECT_FALSE(view.isPanned()) << "the dice roll before the player's eyes";
    ASSERT_TRUE(reaches(2));
    EXPECT_GT(run.totalDiceCleared, 0);

    // Switching off does not take back the turn that is under way: it still leads to turn 3, where
    // the dice then wait for the player.
    world.tap("autoMoveToggle");
    ASSERT_TRUE(reaches(3));
    world.run(20);
    EXPECT_EQ(run.currentTurn, 3) << "the player's";
    world.tap("autoMoveToggle");
    world.tap("menuButton"); // at once
    world.run(0.5);
    // Takes the whole grid as a value. The comparison after a wait of 10 shows that automatic play
    // moves no die behind the popup.
    auto dice = [&] { return toValue(mission.game->board().getCurrentGridInfoDict(false)); };
    auto before = dice();
    world.run(10);
    EXPECT_EQ(dice(), before);
    world.tap("PausePopup/continueButton");
    // Waits until the battle is in a phase without pause. The tap that follows must be remembered:
    // no popup comes at once, but it is there when turn 4 begins, and closing it lets turn 5 come.
    ASSERT_TRUE(world.runUntil([&] { return !mission.game->canPause(); }, 60));
    world.tap("menuButton"); // while the heroes strike
    EXPECT_FALSE(world.shows("PausePopup"));
    ASSERT_TRUE(reaches(4));
    world.run(0.5);
    world.tap("PausePopup/continueButton");
    EXPECT_TRUE(reaches(5));
}

TEST(BattleView, APauseThatIsAskedForAtAVictoryComesInTheNextBattle) {
    TestMission mission;
    allowAutomaticPlay();
    // One hit point makes the first battle end at the first blow, while the million of the second
    // keeps it going long enough for the pause to appear.
    mission.battle({1});
    mission.battle({1000000});
    mission.end();
    watch(mission);
    mission.startBattle();
    auto& world = mission.world;
    world.tap("autoMoveToggle");
    // The battle is won here but the display has not left it yet, and the tap falls into just that
    // gap.
    ASSERT_TRUE(world.runUntil([&] { return mission.game->checkIfGameWin(); }, 120));
    world.tap("menuButton");
    ASSERT_TRUE(world.runUntil([&] { return mission.display.left.has_value(); }, 60));
    mission.startBattle();
    EXPECT_TRUE(world.runUntil([&] { return world.shows("PausePopup"); }, 10));
}

TEST(BattleView, GuestsOfTheBallHideWhileTheirStoryIsTold) {
    TestMission mission;
    mission.battle({1000});
    mission.end();
    watch(mission);
    mission.run->map->map_id = 102;
    auto& guest = *mission.run->map->districtDict[2].inGameEnemyList[0];
    guest.enemy_id = 200052;
    guest.asset_key = "hero_52";
    mission.startBattle();
    auto& view = *mission.game->object().component<BattleView>();
    // The same guest is spawned twice under controllers of its own, apart from the battle's
    // characters: as npc_003 while the story is told, and as hero_52 otherwise. Comparing the
    // skeleton data tells which figure was loaded.
    for (auto [story, figure] : {std::pair(true, "npc_003-spine"), {false, "hero_52-spine"}}) {
        auto& fighters = view.object().addChild("Fighters").add<CharacterController>();
        fighters.spawnCharacters(view, story);
        EXPECT_EQ(fighters.enemies()[0]->skeleton().data(), mission.world.service<Skeletons>().find(figure).get());
    }
}

TEST(BattleView, WhatSkillsDestroyDazzlesNobody) {
    TestMission mission;
    mission.battle({1000});
    mission.end();
    watch(mission);
    mission.startBattle();
    auto& view = *mission.game->object().component<BattleView>();
    // Returns the greatest name among the active effects of this kind below the board, or an empty
    // string if there is none.
    auto brightest = [&] { // the effects of larger blocks have higher numbers
        std::string name;
        view.board().object().forEachBelow([&](Object& object) {
            if (object.active() && object.name.find("GFX_01") != std::string::npos) name = std::max(name, object.name);
        });
        return name;
    };
    auto dice = mission.game->board().activeDices();
    // All dice at once go through diceDestroyed and must light up nothing. A block of ten, shown
    // by blockCleared, must, which proves that brightest() can find such an effect at all.
    view.start(view.diceDestroyed({dice.begin(), dice.end()}));
    mission.world.step();
    EXPECT_EQ(brightest(), "");
    view.start(view.blockCleared({{dice.begin(), dice.begin() + 10}, {1, Element::Fire, std::vector<int>(10, 1)}}));
    mission.world.step();
    EXPECT_NE(brightest(), "");
}

TEST(BattleView, TapsAfterAVictoryDoNoHarm) {
    TestMission mission;
    mission.battle({1000});
    mission.battle({1000, 1000});
    mission.end();
    watch(mission);
    mission.startBattle();
    // The record moves on to two enemies while the view still shows the one of the old battle. The
    // tap may neither mix them nor make the view follow early.
    setDistrict(*mission.run, *mission.run->getNextDistrict()); // as a victory does, while the battle still shows
    mission.world.tap("menuButton");
    EXPECT_EQ(mission.run->inGameEnemyList.size(), 2u);
    EXPECT_EQ(mission.game->object().component<BattleView>()->characters().enemies().size(), 1u);
}

TEST(BattleView, ATapOpensASkillAndAnUnchargedOneStays) {
    TestMission mission;
    mission.battle({100000, 100000});
    mission.end();
    watch(mission);
    auto& hero = *mission.run->inGameHeroList[0];
    mission.startBattle();
    auto& world = mission.world;
    world.tap("heroInfoContainerList[0]/button");
    world.run(0.5);
    EXPECT_TRUE(world.shows("heroActiveSkillTrigger"));
    world.tap("heroActiveSkillTrigger/button");
    mission.settle();
    // The button answers the tap by leaving things as they are: the skill is not used and the
    // panel stays open.
    EXPECT_EQ(hero.activeSkillUsageCount, 0);
    EXPECT_TRUE(world.shows("heroActiveSkillTrigger"));
    world.tap("heroInfoContainerList[0]/button");
    world.run(0.5);
    EXPECT_FALSE(world.shows("heroActiveSkillTrigger")) << "a second tap closes it";
}

TEST(BattleView, ASkillThatStrikesOneEnemyAsksWhich) {
    TestMission mission;
    mission.battle({100000, 100000});
    mission.end();
    watch(mission);
    auto& hero = *mission.run->inGameHeroList[0];
    hero.activeSkill_Current_CD = 0;
    hero.activeSkillDesc = "Strikes one enemy";
    // Single_Target leaves the choice of the enemy to the player, and the fixed damage of 100 that
    // ignores defence makes the result predictable.
    hero.activeSkillDataList = loadSkillRules(
        R"([{"triggerChance": 1, "target": "EnemyTeam", "targetFilterList": {"Single_Target": {}},
             "effect": {"MakeDamage": {"fixPoint": 100, "element": -1, "ignoreDef": 1}}}])");
    mission.startBattle();
    auto& world = mission.world;
    auto& enemies = mission.run->inGameEnemyList;
    world.tap("heroInfoContainerList[0]/button");
    world.run(0.5);
    EXPECT_EQ(world.text("activeSkillDescLabel"), "Strikes one enemy");
    // With no enemy chosen yet, the first tap asks for one and moves the view to the enemies
    // instead of striking.
    world.tap("heroActiveSkillTrigger/button");
    world.run(0.5);
    EXPECT_EQ(world.text("activeSkillDescLabel"), localised("[[common_choose_enemy]]"));
    auto& view = *mission.game->object().component<BattleView>();
    EXPECT_TRUE(view.isPanned());
    world.press(Key::Back);
    world.run(0.5);
    EXPECT_FALSE(view.isPanned()) << "he has changed his mind";

    // Backing out has closed the choice, so the way starts again from the hero's button. This time
    // the second enemy is marked before the trigger is tapped again.
    for (auto button : {"heroInfoContainerList[0]/button", "heroActiveSkillTrigger/button"})
        world.tap(button), world.run(0.5);
    auto& characters = view.characters();
    characters.onTargetMarkerClick(characters.enemyOf(*enemies[1]));
    world.run(0.5);
    world.tap("heroActiveSkillTrigger/button");
    mission.settle();
    // 100000 - 100 = 99900 on the marked enemy, and on the second one, not on the first that a
    // default would take.
    EXPECT_EQ(enemies[1]->currentHp(), 99900);
}

TEST(BattleView, ASkillWithNothingToActOnSaysSo) {
    TestMission mission;
    mission.battle({1000});
    mission.end();
    watch(mission);
    auto& hero = *mission.run->inGameHeroList[0];
    hero.activeSkill_Current_CD = 0;
    hero.activeSkillName = "Star shower";
    hero.activeSkillDataList = loadSkillRules(
        R"([{"triggerChance": 1, "target": "EnemyTeam", "targetFilterList": {"Race": {"raceList": [9]}},
             "effect": {"MakeDamage": {"fixPoint": 100, "element": -1, "ignoreDef": 1}}}])");
    mission.startBattle();
    mission.world.tap("heroInfoContainerList[0]/button");
    mission.world.run(0.5);
    EXPECT_EQ(mission.world.text("activeSkillNameLabel"), filled(localised("[[common_no_target]]"), {"Star shower"}));
    EXPECT_FALSE(mission.world.at("heroActiveSkillTrigger/button").component<Button>()->touchable());
}

TEST(BattleView, HeroesCallForTheirSkillsOnlyWhileTheyAnswer) {
    TestMission mission;
    allowAutomaticPlay();
    for (int battles = 0; battles < 2; ++battles) mission.battle({1000});
    mission.end();
    watch(mission);
    for (int hero : {0, 1}) mission.run->inGameHeroList[hero]->activeSkill_Current_CD = 0;
    mission.run->inGameHeroList[1]->isActiveSkillAvailible = false; // a stranger's
    mission.startBattle();
    auto& world = mission.world;
    EXPECT_LT(world.at("heroInfoContainerList[1]/countDownValueLabel").component<Label>()->colour().a, 1);
    // Samples the label's size ten times, 0.1 apart, and takes the largest. A calling label swells
    // beyond 1.1, and a single look could catch it while it is small.
    auto calls = [&] {
        auto& label = world.at("heroInfoContainerList[0]/countDownValueLabel");
        EXPECT_EQ(label.component<Label>()->text(), "GO!");
        float most = 1;
        for (int i = 0; i < 10; ++i) world.run(0.1), most = std::max(most, label.scale().x);
        return most > 1.1f;
    };
    EXPECT_TRUE(calls());
    // The pause keeps automatic play from using the skill, which would change the label for
    // another reason than the one that is tested.
    mission.game->setPaused(true);
    world.tap("autoMoveToggle");
    EXPECT_FALSE(calls());
    EXPECT_FALSE(world.at("remainEnemyBtn").component<Button>()->touchable());
    world.tap("autoMoveToggle");
    EXPECT_TRUE(calls());
    mission.run->autoMode = true;
    mission.startBattle(); // also from its first moment on
    mission.game->setPaused(true);
    EXPECT_FALSE(calls());
}

TEST(BattleView, HoweverManySignsAnEnemyHasNoneReachesWhatLiesAbove) {
    // Heights in the same units as the signs' world positions: the first two are the limits for an
    // enemy alone and beside a boss, and the third is half a sign before scaling.
    constexpr float topLine = 854, bossPlate = 781, half = 26; // of a sign
    for (auto [besideBoss, above] : {std::pair(false, topLine), {true, bossPlate}}) {
        TestMission mission;
        mission.battle({1000, 1000});
        mission.end();
        watch(mission);
        auto& enemies = mission.run->map->districtDict[2].inGameEnemyList;
        auto& enemy = *enemies[0];
        // A figure at double size carries its signs high up, which leaves them little room below
        // the limit.
        enemy.asset_key = "enemy_6";
        enemy.display_size = 2;
        enemies[1]->isBoss = besideBoss;
        mission.startBattle();
        auto& view = *mission.game->object().component<BattleView>();
        // Each round adds one state and one shield, so the enemy carries 2, 4, 6 and finally 8
        // signs.
        for (auto type : {State::Angry, State::Poison, State::Exhaustion, State::Stun}) {
            enemy.stateList.emplace_back().stateType = type;
            enemy.stateList.back().duration = 2;
            enemy.stateShieldList.push_back({type, "", 2});
            view.start(view.updateCharacterStateDisplay(enemy));
            view.start(view.updatEnemyeShieldDisplay(enemy));
            mission.world.run(0.1);
            auto signs = view.characters().enemyOf(enemy).info().object().componentsBelow<EffectMark>();
            EXPECT_EQ(signs.size(), 2 * enemy.stateList.size());
            // Equal places fall together in the set, so it is smaller than the number of signs as
            // soon as two lie on each other.
            std::set<std::pair<float, float>> places;
            for (auto* sign : signs) {
                auto at = sign->object().worldPosition();
                places.emplace(at.x, at.y);
                // The matrix entry is the vertical scale, so this is the upper edge of the sign as
                // drawn and not its centre.
                EXPECT_LT(at.y + half * sign->object().worldMatrix()[1][1], above);
            }
            EXPECT_EQ(places.size(), signs.size()) << "side by side";
        }
    }
}

// Whatever is tapped and dragged while a battle plays, it goes on, and the screen shows it as it is.
TEST(BattleView, NoTapAtAnyMomentDisturbsABattle) {
    int first = number("FIRST", 1), missions = number("MISSIONS", 3);
    for (int seed = first; seed < first + missions; ++seed) {
        SCOPED_TRACE(seed);
        TestMission mission;
        allowAutomaticPlay();
        mission.battle({3000, 3000, 3000});
        mission.battle({5000, 5000});
        mission.end();
        // Continuing is allowed many times and costs nothing, so a lost battle need not end the
        // mission early.
        mission.display.continues = 100;
        mission.run->continueRequireCredits = 0;
        mission.services.credits = 1000;
        Random random(static_cast<std::uint64_t>(seed));
        SkillCatalog skills;
        for (auto& hero : mission.run->inGameHeroList) {
            hero->activeSkill_Max_CD = hero->activeSkill_Current_CD = 5;
            hero->activeSkillDataList = skills.active(random).rules;
        }
        // The first hero gets a skill that lets dice be moved freely for a while, so that drags
        // meet this mode too.
        mission.run->inGameHeroList[0]->activeSkillDataList = loadSkillRules(
            R"([{"triggerChance": 1, "target": "GameBoard", "effect": {"DiceFreeMove": {"duration": 3}}}])");
        for (int id : {2, 3})
            for (auto& enemy : mission.run->map->districtDict[id].inGameEnemyList) enemy->attack = 900;
        watch(mission);
        mission.startBattle();
        auto& world = mission.world;
        // Names that stand here twice are picked twice as often: the automatic switch has a chance
        // of 2 in 10, the speed switch 1 in 10.
        const std::vector<std::string> places{"autoMoveToggle",
                                              "autoMoveToggle",
                                              "speedToggle",
                                              "remainEnemyBtn",
                                              "remainEnemyBtn",
                                              "menuButton",
                                              "PausePopup/continueButton",
                                              "PausePopup/continueButton",
                                              "PausePopup/quitButton",
                                              "GameQuitPopup/leftButton"};
        auto drag = [&] {
            auto& view = *mission.game->object().component<BattleView>();
            auto dice = mission.game->board().activeDices();
            if (dice.empty()) return;
            auto cell = random.pick(dice).coordinate;
            // The cell is turned into a screen position at each call, because the camera may move
            // between two steps of the drag.
            auto at = [&] { return glm::vec2(view.board().camera().worldToScreen(view.board().placeOf(cell))); };
            world.service<Input>().touchDown(0, at());
            // Makes zero to three steps to neighbouring cells. Nothing keeps the path on the
            // board, so the finger may also leave it.
            for (int steps = random.below(4); steps > 0; --steps) {
                world.step();
                cell = cell + Direction(random.pick(Direction::sides)).vector();
                world.service<Input>().touchMove(0, at());
            }
            world.step();
            world.service<Input>().touchUp(0, at());
            world.step();
        };
        // The panel may open or close depending on what was tapped before, so its button is tapped
        // only if it shows.
        auto useSkill = [&] {
            auto hero = fmt::format("heroInfoContainerList[{}]/button", random.below(5));
            if (!world.shows(hero)) return;
            world.tap(hero);
            world.run(0.4);
            if (world.shows("heroActiveSkillTrigger/button")) world.tap("heroActiveSkillTrigger/button");
        };
        for (int act = 0; act < 150 && mission.display.left != BattleDisplay::Next::Lobby; ++act) {
            // The display has left for the next battle and not for the lobby, so the mission goes
            // on with that battle.
            if (mission.display.left) mission.startBattle();
            // Out of nine, three numbers drag, one presses back, one tries a skill and four tap a
            // place from the list, if it is shown at that moment.
            int kind = random.below(9);
            if (kind < 3)
                drag();
            else if (kind == 3)
                world.press(Key::Back);
            else if (kind == 4)
                useSkill();
            else if (auto& place = random.pick(places); world.shows(place))
                world.tap(place);
            // The product of two random numbers favours short waits, so that many acts fall into
            // movements still under way, with a longer pause now and then.
            world.run(random.unit() * random.unit() * 2);
        }
        // The world runs before each look, since closing one popup may bring up another. At most
        // five are closed, so a popup that returns on the back key cannot hold the test for ever.
        for (int popup = 0; popup < 5 && (world.run(0.5), PopupZManager::getLatestPopup()); ++popup)
            world.press(Key::Back);
        if (mission.display.left) continue;
        // Without automatic play the game stops at the next turn's start and waits for the player,
        // a moment at which screen and record can be compared.
        mission.game->setAutoMode(false);
        ASSERT_TRUE(world.runUntil(
            [&] {
                // The battle may still end while the test waits. Leaving counts as an end of the
                // wait too, and the comparison is then skipped.
                return mission.display.left ||
                       (mission.game->isInGameState<TurnStart_GameState>() && mission.game->canPause());
            },
            60));
        if (mission.display.left) continue;
        world.run(1);
        EXPECT_EQ(difference(*mission.game->object().component<BattleView>()), "");
        EXPECT_FALSE(mission.run->autoMode);
    }
}
