/*
 * Plays whole sequences in a shown battle through PCSController and checks what is left when they
 * are over. The first test feeds it small trees that are incomplete or repeat themselves, and
 * counts reports, effects and lost hit points. The second one takes the attack and skill sequences
 * from the game's data files and demands that they finish in time without a warning. In both, a
 * routine on the acting unit awaits runPCS and then sets a flag, and the test runs the world until
 * that flag is set or a time limit is reached.
 */
#include "WatchedBattle.h"
#include "engine/base/Log.h"
#include "game/battle/view/sequencer/PCSController.h"

#include <boost/json/parse.hpp>
#include <gtest/gtest.h>

// Whatever a sequence forgets or does twice: each target's damage is shown whole and reported once, each lasting effect
// runs once, and whoever waits goes on.
TEST(Sequence, ShowsEverythingOnce) {
    TestMission mission;
    mission.battle({1000, 1000});
    mission.end();
    watch(mission);
    mission.startBattle();
    auto& view = *mission.game->object().component<BattleView>();
    auto& hero = view.characters().heroOf(*mission.run->inGameHeroList[0]);

    // The cases range from no tree at all, through steps that come after the end or carry no
    // weight, to an effect that loops and is not stopped by a step.
    const char* trees[] = {
        "",   // none
        "[]", // without an end
        R"([{"do": "ShowDamage", "then": [{"do": "SkillEffectTrigger", "then": [{"do": "End"}]}]}])",
        R"([{"do": "End"}, {"do": "ShowDamage", "delay": 1}, {"do": "SkillEffectTrigger", "delay": 2}])",
        R"([{"do": "ShowDamage", "weight": 0.3}, {"do": "ShowDamage", "weight": 0.7, "order": 1, "delay": 0.5}])",
        R"([{"do": "ShowDamage", "weight": 0}, {"do": "End"}, {"do": "End"}])",
        R"([{"do": "SpineAnimation", "animationName": "dance", "on": {"hit": [{"do": "ShowDamage"}]}}])",
        R"([{"do": "PlayFX", "id": 1, "FXTemplate": "GFX0230", "spawnOn": "Target", "playType": "Loop",
             "then": [{"do": "ShowDamage"}]}, {"do": "End"}])",
        R"([{"do": "SkillEffectTrigger"}, {"do": "SkillEffectTrigger", "delay": 1}, {"do": "StopFX"}])",
    };
    for (auto* source : trees) {
        std::map<BattleUnit*, int> reported;
        int effects = 0;
        PCSController::Act act;
        // Counts per target, so that a report that is missing for one enemy cannot be made up for
        // by a second one for another.
        act.targetDone = [&](BattleUnit& unit) { ++reported[&unit]; };
        for (int skill_id : {1, 1, 5}) { // two damages of one skill, and one of another
            InGameAttackData::AttackDetails details;
            for (auto& enemy : mission.run->inGameEnemyList) details.push_back({enemy.get(), {33}});
            act.damages.push_back(
                {skill_id, InGameAttackData::createActiveSkillAttackData(&hero.character(), {}, std::move(details))});
        }
        // A coroutine lambda keeps its captures in the closure and not in its own frame. The
        // counter is therefore handed over as a parameter, and the reference stays valid wherever
        // the routine is resumed.
        auto effect = [](int& effects) -> Routine {
            ++effects;
            co_return;
        };
        for (int skill_id : {1, 5}) {
            act.effects.emplace_back(skill_id, std::vector<Routine>());
            act.effects.back().second.push_back(effect(effects));
        }
        // The previous tree has lowered the bars, so each round starts from 1000 of 1000 again and
        // gets time to show it.
        for (auto* enemy : view.characters().enemies()) {
            enemy->start(enemy->info().updateHpBarMaxAndCurrent(1000, 1000));
        }
        mission.world.run(0.5);

        // The empty string stands for a null tree, which runPCS has to cope with as well.
        auto tree = *source ? std::make_shared<PCSTree>("test", boost::json::parse(source)) : nullptr;
        bool done = false;
        auto play = [](BattleUnit& unit, std::shared_ptr<const PCSTree> tree, PCSController::Act act,
                       bool& done) -> Routine {
            co_await unit.object().component<PCSController>()->runPCS(std::move(tree), std::move(act));
            done = true;
        };
        hero.start(play(hero, tree, std::move(act), done));
        EXPECT_TRUE(mission.world.runUntil([&] { return done; }, 20)) << source;
        EXPECT_EQ(effects, 2) << source;
        for (auto* enemy : view.characters().enemies()) {
            // Three damages are reported for each enemy. They take 3 * 33 = 99 of the 1000 hit
            // points, so the bar ends at 0.901 however the tree splits them.
            EXPECT_EQ(reported[enemy], 3) << source;
            EXPECT_NEAR(enemy->info().hpBar->value(), 0.901, 0.0001) << source;
        }
    }
}

// All that the game's heroes and enemies do: their figures have the movements, and each effect exists.
TEST(Sequence, EveryAttackAndSkillOfTheGamePlays) {
    TestMission mission;
    mission.battle({1000, 1000});
    mission.end();
    watch(mission);
    mission.startBattle();
    auto& view = *mission.game->object().component<BattleView>();
    auto& hero = *mission.run->inGameHeroList[0];
    auto& enemy = *mission.run->inGameEnemyList[0];
    std::string log;
    // Collects whatever is logged above or below the Info level, so that a missing movement or
    // effect that is merely logged fails the test too.
    auto before = setLogSink([&](LogLevel level, std::string_view text) {
        if (level != LogLevel::Info) log += std::string(text) + "\n";
    });
    int played = 0;
    for (auto& [file, content] : mission.world.service<DataFiles>().byKind["sequence"])
        for (auto& [key, steps] : content.as_object()) {
            // The part before the last underscore names the figure: "hero_1_attack" belongs to
            // "hero_1", while a key such as "skill_7" yields "skill" and is played by an enemy.
            std::string name = key;
            auto figure = name.substr(0, name.rfind('_'));
            bool isSkillOfEnemy = figure == "skill", byEnemy = isSkillOfEnemy || figure.starts_with("enemy");
            if (!isSkillOfEnemy && !name.ends_with("_attack") && !name.ends_with("_skill")) continue; // a shared one
            InGame_Character& actor = byEnemy ? static_cast<InGame_Character&>(enemy) : hero;
            InGame_Character& victim = byEnemy ? static_cast<InGame_Character&>(hero) : enemy;
            auto& unit = view.characters().unitOf(actor);
            // A figure without a number, like "hero" from "hero_attack", is no single character,
            // so hero_1 or enemy_5 plays in its place, as enemy_5 does for the enemies' skills.
            unit.setupSpineObj(
                isSkillOfEnemy || std::ranges::count(figure, '_') == 0 ? byEnemy ? "enemy_5" : "hero_1" : figure, 1);
            auto tree = PCSTree::find({name});
            ASSERT_TRUE(tree) << name << ": " << log;
            PCSController::Act act;
            // The damage takes the skill of the first ShowDamage step, so that it belongs to that
            // step. A sequence without such a step gets no damage.
            if (auto hits = tree->nodesWith<PCSShowDamage>(); !hits.empty())
                act.damages.push_back(
                    {std::get<PCSShowDamage>(tree->treeList[hits[0]].step).skill_id,
                     InGameAttackData::createActiveSkillAttackData(&actor, {}, {{&victim, {.attackValue = 10}}})});
            bool done = false;
            auto play = [](BattleUnit& unit, std::shared_ptr<const PCSTree> tree, PCSController::Act act,
                           bool& done) -> Routine {
                co_await unit.object().component<PCSController>()->runPCS(std::move(tree), std::move(act));
                done = true;
            };
            unit.start(play(unit, tree, std::move(act), done));
            EXPECT_TRUE(mission.world.runUntil([&] { return done; }, 4)) << name;
            // Gives effects that outlast the sequence time to log something while it still counts
            // for this name. The log is then emptied, so one sequence's messages are not blamed on
            // the next.
            mission.world.run(0.5);
            EXPECT_EQ(log, "") << name;
            log.clear();
            ++played;
        }
    setLogSink(before);
    // Guards against a loop that has passed over nearly everything, which would succeed without
    // having played much.
    EXPECT_GT(played, 30);
    mission.world.run(2);
    EXPECT_TRUE(view.ui().field().componentsBelow<FXLManager>().empty()) << "something is left over";
}
