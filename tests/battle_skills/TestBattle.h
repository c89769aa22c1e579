/*
 * Builds a small battle in memory and stands in for the engine around the skill controller. Tests
 * load rule texts into a character and then raise an event or cast an active skill; the controller
 * works on the shared battle data and calls back into this same object for damage, dice and
 * display. Those calls are recorded in fields, or answered from fields that a test can set
 * beforehand.
 */
#pragma once
#include "game/battle/skills/SkillSys_Controller.h"

#include <fmt/core.h>
#include <gtest/gtest.h>

// A battle without board and pictures: a leader, a member and a friend with 1000 hit points and 200 attack each against
// three enemies with 500 and 100. Skills come as the texts that the server sends.
struct TestBattle : SkillController_CallBack, SkillDisplay {
    InGameData run;
    // Takes references to run and to this object while it is still being built. The fields further
    // down don't exist yet, so the controller's constructor must not call back.
    SkillSys_Controller skills{run, *this};

    TestBattle() {
        // A fixed seed makes random draws the same in each run.
        run.random = Random(1);
        // Enemies answer events only within the game scene.
        run.isInGameScene = true;
        run.currentTurn = 1;
        for (auto pos :
             {InGame_Hero::Hero_Pos::Leader, InGame_Hero::Hero_Pos::Member_1, InGame_Hero::Hero_Pos::Friend}) {
            auto hero = std::make_shared<InGame_Hero>();
            hero->pos = pos;
            hero->userHeroId = hero->heroId = 10 + static_cast<int>(pos);
            hero->hp = 1000;
            hero->attack = 200;
            hero->isActiveSkillAvailible = true;
            // Reads the list's size before the hero is added, so the three heroes take the entries
            // 0, 1 and 2.
            hero->element = Element::getNormalElementTypeList()[run.inGameHeroList.size()];
            run.inGameHeroList.push_back(hero);
        }
        // Needs the complete list, because the heroes' hit points are pooled: the leader's
        // currentHp() starts at 3000 and not at 1000.
        InGame_Team::setupInGameTeam(run.inGameHeroList);
        for (int place = 1; place <= 3; ++place) {
            auto enemy = std::make_shared<InGame_Enemy>();
            enemy->enemy_id = 100 + place;
            // Enemies aren't pooled, so maximum and current hit points are set for each one.
            enemy->hp = enemy->ownHitPoints.maxHp = enemy->ownHitPoints.currentHp = 500;
            enemy->attack = 100;
            enemy->race = place;
            // Places count from 1, so enemy(0) has race 1 and entry 1 of the elements, the same
            // element as hero(1). Entry 0 is left to the leader alone.
            enemy->element = Element::getNormalElementTypeList()[place];
            enemy->place(static_cast<InGame_Enemy::Enemy_Pos>(place));
            run.inGameEnemyList.push_back(enemy);
        }
    }

    // Index 0 is the leader, 1 the member and 2 the friend. The index isn't checked.
    InGame_Hero& hero(int index = 0) { return *run.inGameHeroList[index]; }
    InGame_Enemy& enemy(int index = 0) { return *run.inGameEnemyList[index]; }

    // {"triggerEvent": "OnGameStart", …} with a chance of 1 unless the entries say otherwise
    static std::string rule(std::string_view event, std::string_view target, std::string_view effect,
                            std::string_view more = "") {
        // Event and target are put in quotes here, while effect and more must already be JSON. The
        // comma is added only if more has text, since JSON allows none before the closing brace.
        return fmt::format(R"({{"triggerChance": 1, "triggerEvent": "{}", "target": "{}", "effect": {}{}{}}})", event,
                           target, effect, more.empty() ? "" : ", ", more);
    }
    // Takes one or more rules joined by commas, without the brackets of a list, and replaces what
    // the hero had. Rules the loader rejects are simply absent afterwards.
    void leaderSkill(InGame_Hero& hero, const std::string& rules) {
        hero.leaderSkillDataList = inOrderOfEvents(loadSkillRules("[" + rules + "]"));
        for (auto& rule : hero.leaderSkillDataList) rule.ownner_id = std::to_string(hero.userHeroId) + "_ls";
    }
    void activeSkill(InGame_Hero& hero, const std::string& rules) {
        // The rules stay in the order they were written, unlike those of leader and passive
        // skills, which are sorted by event.
        hero.activeSkillDataList = loadSkillRules("[" + rules + "]");
    }
    void passiveSkill(InGame_Enemy& enemy, const std::string& rules) {
        enemy.passiveSkillDataList = inOrderOfEvents(loadSkillRules("[" + rules + "]"));
        enemy.place(enemy.pos);
    }
    void raise(const SkillEvent& event) { skills.checkIfPassiveSkillTrigger(event); }
    // Lets the leader's skill do one thing, at the start of a battle.
    void fire(std::string_view target, std::string_view effect, std::string_view more = "") {
        // Replaces the leader's skill, so a second call doesn't fire the first rule again.
        leaderSkill(hero(), rule("OnGameStart", target, effect, more));
        raise({TriggerEvent::OnGameStart});
    }
    // The same as an active skill
    bool cast(std::string_view target, std::string_view effect, std::string_view more = "") {
        activeSkill(hero(), rule("Nil", target, effect, more));
        // True if the controller hands back at least one result for the cast.
        return !skills.checkIfHeroActiveSkillTrigger(hero()).empty();
    }

    // --- What the engine asked
    std::vector<std::string> shown;
    std::vector<SkillDamage> damages;
    DiceChange changed;
    // A count of 0 tells that no dice were destroyed, as -1 already means all that match.
    DiceDestroy destroyed{.count = 0};
    // With diceReady set to false, a test makes the controller's dice check fail.
    bool dicesReset = false, diceReady = true;
    float freeMove = 0;
    int matchingDice = 0;

    SkillDisplay& display() override { return *this; }
    bool checkIfFullStrike(const ComboBlock::List& blocks) override {
        // A block of 6 is a full strike, one of 5 isn't.
        return std::ranges::any_of(blocks, [](auto& block) { return block.blockSize > 5; });
    }
    MakeDamageData calculateActiveSkillDamage(const SkillDamage& damage) override {
        damages.push_back(damage);
        // Damage takes effect at once, so hit points and deaths are already up to date when the
        // controller goes on.
        for (auto& [target, value] : damage.targets) target->updateCurrentHp(-value);
        return {};
    }
    bool activSkillReady_checkDiceCount(const std::vector<Element::Type>&, int, bool, bool) override {
        return diceReady;
    }
    int activeSkill_getDestroyDicesCount(const DiceDestroy& dice, bool, bool) override {
        // -1 takes all matching dice; other counts are capped by them, so 5 with 3 matching gives
        // 3.
        return dice.count == -1 ? matchingDice : std::min(dice.count, matchingDice);
    }
    // The comma operator stores the request first and then returns an empty routine, so there is
    // no animation to wait for.
    Routine activeSkill_changeDices(const DiceChange& dice) override { return changed = dice, Routine(); }
    Routine activeSkill_destroyDices(const DiceDestroy& dice) override { return destroyed = dice, Routine(); }
    Routine activeSkill_resetAllDices() override { return dicesReset = true, Routine(); }
    void enableDicesFreeMove(float seconds) override { freeMove = seconds; }
    Routine doIconFlash(InGame_Character& character) override {
        // Flashes and enemy skills go into the same list, which keeps the order in which they were
        // shown.
        return shown.push_back("flash " + character.getDebugName()), Routine();
    }
    Routine enemySkillTrigger(InGame_Enemy& enemy, SkillEffectOutput, const CompleteEnemySkillData& skill) override {
        return shown.push_back(fmt::format("{} uses {}", enemy.getDebugName(), skill.skill_id)), Routine();
    }
};
