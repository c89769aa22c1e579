/*
 * Decides whether the conditions of a skill rule hold at a given moment. testOf maps a condition's
 * type to a test function, which reads its limits from the condition's arguments and the facts
 * from the moment: owner, triggering character, cleared blocks, attack and run data. Which of
 * these are set depends on the event, so the tests check the pointers they need and fail when one
 * is null. The small helpers at the top hold the comparing, filtering and team choice that several
 * tests share.
 */
#include "game/battle/skills/SkillConditions.h"

#include "game/battle/data/SkillArguments.h"
#include "game/battle/skills/SkillController_CallBack.h"

#include <numeric>

namespace {
using Args = const SkillArguments&;
using Moment = const ISkillCondition_DataRequred&;
using Characters = std::vector<const InGame_Character*>;

bool holds(Args args, auto value, auto limit) { // "moreThan" 1: at least; else at most
    return args.flag("moreThan") ? value >= limit : value <= limit;
}
bool holdsShare(Args args, std::int64_t part, std::int64_t whole) {
    // The argument is a fraction despite its name: 30 of 100 hit points is 0.3 and passes an "at
    // most" limit of 0.5. If both numbers are 0 the share is NaN, which fails in either direction.
    return holds(args, static_cast<float>(part) / static_cast<float>(whole), args.single("percentage"));
}
// Falls back to the owner when no triggering character is there. The result is null if the owner
// is missing too, so callers must check it.
const InGame_Character* whom(Args args, Moment moment) {
    bool other = args.flag("checkTriggeringCharacter") && moment.skillTriggeringCharacter;
    return other ? moment.skillTriggeringCharacter : moment.skillOwningCharacter;
}
bool lists(Args args, std::string_view name, int value) {
    return std::ranges::count(args.integers(name), value) > 0;
}
bool listsElement(Args args, const InGame_Character& character) {
    // The projection turns each listed code into an element type before comparing, as the
    // character stores the type and not the code.
    return std::ranges::count(args.integers("elementList"), character.element.type, Element::intCodeToElementType) > 0;
}
// Hero and enemy ids share one list in the arguments. A character that is not a hero must be an
// enemy, since the second pointer is used unchecked.
int idOf(const InGame_Character& character) {
    return character.asHero() ? character.asHero()->heroId : character.asEnemy()->enemy_id;
}
// Team 0 is the heroes, taken as listed without asking whether they live; any other number means
// the living enemies.
Characters team(Args args, Moment moment) {
    Characters members;
    if (args.integer("targetTeam") != 0)
        for (auto* enemy : moment.inGameData.allAlivesInGameEnemyList()) members.push_back(enemy);
    else
        for (auto& hero : moment.inGameData.inGameHeroList) members.push_back(hero.get());
    return members;
}
ComboBlock::List ofElement(Args args, std::string_view name, const ComboBlock::List& blocks) {
    // Without the argument there is no restriction, and all blocks pass.
    if (!args.has(name)) return blocks;
    return ComboBlock_Extension::filterByDiceElementType(blocks, Element::intCodeToElementType(args.integer(name)));
}
ComboBlock::List constrained(Args args, const ComboBlock::List& blocks) {
    if (!args.has("constraintDiceElementCount")) return blocks;
    return ComboBlock_Extension::filterByDiceElementCount(blocks, args.integer("constraintDiceElementCount"));
}
int diceIn(const ComboBlock::List& blocks) {
    int dice = 0;
    for (auto& block : blocks) dice += block.blockSize;
    return dice;
}

bool AlwaysTrue_Condition(Args, Moment) {
    return true;
}
bool Hp_Condition(Args args, Moment moment) {
    auto* owner = moment.skillOwningCharacter;
    return owner && holdsShare(args, owner->currentHp(), owner->maxHp());
}
// The stat is a template parameter, so that each instance is a plain function which fits the table
// in testOf.
template <double (InGame_Character::*stat)() const> bool Stat_Condition(Args args, Moment moment) {
    auto* character = whom(args, moment);
    return character && holds(args, (character->*stat)(), args.single("value"));
}
// Holds only for a hero who is already dead, and therefore measures the hit points from before the
// death.
bool HpBeforeDeath_Condition(Args args, Moment moment) {
    auto* owner = moment.skillOwningCharacter;
    return owner && owner->asHero() && !owner->alive() && holdsShare(args, owner->beforeDieHp(), owner->maxHp());
}

bool BlockCleared_Condition(Args args, Moment moment) {
    if (!moment.comboBlockList) return false;
    auto blocks = constrained(args, ofElement(args, "blockDiceElement", *moment.comboBlockList));
    // Counts blocks, not dice: with blockSize 4 and blockCount 2, blocks of 5, 3 and 4 dice pass,
    // since two are large enough.
    auto count =
        std::ranges::count_if(blocks, [&](auto& block) { return block.blockSize >= args.integer("blockSize"); });
    return count >= args.integer("blockCount");
}
bool DiceCleared_Condition(Args args, Moment moment) {
    if (!moment.comboBlockList) return false;
    // With only an element count given, the matching dice of all blocks are added up: 2, 0 and 3
    // make 5 and meet a diceCount of 5. In every other case whole blocks are counted by their
    // size.
    if (!args.has("diceElement") && args.has("diceElementCount")) {
        auto counts = ComboBlock_Extension::getEachBlockDiceElementCount(*moment.comboBlockList,
                                                                         args.integer("diceElementCount"));
        return !counts.empty() && std::accumulate(counts.begin(), counts.end(), 0) >= args.integer("diceCount");
    }
    auto blocks = *moment.comboBlockList;
    if (args.has("diceElement")) blocks = constrained(args, ofElement(args, "diceElement", blocks));
    // The check for emptiness matters when diceCount is 0, which would otherwise pass with nothing
    // cleared.
    return !blocks.empty() && diceIn(blocks) >= args.integer("diceCount");
}
bool ElementCleared_Condition(Args args, Moment moment) {
    if (!moment.comboBlockList) return false;
    std::vector<Element::Type> elements;
    for (int code : args.integers("elementList")) elements.push_back(Element::intCodeToElementType(code));
    ComboBlock::List blocks;
    if (!ComboBlock_Extension::checkByDiceElementType(*moment.comboBlockList, blocks, elements)) return false;
    // A single die with two or three elements is enough to drop its whole block, unless the
    // matching flag allows such dice.
    std::erase_if(blocks, [&](auto& block) {
        return (!args.flag("twoOfElementType") && block.countOfTwoElementDice) ||
               (!args.flag("threeOfElementType") && block.countOfThreeElementDice);
    });
    return !blocks.empty() && diceIn(blocks) >= args.integer("diceCount");
}
bool IsFullStrike_Condition(Args, Moment moment) {
    return moment.comboBlockList && moment.skillControllerCallBack.checkIfFullStrike(*moment.comboBlockList);
}

bool AttackerCriticalCount_Condition(Args args, Moment moment) {
    // Reads the count kept in the run data, so it needs no attack in the moment.
    return moment.inGameData.lastTimeCriticalHeroCount >= args.integer("count");
}
bool AttackType_Condition(Args args, Moment moment) {
    auto* attack = moment.inGameAttackData;
    if (!attack) return false;
    // The mere presence of an argument chooses the test, whatever its value. The critical test
    // comes first, and one critical hit among all targets is enough; if both arguments are given,
    // poison is not looked at. With neither, every attack passes.
    if (args.has("checkCriticalAtk"))
        return std::ranges::any_of(attack->attackDetailDict, [](auto& entry) { return entry.second.isCritical; });
    if (args.has("checkPoisonAtk"))
        return attack->attackType == InGameAttackData::AttackType::State && attack->stateType == State::Poison;
    return true;
}
bool AttackFrom_Condition(Args args, Moment moment) {
    auto* attacker = moment.skillTriggeringCharacter;
    if (!moment.skillOwningCharacter || !attacker) return false;
    // "self" settles the question alone, and the lists are then not read.
    if (args.flag("self")) return moment.skillOwningCharacter == attacker;
    auto states = args.integers("stateList");
    auto listed = [&](auto& state) {
        return std::ranges::count(states, state.stateType, State::intCodeToStateType) > 0;
    };
    // The lists are alternatives: a match in one of element, state, hero type, hero id or race is
    // enough.
    return listsElement(args, *attacker) || std::ranges::any_of(attacker->stateList, listed) ||
           lists(args, "heroTypeList", attacker->characterType) ||
           (attacker->asHero() && lists(args, "heroIdList", attacker->asHero()->heroId)) ||
           lists(args, "raceList", attacker->race);
}
bool AttackDamage_Condition(Args args, Moment moment) {
    // Looks up the hit on the owner, so an attack that has no entry for the owner fails the
    // condition.
    auto* hit = moment.inGameAttackData ? moment.inGameAttackData->detail(moment.skillOwningCharacter) : nullptr;
    return hit && holds(args, hit->attackValue, static_cast<std::int64_t>(args.integer("value")));
}

bool TeamMateCount_Condition(Args args, Moment moment) {
    auto members = team(args, moment);
    // For enemies an id list adds a demand: at least one listed enemy must be alive. The count
    // below still covers the whole team, not just those listed.
    if (args.integer("targetTeam") != 0 && args.has("characterIdList") &&
        std::ranges::none_of(members, [&](auto* member) { return lists(args, "characterIdList", idOf(*member)); }))
        return false;
    // One is taken off whichever team is counted, so three heroes count as 2. A rule that counts
    // the opposing team in full must set includeSelf.
    int count = static_cast<int>(members.size()) - (args.flag("includeSelf") ? 0 : 1);
    // -1 means at most, 0 exactly and 1 at least; other values fail.
    switch (args.integer("compareBy")) {
    case -1: return count <= args.integer("count");
    case 0: return count == args.integer("count");
    case 1: return count >= args.integer("count");
    default: return false;
    }
}
bool TeamMate_Condition(Args args, Moment moment) {
    // The order of the branches is the priority: with both an id list and a race list, only the
    // ids are compared. Without a list the condition fails, even where checkSameTeam asks for
    // absence.
    std::function<bool(const InGame_Character*)> wanted; // by the first list there is
    if (args.has("characterIdList"))
        wanted = [&](auto* member) { return lists(args, "characterIdList", idOf(*member)); };
    else if (args.has("elementList"))
        wanted = [&](auto* member) { return listsElement(args, *member); };
    else if (args.has("heroTypeList"))
        wanted = [&](auto* member) { return lists(args, "heroTypeList", member->characterType); };
    else if (args.has("raceList"))
        wanted = [&](auto* member) { return lists(args, "raceList", member->race); };
    else
        return false;
    // The flag picks the wanted answer: set, some member must match; unset, none may. An empty
    // team therefore passes only when it is unset.
    return std::ranges::any_of(team(args, moment), wanted) == args.flag("checkSameTeam");
}

bool State_Condition(Args args, Moment moment) {
    auto* character = whom(args, moment);
    auto state = State::intCodeToStateType(args.integer("state"));
    // Works in both directions: with checkIsInState unset, the condition holds while the character
    // is free of the state. A missing character fails either way.
    return character && character->isInState(state) == args.flag("checkIsInState");
}
// Takes the owner's realCriticalChance, not the variant with skill fixes that CriticalChance
// compares. Whether the owner leads the team is not checked.
bool StartGame_LeaderCriticalChance_Condition(Args args, Moment moment) {
    auto* owner = moment.skillOwningCharacter;
    return owner && holds(args, owner->realCriticalChance(), args.single("checkPercentage"));
}
bool TargetEffectTriggered_Condition(Args args, Moment moment) {
    // Depends on order: the id must have been entered in the moment's list before this condition
    // is tested.
    return std::ranges::count(moment.successTriggeredSkillId, args.integer("idEqual")) > 0;
}

bool TriggeredCount_Condition(Args args, Moment moment) {
    // The comparison is strict, so a count of 2 allows the skill at totals of 0 and 1, that is
    // twice. The total rises only when the skill has produced an effect, so a turn without one
    // uses nothing up.
    return moment.completeEnemySkillData && moment.completeEnemySkillData->totalTriggered < args.integer("count");
}
// Null for a hero as well as for no owner, so the tests built on it fail for hero skills.
const InGame_Enemy* enemyOwner(Moment moment) {
    return moment.skillOwningCharacter ? moment.skillOwningCharacter->asEnemy() : nullptr;
}
bool Untriggered_Condition(Args args, Moment moment) {
    auto* enemy = enemyOwner(moment);
    auto* skill = moment.completeEnemySkillData;
    // With an actionCount of 6 and a last trigger in turn 2, the distance is 6 - 1 - 2 = 3, which
    // passes a count of up to 3.
    return enemy && skill && enemy->actionCount - 1 - skill->lastTriggeredTurn >= args.integer("count");
}
bool CountDownModX_Condition(Args args, Moment moment) {
    auto* enemy = enemyOwner(moment);
    int divisor = args.integer("modValue");
    // With modValue 3 this holds at an actionCount of 1, 4 and 7. A count of 0 is treated like 1
    // and holds as well. The divisor is tested first, because a remainder by zero is undefined.
    return enemy && divisor != 0 && std::max(0, enemy->actionCount - 1) % divisor == 0;
}

using Test = bool (*)(Args, Moment);
// A new condition type needs its case here, as one that is not listed counts as always true.
Test testOf(Condition::ConditionType type) {
    using enum Condition::ConditionType;
    switch (type) {
    case None: return AlwaysTrue_Condition;
    case Hp: return Hp_Condition;
    case Atk: return Stat_Condition<&InGame_Character::realAtk_plus_skillFix>;
    case Critical: return Stat_Condition<&InGame_Character::realCritical_plus_skillFix>;
    case CriticalChance: return Stat_Condition<&InGame_Character::realCriticalChance_plus_skillFix>;
    case HpBeforeDeath: return HpBeforeDeath_Condition;
    case BlockCleared: return BlockCleared_Condition;
    case DiceCleared: return DiceCleared_Condition;
    case ElementCleared: return ElementCleared_Condition;
    case IsFullStrike: return IsFullStrike_Condition;
    case AttackerCriticalCount: return AttackerCriticalCount_Condition;
    case AttackType: return AttackType_Condition;
    case AttackFrom: return AttackFrom_Condition;
    case AttackDamage: return AttackDamage_Condition;
    case TeamMateCount: return TeamMateCount_Condition;
    case TeamMate: return TeamMate_Condition;
    case State: return State_Condition;
    case StartGame_LeaderCriticalChance: return StartGame_LeaderCriticalChance_Condition;
    case TargetEffectTriggered: return TargetEffectTriggered_Condition;
    case Triggered: return TriggeredCount_Condition;
    case Untriggered: return Untriggered_Condition;
    case CountDownModX: return CountDownModX_Condition;
    }
    return AlwaysTrue_Condition;
}
} // namespace

bool checkIfAllConditionsIsPassed(const std::vector<Condition>& conditions, const ISkillCondition_DataRequred& moment) {
    // An empty list passes, so a rule without conditions always applies. Testing stops at the
    // first condition that fails.
    return std::ranges::all_of(
        conditions, [&](auto& condition) { return testOf(condition.type)(SkillArguments(condition.args), moment); });
}
