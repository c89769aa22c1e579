/*
 * Plays the same staged fight twice, with a skill and without it, and compares the two by what a
 * line of a table promises. Arena sets up the fight, a moment adds what else happens, and sheet()
 * turns the present state into named numbers, trying out attacks on Trial copies. expectAll ties
 * these together for up to five turns and wants a line for each rule it is given. Leader skills,
 * active skills, enemy skills and enemy traits go through it; the dice some skills need, and the
 * talents, have tests of their own.
 */
#include "engine/data/Sources.h"
#include "game/battle/flow/GameStates.h"
#include "game/core/WholeFile.h"
#include "tests/battle_flow/TestMission.h"
#include "tests/battle_skills/TestBattle.h"

#include <fmt/format.h>

// Each skill of the game does in a battle what its text says: by as much, and for as long. The tables at the end of
// this file have a line for every one, so the next skill needs one too.

namespace {
using Sheet = std::map<std::string, double>; // what a fight is like at a moment, from the players' point of view

// The order decides which hero has which element: the five heroes are fire, water, wood, thunder
// and fire again. The names are the beginnings of sheet entries such as "fire strike".
const std::vector<std::pair<std::string, Element::Type>> elements{
    {"fire", Element::Fire}, {"water", Element::Water}, {"wood", Element::Wood}, {"thunder", Element::Thunder}};
const std::vector<std::pair<std::string, State::StateType>> states{
    {"angry", State::Angry}, {"poisoned", State::Poison}, {"tired", State::Exhaustion}, {"dizzy", State::Stun}};

ComboBlock block(Element::Type type, int size) {
    // The parentheses make a vector of `size` entries that are all 1, so one id stands for every
    // die of the block.
    return {1, type, std::vector<int>(static_cast<std::size_t>(size), 1)};
}

// From the id of a row to its "extra", written back to text as the parsers take it. The path is
// relative, so the tests have to run from the folder that holds content; value() throws if the
// file can't be read.
std::map<int, std::string> rulesOf(const std::string& table, const std::string& id) {
    std::map<int, std::string> rules;
    auto source = parseSource(readWholeFile("content/tables/" + table + ".json").value());
    for (auto& row : source.at("rows").as_array())
        rules[static_cast<int>(row.at(id).as_int64())] = boost::json::serialize(row.at("extra"));
    return rules;
}

// A copy of a run that can be tried out
struct Trial : TestBattle {
    BattleDamage damage{run, skills};
    // The run is copied by way of its saved form, so whatever a trial does to its heroes and
    // enemies stays in the trial.
    explicit Trial(const InGameData& now) { run.fromValue(now.toValue()); }
    // Lets a skill that is cast in the trial reckon with the trial's own damage object.
    MakeDamageData calculateActiveSkillDamage(const SkillDamage& skill) override {
        return damage.calculateActiveSkillDamage(skill);
    }
    double strike(const ComboBlock::List& blocks) { // of all heroes, at the first enemy
        // Takes the mark off the other enemies too, so a target chosen earlier in the fight
        // doesn't change the sum.
        for (auto& enemy : run.inGameEnemyList) enemy->isTargeted = enemy == run.inGameEnemyList.front();
        return total(damage.calculateHeroDamage_Final(blocks));
    }
    // A countdown of 1 makes each enemy strike now, and without skill pools they strike plainly,
    // so the sum shows their attack and nothing they might cast.
    double blow() { // of all enemies
        for (auto& enemy : run.inGameEnemyList) {
            enemy->current_CD = 1;
            enemy->enemySkillPoolList.clear();
        }
        return total(damage.calculateEnemyDamage_Final().attacks);
    }
    // Adds up over all attackers and all whom they strike, so a change to a single one shows in
    // the sum as well.
    static double total(const AttackRound& round) {
        double sum = 0;
        for (auto& attack : round.attacks)
            for (auto& [target, detail] : attack.attackDetailDict) sum += static_cast<double>(detail.attackValue);
        return sum;
    }
};

// Heroes of all elements, whom nobody fells, against three enemies who are as hard
struct Arena : TestMission {
    Arena() {
        // So many hit points that the heroes' strikes, at 1000 attack each, don't end the fight
        // during the turns that are compared.
        battle({100'000'000, 100'000'000, 100'000'000});
        end();
        for (std::size_t place = 0; auto& hero : run->inGameHeroList) {
            hero->element = elements[place++ % elements.size()].second;
            hero->hp = 2'000'000;
            hero->attack = 1000;
            hero->characterType = 1;
            hero->critical = 12;
            hero->activeSkill_Max_CD = 100;
            // Half charged, so that a skill can shorten the countdown as well as lengthen it.
            hero->activeSkill_Current_CD = 50;
        }
        // Comes after the hit points are changed, so that the team is set up with the new ones:
        // five times 2,000,000. A health of +0.1 is thus a million.
        InGame_Team::setupInGameTeam(run->inGameHeroList);
        for (auto& enemy : enemies()) {
            enemy->attack = 1000;
            enemy->max_CD = enemy->current_CD = 1;
            enemy->element = Element::Other; // nobody's friend or prey
            enemy->critical = 10;
        }
    }
    // The district's own list, which can be changed before the battle starts; `give` needs that.
    // enemy() reads the list of the run and is for the time after the start.
    InGame_EnemyList& enemies() { return run->map->districtDict[2].inGameEnemyList; }
    InGame_Hero& hero(int index = 0) { return *run->inGameHeroList[static_cast<std::size_t>(index)]; }
    InGame_Enemy& enemy(int index = 0) { return *run->inGameEnemyList[static_cast<std::size_t>(index)]; }

    Sheet sheet() {
        Sheet sheet;
        ComboBlock::List all;
        for (auto& [name, type] : elements) {
            all.push_back(block(type, 3));
            // Each measurement gets a new Trial, because a strike may set off rules that would
            // colour the next one.
            sheet[name + " strike"] = Trial(*run).strike({block(type, 3)});
            Trial attacked(*run);
            // The enemies of the copy take on the element, so one fight tells how blows of each
            // element are met.
            for (auto& enemy : attacked.run.inGameEnemyList) enemy->element = type;
            sheet[name + " blow"] = attacked.blow();
            sheet[name + " weight"] = run->globalSkillEffectData.getElementRegenPoolFix(type);
        }
        sheet["strike"] = Trial(*run).strike(all);
        sheet["blow"] = Trial(*run).blow();
        sheet["hearts weight"] = run->globalSkillEffectData.getElementRegenPoolFix(Element::Heart);
        sheet["hearts"] = run->globalSkillEffectData.healRatioFix();
        sheet["hearts tied"] = run->globalSkillEffectData.isDiceComboSealed(Element::Heart);
        sheet["full strike"] = run->globalSkillEffectData.fullStrikeTrigger();
        sheet["seconds"] = game->inputTime();
        sheet["free seconds"] = game->freeMove;
        sheet["critical"] = hero().realCriticalChance_plus_skillFix();
        sheet["hp"] = static_cast<double>(hero().maxHp());
        sheet["hit points"] = static_cast<double>(hero().currentHp());
        // The team's share of its greatest hit points, so it also moves when only the maximum
        // changes.
        sheet["health"] = sheet["hit points"] / sheet["hp"];
        // In millions: skill 231 takes a quarter from three enemies of 100 million each, which
        // makes the 75 in its line.
        sheet["counted damage"] = static_cast<double>(run->cumulativeDamage) / 1'000'000;
        Trial healed(*run);
        // updateCurrentHp takes a difference, not the new value. The team is halved first, so that
        // there is room for the healing to be measured.
        healed.hero().updateCurrentHp(-healed.hero().currentHp() / 2);
        auto before = healed.hero().currentHp();
        healed.cast("HeroTeam", R"({"Healing": {"percentage": 0.1}})");
        sheet["skill heals"] = static_cast<double>(healed.hero().currentHp() - before);
        for (auto& member : run->inGameHeroList) {
            // What is left of the countdown, summed over the team; less is better. It begins at 5
            // times 50, so -25 comes to 5 for each hero on average.
            sheet["missing charge"] += member->activeSkill_Current_CD;
            sheet["tied skills"] += member->isInSkillSeal_ActiveSkill();
            for (auto& [name, state] : states) {
                sheet[name + " heroes"] += member->isInState(state);
                sheet["safe from " + name] += member->isInStateShield(state);
            }
        }
        for (auto& enemy : run->inGameEnemyList) {
            // Lost hit points of all enemies in units of 1000, a hero's attack: "hits +2" is 2000
            // points, whoever lost them.
            sheet["hits"] += static_cast<double>(enemy->maxHp() - enemy->currentHp()) / 1000; // in heroes' attacks
            sheet["enemies' hp"] += static_cast<double>(enemy->maxHp());
            // Each of the three gives up to a third, so 1 means that all are unhurt.
            sheet["enemies' health"] +=
                static_cast<double>(enemy->currentHp()) / static_cast<double>(enemy->maxHp()) / 3;
            for (auto& [name, state] : states) sheet[name + " enemies"] += enemy->isInState(state);
        }
        // Counts dice with a single element only. The name comes from the enum, hence the capital
        // in "Wood dice". With no such die there is no entry, and reading it later with [] gives
        // 0.
        for (auto& die : game->board().activeDices())
            if (die.getNumOfElementOfDice() == 1)
                ++sheet[fmt::format("{} dice", enumName(die.diceTopFaceElementType()))];
        return sheet;
    }
    void raise(TriggerEvent event, const ComboBlock::List& blocks = {}) {
        // The event points to `blocks`, which may be a temporary of the caller, so nothing it
        // starts may still read them after this call.
        world.start(game->trigger({event, nullptr, &blocks}));
    }
    void become(double health) { become(hero(), health); } // of the team's hit points
    static void become(InGame_Character& somebody, double health) {
        // Works out the difference to the wanted share: for 0.2 of 10 million from full health
        // that is -8 million. This bypasses attacks, so no protection lessens it.
        somebody.updateCurrentHp(std::llround(health * static_cast<double>(somebody.maxHp())) - somebody.currentHp());
    }
    void strike() { // the fire heroes, at the first enemy
        enemy().isTargeted = true;
        // The result isn't needed; what counts is what the strike does to the fight itself, unlike
        // Trial::strike, which leaves it alone.
        game->damage.calculateHeroDamage_Final({block(Element::Fire, 3)});
    }
    void useSkill() { // the first hero, on the first enemy
        enemy().isTargeted = true;
        // Makes the skill ready whatever the countdown was. The step lets it begin, and settle
        // waits until it has run its course.
        hero().activeSkill_Current_CD = 0;
        game->onActiveSkillTrigger(hero());
        world.step();
        settle();
    }
};

// What else happens, with the skill and without it
const std::map<std::string, std::function<void(Arena&)>> moments{
    {"", [](Arena&) {}},
    {"wounded", [](Arena& arena) { arena.become(0.2); }},
    {"wounded, next turn", [](Arena& arena) { arena.become(0.2), arena.endMove(); }},
    {"next turn", [](Arena& arena) { arena.endMove(); }},
    {"fallen",
     [](Arena& arena) { // as often as it may help
         // The first round fells the team in any case. Further ones follow only while it is still
         // down, so a revival that works by chance gets up to 20 tries.
         for (int i = 0; i < 20; ++i)
             if (!arena.hero().alive() || i == 0) arena.become(0), arena.raise(TriggerEvent::OnGameOver);
     }},
    {"5 blocks",
     [](Arena& arena) {
         // Five blocks of hearts, so that rules about the number of blocks are met without a block
         // of an attacking element.
         arena.raise(TriggerEvent::OnChainReactionDone, ComboBlock::List(5, block(Element::Heart, 3)));
     }},
    {"6 fire dice",
     [](Arena& arena) {
         // Healing wouldn't show in a team at full health.
         arena.become(0.2);
         arena.raise(TriggerEvent::OnChainReactionDone, {block(Element::Fire, 3), block(Element::Fire, 3)});
     }},
    {"12 dice",
     [](Arena& arena) {
         // Twelve dice in only three blocks, which keeps this apart from the moment with five
         // blocks.
         arena.raise(TriggerEvent::OnChainReactionDone, ComboBlock::List(3, block(Element::Wood, 4)));
     }},
    {"full strike", [](Arena& arena) { arena.raise(TriggerEvent::OnChainReactionDone, {block(Element::Water, 6)}); }},
    {"3 critical hits",
     [](Arena& arena) {
         arena.become(0.2);
         // No attack came before, so the number of critical heroes is set by hand before the event
         // that asks for it.
         arena.run->lastTimeCriticalHeroCount = 3;
         arena.raise(TriggerEvent::OnCriticalCountEnd, {block(Element::Fire, 3)});
     }},
    {"thunder enemies",
     [](Arena& arena) {
         for (auto& enemy : arena.run->inGameEnemyList) enemy->element = Element::Thunder;
     }},
    {"water enemies",
     [](Arena& arena) {
         for (auto& enemy : arena.run->inGameEnemyList) enemy->element = Element::Water;
     }},
    {"armoured enemies",
     [](Arena& arena) {
         for (auto& enemy : arena.run->inGameEnemyList) enemy->defense = 200;
     }},
    {"third action", [](Arena& arena) { arena.enemy().actionCount = 2; }},
    {"protected", // by 60%
     [](Arena& arena) {
         // Borrows hero skill 232 and reads the table once. Damage falls to 0.4 of itself, which
         // is why -0.15 in a table becomes -0.06 here. It replaces the first hero's active skill,
         // so it can't go with a promise about that one.
         static const auto rules = rulesOf("tbl_hero_skill", "hero_skill_id").at(232);
         arena.hero().activeSkillDataList = loadSkillRules(parseActiveSkill(rules));
         arena.useSkill();
     }},
    {"raging",
     [](Arena& arena) {
         for (auto& hero : arena.run->inGameHeroList) hero->stateList.push_back({{.duration = 3}, State::Angry});
     }},
    {"nearly beaten", // and only the first enemy strikes
     [](Arena& arena) {
         // Leaves exactly one hit point. The other two enemies get a countdown of 9, more than the
         // five turns compared, so their strikes don't blur what the first one does.
         arena.hero().updateCurrentHp(1 - arena.hero().currentHp());
         for (int i : {1, 2}) arena.enemy(i).current_CD = arena.enemy(i).max_CD = 9;
     }},
    {"quick leader",
     [](Arena& arena) {
         // A lasting +2 on the input time under a leader's signature. The promises with this
         // moment name a fixed number of seconds, which must come out in spite of it.
         arena.run->globalSkillEffectData.inputTimeFixList.push_back(
             {{.lastForever = true, .skillSignature = "u:1_ls_id:1"}, 2});
     }},
    {"beaten and revived",
     [](Arena& arena) {
         // The continue costs nothing and the player accepts one, so ending the move with a fallen
         // team leads back into the battle.
         arena.run->continueRequireCredits = 0;
         arena.display.continues = 1;
         arena.become(0);
         arena.endMove();
         // Without this a failed revival would look like a broken promise of the skill.
         EXPECT_TRUE(arena.hero().alive());
     }},
    {"a friend fallen", [](Arena& arena) { Arena::become(arena.enemy(2), 0); }},
    {"two friends fallen",
     [](Arena& arena) {
         for (int i : {1, 2}) Arena::become(arena.enemy(i), 0);
     }},
    {"struck", [](Arena& arena) { arena.strike(); }},
    {"struck hard",
     [](Arena& arena) {
         // Weakened before the strike, so that rules which ask for low health find it when they
         // are set off.
         Arena::become(arena.enemy(), 0.3);
         arena.strike();
     }},
    {"struck critically",
     [](Arena& arena) {
         // A chance of 1 makes the critical hit certain, but the results have to be rolled before
         // the strike that uses them.
         for (auto& hero : arena.run->inGameHeroList) hero->criticalChance = 1;
         arena.game->damage.initEachHeroCriticalResult({block(Element::Fire, 3)});
         arena.strike();
     }},
    {"felled",
     [](Arena& arena) {
         // The others are at half, so that healing them on the first one's death can show: trait
         // 904 promises fewer "hits". The first is left with one point, so the strike fells him.
         for (int i : {1, 2}) Arena::become(arena.enemy(i), 0.5);
         arena.enemy().updateCurrentHp(1 - arena.enemy().currentHp());
         arena.strike();
     }},
    {"weak, next turn",
     [](Arena& arena) {
         Arena::become(arena.enemy(), 0.3);
         arena.enemy().defense = 200;
         arena.endMove();
     }},
    {"alone and weak, next turn",
     [](Arena& arena) {
         // The first enemy is left as the last one standing, and weak, before the turn is ended.
         for (int i : {1, 2}) Arena::become(arena.enemy(i), 0);
         Arena::become(arena.enemy(), 0.3);
         arena.endMove();
     }},
    {"poisoned, next turn",
     [](Arena& arena) {
         for (auto& hero : arena.run->inGameHeroList)
             hero->stateList.push_back({{.duration = 3}, State::Poison, 100'000});
         // Two turns, so the poison has had time to work in both fights before they are compared.
         arena.endMove(), arena.endMove();
     }},
    {"dizzy for 4 turns",
     [](Arena& arena) {
         for (auto& hero : arena.run->inGameHeroList) hero->stateList.push_back({{.duration = 4}, State::Stun});
         // As many turns as the state was given, so heroes who are still dizzy at the end, beyond
         // those of the plain fight, are the skill's doing.
         for (int turn = 0; turn < 4; ++turn) arena.endMove();
     }},
    {"sick", [](Arena& arena) {
         for (auto& hero : arena.run->inGameHeroList) {
             // Each hero gets all four states, for nine turns, longer than the five that are
             // compared.
             for (auto [name, state] : states) hero->stateList.push_back({{.duration = 9}, state});
             // A state pushed into the list brings no effect with it, so the loss of 500 attack,
             // half of the 1000, is entered by hand. It lets "strike >" show that a cure also
             // gives the strength back.
             hero->skillEffectData.skillEffectDataList.push_back( // the tired strike softly
                 {{.duration = 9, .skillSignature = "u:0_id:2"}, Effect::EffectType::AtkChange, false, 0, -500});
         }
     }}};

// The moment has to be a key of `moments`, or several joined by " + ", which are then played in
// that order.
struct Promise {
    int skill;
    const char* moment; // or several: "protected + struck"
    // "NAME *1.3": 1.3 times what it is without the skill; +, - and = in the same way; < and > without a number. "for
    // 2": it ends after the second turn. "always": it doesn't end. Else only this moment counts.
    const char* text;
};

// One part of a promise's text, taken apart. "fire strike *1.3 always" becomes the name "fire
// strike", the sign *, the value 1.3 and -1 turns.
struct Expected {
    std::string name;
    char sign = '=';
    double value = 0;
    // 0 means that only the first comparison counts.
    int turns = 0; // -1: always

    static std::vector<Expected> of(std::string_view text) {
        std::vector<Expected> all;
        for (std::size_t at = 0; at < text.size();) {
            auto end = std::min(text.find(", ", at), text.size());
            std::string part(text.substr(at, end - at));
            // Goes past the comma and the blank; after the last part this is beyond the end and
            // stops the loop.
            at = end + 2;
            Expected expected;
            // The first of these characters ends the name, so a name can't contain one itself, a
            // hyphen included. A part without any throws at part.at().
            auto sign = part.find_first_of("*+-=<>");
            // One less, for the blank in front of the sign.
            expected.name = part.substr(0, sign - 1);
            expected.sign = part.at(sign);
            // atof stops at the first thing that isn't a number, so " always" or " for 2" behind
            // it does no harm, and a bare > or < gives 0.
            expected.value = std::atof(part.c_str() + sign + 1);
            if (auto turns = part.find(" for "); turns != std::string::npos)
                expected.turns = std::atoi(part.c_str() + turns + 5);
            if (part.ends_with(" always")) expected.turns = -1;
            all.push_back(std::move(expected));
        }
        return all;
    }
    bool holds(double with, double without) const {
        // More or less has to be so by more than rounding, and the value plays no part.
        if (sign == '<') return with < without - 1e-6;
        if (sign == '>') return with > without + 1e-6;
        double wanted = sign == '*'   ? without * value
                        : sign == '+' ? without + value
                        : sign == '-' ? without - value
                                      : value;
        // Off by 0.2 percent at most, but at least 0.012 is allowed for small numbers: a wanted
        // 7500 may miss by 15, a wanted share of 1.25 by 0.012.
        return std::abs(with - wanted) <= std::max(0.012, std::abs(wanted) * 0.002);
    }
};

EnemySkillPool poolOf(const std::string& rules, bool preemptive) { // with one skill, for one action
    // The "1" under "skill" points to the "1" of the second Dict, where the rules stand; the two
    // keys have to agree.
    return {Dict{{"select", 0},
                 {"duration", 1},
                 {"preemptive", preemptive ? 1 : 0},
                 {"skill", {{"1", {{"priority", 1}, {"asset_key", "a"}}}}}},
            Dict{{"1", {{"name", "n"}, {"extra", rules}}}}};
}

struct SkillPromises : testing::Test {
    // `give` puts the skill on somebody before the battle, `use` lets him use it once the player may act.
    template <class Give, class Use>
    void expectAll(std::span<const Promise> promises, const std::map<int, std::string>& rules, Give give, Use use) {
        // Begins with every id of the rules and loses those that have a line; what is left at the
        // end fails the test.
        std::set<int> missing;
        for (auto& [id, text] : rules) missing.insert(id);
        for (auto& promise : promises) {
            missing.erase(promise.skill);
            SCOPED_TRACE(fmt::format("skill {}, {}: {}", promise.skill, promise.moment, promise.text));
            // In a helper like this a failed ASSERT leaves only expectAll; the test that called it
            // goes on.
            ASSERT_TRUE(rules.contains(promise.skill));
            auto play = [&](bool with) {
                auto arena = std::make_unique<Arena>();
                // An empty list of rules for the plain fight, so both go the same way and differ
                // in nothing but the skill.
                give(*arena, with ? rules.at(promise.skill) : "[]");
                // The order matters: the skill is there before the battle starts, since some rules
                // fire at its start, then comes the moment, and last the use.
                arena->startBattle();
                for (auto moment : std::views::split(std::string_view(promise.moment), std::string_view(" + ")))
                    moments.at(std::string(moment.begin(), moment.end()))(*arena);
                // Runs in the plain fight as well, so whatever it does by hand, like emptying a
                // countdown or ending a move, is on both sides.
                use(*arena);
                return arena;
            };
            auto with = play(true), without = play(false);
            auto expected = Expected::of(promise.text);
            for (int turn = 1; turn <= 5; ++turn) {
                auto now = with->sheet(), plain = without->sheet();
                for (auto& one : expected) {
                    // "for 2" has to hold in turns 1 and 2, and from turn 3 to 5 the value must be
                    // back at that of the plain fight. A part without a duration is compared in
                    // turn 1 and then left alone.
                    bool lasts = one.turns == -1 || turn <= std::max(1, one.turns);
                    if (turn > 1 && one.turns == 0) continue;
                    if (lasts)
                        EXPECT_TRUE(one.holds(now[one.name], plain[one.name]))
                            << "turn " << turn << ": " << one.name << " is " << now[one.name] << ", without the skill "
                            << plain[one.name];
                    else
                        EXPECT_NEAR(now[one.name], plain[one.name], std::max(0.012, plain[one.name] * 0.002))
                            << one.name << " still in turn " << turn;
                }
                // Nothing is left to compare in later turns if no part has a duration.
                if (std::ranges::all_of(expected, [](auto& one) { return one.turns == 0; })) break;
                // Both fights take the same step, so what time alone changes is equal on both
                // sides.
                with->endMove();
                without->endMove();
            }
        }
        // The message is put together only on failure, so begin() isn't read from an empty set.
        EXPECT_TRUE(missing.empty()) << "skill " << *missing.begin() << " promises nothing here";
    }
};

// A skill with effects at different moments has several lines; a single one is enough for
// expectAll to count it as covered. A factor of 1, as for water in 101, says that the skill leaves
// the others alone.
constexpr Promise leaderPromises[] = {
    {101, "", "fire strike *1.3 always, water strike *1 always"},
    {102, "", "hearts *1.4 always"},
    {103, "", "hp *1.25 always"},
    {104, "", "seconds +1 always"},
    {105, "5 blocks", "strike *1.5 for 1"},
    {106, "", "critical +0.15 always"},
    {106, "3 critical hits", "health +0.1"},
    {107, "", "fire strike *1.5 always"},
    {107, "full strike", "hits >"},
    {108, "", "hearts *1.7 always"},
    {109, "", "hp *1.4 always"},
    {109, "fallen", "health >"},
    {110, "", "seconds +2 always, thunder strike *1.3 always"},
    {111, "", "fire strike *1.6 always"},
    {111, "6 fire dice", "health +0.06"},
    {112, "", "hp *1.25 always, hearts *1.8 always"},
    {113, "", "hp *1.4 always"},
    {113, "wounded, next turn", "health +0.05"},
    {114, "", "seconds +2 always"},
    {114, "3 critical hits", "missing charge -25"},
    {115, "", "hearts weight > always"},
    {116, "", "missing charge -50"},
    {117, "", "fire blow -900 always, water blow *1 always"},
    {118, "next turn", "health +0"},
    {118, "wounded, next turn", "health +0.08"},
    {119, "12 dice", "strike *1.4 for 1"},
    {120, "", "critical +0.1 always, hearts *1.2 always"},
    {121, "", "thunder weight > always"},
    {122, "12 dice", "missing charge -25"},
    {123, "", "blow *0.85 always"},
    {124, "", "strike *1.45 always"},
    {125, "", "water strike *1.45 always, fire strike *1 always"},
    {126, "", "skill heals *1.5 always"},
    {127, "", "hp *1.2 always, safe from poisoned =5 always"},
    {128, "12 dice", "hits +3"},
    {129, "", "critical +0.12 always, strike *1.2 always"},
    {130, "", "safe from tired =5 always, safe from dizzy =5 always"},
    {131, "full strike", "strike *2 for 1"},
    {132, "", "hp *1.45 always, blow *0.9 always"},
    {133, "5 blocks", "hits +2.4"},
    {134, "", "blow *0.8 always"},
};

// "=" gives a fixed number whatever the plain fight shows, as for the 6 free seconds of 233; the
// other signs go by the plain fight. Moments are chosen so that an effect has room: healing is
// promised for a wounded team, cures for a sick one.
constexpr Promise activePromises[] = {
    {201, "", "hits +5.4"},
    {202, "wounded", "health +0.3"},
    {203, "", "Wood dice +6"},
    {204, "", "hits +2.5, dizzy enemies =1 for 2"},
    {205, "", "free seconds =8"},
    {206, "", "hits >"},
    {207, "", "hits +9, fire strike *2 for 2, blow > for 2"},
    {207, "thunder enemies", "hits +17.55"},
    {208, "wounded", "health +0.5, safe from poisoned =5 for 2, safe from dizzy =5 for 2"},
    {208, "sick", "poisoned heroes =0, dizzy heroes =0, tired heroes =0, strike >"},
    {209, "", "strike *1.4 for 2"},
    {210, "", "dizzy enemies =3 for 1, missing charge -20"},
    {211, "", "hits +7.5, Fire dice +5"},
    {212, "wounded", "health +0.5, blow *0.6 for 2"},
    {213, "", "Wood dice +8, hearts weight > for 3"},
    {214, "", "full strike =1 for 1, dizzy enemies =3 for 1"},
    {215, "", "Heart dice +4"},
    {216, "", "missing charge -20"},
    {217, "", "hits +2, blow *0.7 for 2"},
    {218, "", "hp *1.25 for 3"},
    {219, "", "hits +3.6"},
    {219, "armoured enemies", "strike > for 3"},
    {220, "wounded", "critical +0.4 for 2, health +0.15"},
    {221, "", "hits +4.8"},
    {222, "", "seconds =12 for 2"},
    {222, "quick leader", "seconds =12 for 2"},
    {223, "", "poisoned enemies =3 for 3"},
    {224, "armoured enemies", "hits +4"},
    {225, "", "hits >"},
    {226, "sick", "poisoned heroes =0, tired heroes =0, strike >, tired enemies =3 for 2"},
    {226, "", "blow *0.5 for 2"},
    {227, "", "dizzy enemies =1 for 2, blow *0.3333 for 2"},
    {228, "", "hits +4.8"},
    {228, "water enemies", "hits +12.48"},
    {229, "", "critical +0.5 for 2, strike *1.4 for 2"},
    {230, "wounded", "health +0.35, safe from poisoned =5 for 3, safe from tired =5 for 3, safe from dizzy =5 for 3"},
    {231, "", "enemies' health *0.75, counted damage +75, strike *1.5 for 2"},
    {232, "wounded", "health +0.2, blow *0.4 for 3"},
    {233, "", "hits +6, free seconds =6"},
    {234, "", "hits >"},
};

// Used in the enemies' first turn: what lasts a turn lasts the player's next one.
constexpr Promise enemyPromises[] = {
    {801, "", "poisoned heroes > for 1"},
    {802, "", "tied skills =2 for 1"},
    {803, "", "dizzy heroes =1 for 1"},
    {804, "", "health -0.15, blow *1.1 for 2"},
    {804, "protected", "health -0.06"},
    {804, "nearly beaten", "hit points =1"},
    {805, "", "fire strike *0.4 for 1"},
    {806, "", "seconds =5 for 1"},
    {806, "quick leader", "seconds =5 for 1"},
    {807, "third action", "missing charge +25"},
    {808, "", "tired heroes =1 for 1, strike < for 1"},
    {809, "", "hearts tied =1 for 1"},
    {810, "", "seconds =5.5 for 1"},
    {810, "quick leader", "seconds =5.5 for 1"},
    {811, "", "tired heroes =2 for 1, strike < for 1"},
    {812, "", "fire strike *0.4 for 2"},
    {813, "", "missing charge +10"},
    {814, "", "strike *0.6 for 2"},
    {815, "", "fire strike *0.5 for 1"},
    {816, "", "health -0.15"},
    {816, "protected", "health -0.06"},
    {816, "nearly beaten", "hit points =1"},
    {817, "", "health -0.5"},
    {817, "protected", "health -0.2"},
    {817, "raging", "health -0.5"},
    {817, "nearly beaten", "hit points =1"},
    {818, "a friend fallen", "enemies' health +0.3333"},
    {818, "two friends fallen", "enemies' health +0.3333"},
};

// What the first enemy is like
constexpr Promise naturePromises[] = {
    {901, "weak, next turn", "fire strike <"},
    {902, "struck", "hit points *0.98"}, // by two heroes
    {902, "protected + struck", "hit points *0.992"},
    {902, "nearly beaten + struck", "hit points =1"},
    {903, "struck", "blow *1"},
    {903, "struck hard", "blow *1.3333 for 2"},
    {904, "felled", "hits <"},
    {905, "struck critically", "fire strike < for 1"},
    {906, "poisoned, next turn", "health <"},
    {907, "dizzy for 4 turns", "dizzy heroes >"},
    {908, "weak, next turn", "blow *1.0833"},
    {909, "struck", "wood strike *0.75 for 1, fire strike *1"},
    {910, "felled", "health -0.35"},
    {910, "protected + felled", "health -0.14"},
    {910, "nearly beaten + felled", "hit points =1"},
    {911, "", "enemies' hp *1.05 always, enemies' health =1 always"},
    {912, "6 fire dice", "fire weight > for 2"},
    {912, "12 dice", "hearts weight > for 2"},
    {912, "6 fire dice + 12 dice", "hearts weight >, fire weight >"},
    {913, "next turn", "water strike *0.9, skill heals *1.1"},
    {914, "alone and weak, next turn", "hits <"},
};
} // namespace

TEST_F(SkillPromises, LeadersDoWhatTheirSkillsSay) {
    auto rules = rulesOf("tbl_hero_skill", "hero_skill_id");
    // The table holds leader and active skills together; ids above 200 are left to the next test.
    std::erase_if(rules, [](auto& skill) { return skill.first > 200; });
    std::vector<Promise> promises(std::begin(leaderPromises), std::end(leaderPromises));
    // Walks through the array and not the vector, which grows meanwhile. Only lines whose whole
    // effect lasts from the start are taken: the text ends with "always" and the moment is empty.
    for (auto& promise : leaderPromises) // what lasts also outlasts a continue
        if (std::string_view(promise.text).ends_with("always") && !*promise.moment)
            promises.push_back({promise.skill, "beaten and revived", promise.text});
    for (int place : {0, 4}) { // the leader's, and the helper's
        SCOPED_TRACE(place);
        expectAll(
            promises, rules,
            [=](Arena& arena, const std::string& text) {
                auto& hero = arena.hero(place);
                hero.leaderSkillDataList = loadSkillRules(parseLeaderSkill(text, hero.userHeroId));
            },
            [](Arena&) {});
    }
}

TEST_F(SkillPromises, HeroesDoWhatTheirSkillsSay) {
    auto rules = rulesOf("tbl_hero_skill", "hero_skill_id");
    std::erase_if(rules, [](auto& skill) { return skill.first < 200; });
    expectAll(
        activePromises, rules,
        [](Arena& arena, const std::string& text) {
            // Given to the first hero, the one whom useSkill lets act.
            arena.hero().activeSkillDataList = loadSkillRules(parseActiveSkill(text));
        },
        [](Arena& arena) {
            // Whoever marks no enemy is led to them by the skill's button.
            EXPECT_TRUE(arena.game->skills.checkIfHeroActiveSkillReady(arena.hero()));
            arena.useSkill();
        });
}

TEST_F(SkillPromises, EnemiesDoWhatTheirSkillsSay) {
    auto rules = rulesOf("tbl_enemy_skill", "enemy_skill_id");
    std::erase_if(rules, [](auto& skill) { return skill.first >= 900; });
    expectAll(
        enemyPromises, rules,
        [](Arena& arena, const std::string& text) {
            // The plain fight gets no pool at all, so the enemy simply strikes.
            if (text == "[]") return;
            // Whether the skill comes before the battle's first turn is told by the event its
            // rules name, and the pool has to be marked to match.
            bool preemptive = text.find("OnEnemyPreemptive") != std::string::npos;
            arena.enemies().front()->enemySkillPoolList.push_back(poolOf(text, preemptive));
        },
        [](Arena& arena) { arena.endMove(); });
}

TEST_F(SkillPromises, EnemiesAreWhatTheirTraitsSay) {
    auto rules = rulesOf("tbl_enemy_skill", "enemy_skill_id");
    std::erase_if(rules, [](auto& skill) { return skill.first < 900; });
    expectAll(
        naturePromises, rules,
        [](Arena& arena, const std::string& text) {
            auto& enemy = *arena.enemies().front();
            // Put in order of their events first; the enemy is then placed anew on his own spot
            // with the rules already on him, before the battle starts.
            enemy.passiveSkillDataList = inOrderOfEvents(loadSkillRules(text));
            enemy.place(enemy.pos);
        },
        [](Arena&) {});
}

TEST_F(SkillPromises, WhoeverClearsDiceNeedsSome) {
    auto rules = rulesOf("tbl_hero_skill", "hero_skill_id");
    for (auto [skill, plain, mixed] : {std::tuple(206, DicePreset::Earth, DicePreset::Earth_Fire),
                                       {225, DicePreset::Water, DicePreset::Water_Fire},
                                       {234, DicePreset::Heart, DicePreset::Earth_Fire}})
        for (auto dice : {plain, mixed}) {
            Arena arena;
            auto field = TestServices::plainField();
            // The whole board is of dice with two elements, and the first tile alone has the die
            // in question. The skill may be ready for the plain die, but not for one that shares
            // its element with another.
            for (auto& tile : field->layout.zoneData) tile.diceIdList = {static_cast<int>(DicePreset::Wind_Earth)};
            field->layout.zoneData.front().diceIdList = {static_cast<int>(dice)};
            // Has to be there before the battle starts, as the board is built from it.
            arena.services.fields[2] = field;
            arena.hero().activeSkillDataList = loadSkillRules(parseActiveSkill(rules.at(skill)));
            arena.startBattle();
            EXPECT_EQ(arena.game->skills.checkIfHeroActiveSkillReady(arena.hero()), dice == plain) << skill;
        }
}

// Talents of all heroes: what something amounts to with them, for each of what it is without. Chances are averages.
TEST_F(SkillPromises, TalentsDoWhatTheirTextsSay) {
    using Deed = std::function<double(Trial&)>;
    auto enemyRules = rulesOf("tbl_enemy_skill", "enemy_skill_id");
    auto suffers = [&](int skill, std::function<double(const InGame_Hero&)> count) -> Deed {
        // Text and count are captured by value, because the Deed is called long after this call
        // has returned.
        return [text = enemyRules.at(skill), count = std::move(count)](Trial& trial) {
            auto& enemy = trial.enemy();
            enemy.enemySkillPoolList.clear();
            // Starts the choice of a pool afresh, so that the one pool added next is taken.
            enemy.currentSkillPoolIdx = -1;
            enemy.enemySkillPoolList.push_back(poolOf(text, false));
            trial.skills.checkIfEnemyActiveSkillTrigger(TriggerEvent::OnEnemyNormal, enemy);
            double sum = 0;
            // With a yes-or-no count this is the number of heroes whom the skill got.
            for (auto& hero : trial.run.inGameHeroList) sum += count(*hero);
            return sum;
        };
    };
    auto inState = [](State::StateType state) {
        return [=](const InGame_Hero& hero) { return hero.isInState(state); };
    };
    auto blow = [](Element::Type element) -> Deed {
        return [element](Trial& trial) {
            for (auto& enemy : trial.run.inGameEnemyList) enemy->element = element, enemy->race = 5;
            return trial.blow();
        };
    };
    auto strike = [](Element::Type element) -> Deed {
        return [element](Trial& trial) {
            // Rolls the talents that work by chance before the strike; Trial::strike doesn't do so
            // itself.
            trial.damage.initEachHeroAttackByTalentResult({block(element, 3)});
            return trial.strike({block(element, 3)});
        };
    };
    Deed poison = [](Trial& trial) {
        trial.hero().stateList.push_back({{.duration = 3}, State::Poison, 10'000});
        // The damage of the states alone, without any blow.
        return Trial::total(trial.damage.calculateStateDamage_With_UpdateStateCD().onHeroes);
    };
    // The factor is what the deed comes to with the talent, divided by what it comes to without.
    // Where chance decides it is the average: 1 + 4 * 0.2 for talent 8 is 1.8 times as much.
    struct Case {
        int talent;
        Deed deed;
        double factor;
        bool byChance = false;
    } cases[] = {
        {1, suffers(803, inState(State::Stun)), 0.8, true},
        {2, poison, 0.8},
        {3, blow(Element::Fire), 0.9},
        {4, blow(Element::Other), 0.95},
        {5, suffers(802, [](auto& hero) { return hero.isInSkillSeal_ActiveSkill(); }), 0.7, true},
        {6, blow(Element::Other), 0.85},
        {7, blow(Element::Water), (3 + 0.3 * 0.8) / 3.3, true}, // one of the three who are struck is a fire hero
        {8, strike(Element::Wood), 1 + 4 * 0.2, true},
        {10, strike(Element::Fire), 1.1}, // the first enemy has one neighbour
        {11, suffers(801, inState(State::Poison)), 0.5, true},
        {12, strike(Element::Fire), 1 + 1.5 * 0.35, true},
        {13, blow(Element::Thunder), 0.75},
        {14, suffers(811, inState(State::Exhaustion)), 0.3, true}};
    std::set<int> missing;
    auto talents = rulesOf("tbl_hero_talent", "hero_talent_id");
    for (auto& [id, text] : talents) missing.insert(id);
    Arena arena;
    arena.startBattle();
    for (auto& [id, deed, factor, byChance] : cases) {
        missing.erase(id);
        auto talent = parseSource(talents.at(id));
        InGameTalentData data;
        data.argsDict = talent.at("args").as_object();
        ASSERT_TRUE(fromValue(talent.at("talent_type"), data.talent_type));
        double sums[2]{};
        // Chance needs many tries, so 300 seeds are summed; what is certain needs one.
        for (int seed = 1; seed <= (byChance ? 300 : 1); ++seed)
            for (bool with : {false, true}) {
                Trial trial(*arena.run);
                // The same seed with and without the talent, so that the two sums differ by the
                // talent and not by luck.
                trial.run.random = Random(static_cast<unsigned>(seed));
                for (auto& hero : trial.run.inGameHeroList)
                    if (with) hero->talentDataList = {data};
                // The bool serves as the index: 0 without the talent, 1 with it.
                sums[with] += deed(trial);
            }
        // The ratio of the sums is that of the averages, as both have the same number of tries.
        // Averages get a wider margin than certain results.
        EXPECT_NEAR(sums[1] / sums[0], factor, byChance ? 0.12 : 0.01) << "talent " << id;
    }
    UserHero early; // talent 9 counts once, when he enters a battle
    early.heroData = std::make_shared<HeroData>();
    // Checked when the battle hero is made from the user's hero, not in a Trial: the countdown of
    // 14 has to begin at 12.
    early.activeSkillCountdown = 14;
    auto talent = parseSource(talents.at(9));
    ASSERT_TRUE(fromValue(talent.at("talent_type"), early.talentDict[1].talent_type));
    early.talentDict[1].argsDict = talent.at("args").as_object();
    EXPECT_EQ(InGame_Hero::createFrom(early, InGame_Hero::Hero_Pos::Leader)->activeSkill_Current_CD, 14 - 2);
    // Talent 9 has no line among the cases, so it is struck out by hand.
    missing.erase(9);
    EXPECT_TRUE(missing.empty()) << "talent " << *missing.begin() << " promises nothing here";
}
