/*
 * Writes random skill rules as JSON text, has them loaded into rule objects and remembers the
 * names of the parts each was made of. The user keeps the Made and hands it to fired() when the
 * rule was seen to go off, which raises a count for each of its names. Later picks draw two
 * entries and take the one with the lower count, so that parts which seldom fire come up more
 * often. neverFired tells which names still have no count.
 */
#pragma once
#include "engine/base/Random.h"
#include "game/battle/data/InGame_SkillData.h"

#include <fmt/format.h>

#include <map>
#include <string>
#include <utility>

// Makes skill rules of every kind as the server would send them, and prefers what has fired least so far.
class SkillCatalog {
public:
    // The event comes first in `parts`, then a condition and a filter if there are any, and last
    // the effect.
    struct Made {
        SkillRuleList rules;
        std::vector<std::string> parts; // what the rule is made of
    };
    Made passive(Random& random) { return make(random, pickLeastFired(events, random)); }
    // "Nil" isn't among the events below, so it gets a count but never shows up in neverFired.
    Made active(Random& random) { return make(random, "Nil"); }

    void fired(const Made& skill) {
        // The first count creates the entry, and neverFired goes by its mere presence.
        for (auto& part : skill.parts) ++_fired[part];
    }
    std::vector<std::string> neverFired() const {
        std::vector<std::string> parts;
        auto collect = [&](auto& names) {
            // Counts go by name alone. "Atk" and "State" are both a condition and a filter and
            // share one count, and "StateIn" has two entries, so it is listed twice until it
            // fires.
            for (auto& [name, arguments] : names)
                if (!_fired.contains(name)) parts.push_back(name);
        };
        collect(events), collect(conditions), collect(filters), collect(effects);
        return parts;
    }

private:
    using Names = std::vector<std::pair<std::string, std::string>>; // and their arguments
    // These names go into "triggerEvent" as they stand, so their spelling, capitals included, has
    // to be what the loader knows.
    static inline const Names events{
        {"OnFirstTimeInMapScene", ""}, {"OnGameStart", ""},          {"OnGameOver", ""},
        {"OnInputDone", ""},           {"OnChainReactionDone", ""},  {"OnCriticalCountEnd", ""},
        {"OnTurnReset", ""},           {"onRoundEnd", ""},           {"OnHeroTeamHpChanged", ""},
        {"OnHeroNormalAttack", ""},    {"OnHeroDamaged_Before", ""}, {"OnHeroDamaged_After", ""},
        {"OnEnemyDeath", ""}};
    // The arguments are the inside of a JSON object without its braces, which part() adds: the
    // first entry becomes "Hp": {"moreThan": 1, "percentage": 0.3}.
    static inline const Names conditions{
        {"Hp", R"("moreThan": 1, "percentage": 0.3)"},
        {"Atk", R"("moreThan": 1, "value": 10)"},
        {"Critical", R"("moreThan": 0, "value": 10)"},
        {"CriticalChance", R"("moreThan": 0, "value": 0.9)"},
        {"BlockCleared", R"("blockSize": 3, "blockCount": 1)"},
        {"DiceCleared", R"("diceCount": 4)"},
        {"ElementCleared", R"("diceCount": 3, "twoOfElementType": 1, "threeOfElementType": 1, "elementList": [1])"},
        {"IsFullStrike", ""},
        {"AttackerCriticalCount", R"("count": 1)"},
        {"AttackDamage", R"("value": 5)"},
        {"TeamMateCount", R"("count": 1)"},
        {"State", R"("state": 1, "checkIsInState": 0)"},
        {"Triggered", R"("count": 1)"},
        {"Untriggered", R"("count": 1)"},
        {"CountDownModX", R"("modValue": 2)"}};
    // Without arguments a name still gets an empty object, as in "Single_Self": {}.
    static inline const Names filters{{"Single_Random", ""},
                                      {"Multi_Random", R"("count": 2)"},
                                      {"SkillTriggerCharacter", ""},
                                      {"Single_Self", ""},
                                      {"Element", R"("elementList": [1, 2])"},
                                      {"HeroType", R"("heroTypeList": [0])"},
                                      {"Race", R"("raceList": [0])"},
                                      {"State", R"("stateList": [1, 3])"},
                                      {"Atk", R"("moreThan": 1, "value": 10)"}};
    // A name may stand here more than once to try different arguments, like "StateIn" with state 1
    // and state 3. Each entry is one more chance for its name to be drawn.
    static inline const Names effects{
        {"HpChange", R"("add": 1, "percentage": 0.2, "duration": 2)"},
        {"MaxHpChange", R"("add": 1, "percentage": -0.2, "duration": 1)"},
        {"AtkChange", R"("add": 1, "percentage": 0.5, "duration": 2)"},
        {"CriticalChange", R"("add": 1, "percentage": 0.5, "duration": 2)"},
        {"CriticalChanceChange", R"("add": 1, "percentage": 0.5, "duration": 2)"},
        {"DefenseChange", R"("add": 1, "percentage": 0.5, "duration": 2)"},
        {"ProtectChange", R"("add": 1, "percentage": -0.5, "element": 2, "duration": 2)"},
        {"HealRatioChange", R"("add": 1, "percentage": 2, "duration": 2)"},
        {"InputTimeChange", R"("add": 1, "percentage": -3, "duration": 2)"},
        {"FullStrikeTrigger", R"("duration": 1)"},
        {"ElementRegenPoolChange", R"("add": 1, "percentage": -20, "element": 1, "duration": 3)"},
        {"CurrentHpChange", R"("add": 1, "percentage": -0.3)"},
        {"StateIn", R"("state": 1, "duration": 3, "toxicPercentage": 0.2)"},
        {"StateIn", R"("state": 3, "duration": 1)"},
        {"StateOut", R"("state": 1)"},
        {"AllStateOut", ""},
        {"StateChange", R"("state": 1, "duration": 1)"},
        {"PoisonDamageChange", R"("toxicDamageChange": 0.5)"},
        {"StateShield", R"("state": 1, "duration": 2)"},
        {"Healing", R"("percentage": 0.2)"},
        {"MakeDamage", R"("fixPoint": -1, "baseOn": 1, "percentage": 2, "element": 1, "ignoreDef": 0)"},
        {"DiceFreeMove", R"("duration": 3)"},
        {"DiceReset", ""},
        {"DiceChange", R"("fromNumOfElementType": 0, "fromTwoOfElementType": 1, "fromThreeOfElementType": 1,
                          "fromCount": 10, "toNumOfElementType": 1, "toElementList": [5, 1], "toTwoOfElementType": 0,
                          "toThreeOfElementType": 0)"},
        {"DiceDestroy", R"("elementOrNumOfElement": 1, "numOfElementType": 0, "element": 3, "twoOfElementType": 1,
                           "threeOfElementType": 1, "count": 5, "makeDamage": 1, "percentage": 1)"},
        {"DiceComboSeal", R"("elementOrNumOfElement": 1, "numOfElementType": 0, "element": 2, "duration": 2)"},
        {"ActiveSkillCDChange", R"("fixPoint": 3)"},
        {"ActiveSkillSeal", R"("duration": 2)"},
        {"DiceCountShield", R"("elementOrNumOfElement": 1, "numOfElementType": 0, "element": -1, "baseOn": 1,
                               "dice_count": 8, "duration": 2, "percentage": 0.5, "twoOfElementType": 1,
                               "threeOfElementType": 1)"},
        {"BlockCountShield", R"("element": -1, "twoOfElementType": 1, "threeOfElementType": 1, "blockSize": 3,
                                "baseOn": 1, "block_count": 3, "duration": 2, "percentage": 0.5)"},
        {"CriticalShield", R"("duration": 2, "percentage": 0.5)"},
        {"Revival", ""}};

    std::string pickLeastFired(const Names& names, Random& random) {
        // Looks without operator[], which would enter the name with 0 and make neverFired take it
        // for fired.
        auto fired = [&](auto& entry) { return _fired.contains(entry.first) ? _fired.at(entry.first) : 0; };
        // Both draws may hit the same entry. With counts 5 and 2 the second wins; on a tie the
        // first stays. So frequent parts get rarer but are never shut out.
        auto *best = &random.pick(names), *other = &random.pick(names);
        return fired(*other) < fired(*best) ? other->first : best->first;
    }
    std::string part(const Names& names, Random& random, Made& made) {
        auto name = pickLeastFired(names, random);
        made.parts.push_back(name);
        // The name is chosen first and one of its argument texts afterwards, so both kinds of
        // "StateIn" occur under the one name that is counted.
        std::vector<const std::string*> arguments; // one name may have several kinds of them
        for (auto& entry : names)
            if (entry.first == name) arguments.push_back(&entry.second);
        // In the format text {{ and }} are literal braces, and the {} between them takes the
        // arguments.
        return fmt::format(R"("{}": {{{}}})", name, *random.pick(arguments));
    }
    Made make(Random& random, const std::string& event) {
        Made made;
        made.parts.push_back(event);
        std::string condition;
        // Half of the rules have a condition, wrapped in an object of its own; for the others the
        // list stays empty.
        if (random.below(2)) condition = fmt::format(R"({{"condition": {{{}}}}})", part(conditions, random, made));
        auto filter = random.below(2) ? part(filters, random, made) : "";
        // There is always an effect, unlike the condition and the filter. The three parts are
        // drawn in separate statements, so a seed draws them in the same order each time.
        auto effect = part(effects, random, made);
        // The chance lies between 0.5 and 1, high enough for a rule to be seen firing within a
        // mission, and the target is one team or the other.
        made.rules = loadSkillRules(fmt::format(
            R"([{{"triggerEvent": "{}", "triggerChance": {}, "triggerChanceChance": 0.2, "target": "{}",
                  "conditionList": [{}], "targetFilterList": {{{}}}, "effect": {{{}}}}}])",
            event, 0.5 + 0.5 * random.unit(), random.below(2) ? "HeroTeam" : "EnemyTeam", condition, filter, effect));
        return made;
    }

    // Holds a name only once it has fired; an absent one counts as 0.
    std::map<std::string, int> _fired;
};
