/*
 * Describes in short texts which arguments each kind of rule takes, and brings a rule's dictionary
 * into that form in place. The public overloads pick the text by the rule's type and hand it to
 * one common parser. For effects a second pass follows, because some arguments are needed only
 * when others have certain values. Afterwards listed integers are stored as 64-bit integers and
 * fractions as doubles, the two forms that the getters of the class can read.
 */
#include "game/battle/data/SkillArguments.h"

#include "game/core/ObjectExtensions.h"

#include <fmt/core.h>

#include <stdexcept>

namespace {
// A list names what is read: "count" must be there, "count?" may be, "count=1" is 1 if it isn't. They are 32-bit
// integers unless a kind is named: long, float, double, list (of integers), text.

constexpr std::string_view argumentsOf(Condition::ConditionType type) {
    using enum Condition::ConditionType;
    // There is no default label, so a compiler can warn when a new type has no list. Words are
    // parted by exactly one space, as the parser expects.
    switch (type) {
    case Hp:
    case HpBeforeDeath: return "moreThan percentage:float";
    case Atk:
    case Critical:
    case CriticalChance: return "moreThan value:float checkTriggeringCharacter=0";
    // An argument marked "?" stays absent if it isn't given, so its reader has to ask has() first.
    case BlockCleared: return "blockSize blockCount blockDiceElement? constraintDiceElementCount?";
    case DiceCleared: return "diceCount diceElement? constraintDiceElementCount? diceElementCount?";
    case ElementCleared: return "diceCount twoOfElementType threeOfElementType elementList:list?";
    case AttackerCriticalCount:
    case Triggered:
    case Untriggered: return "count";
    case AttackFrom:
        return "self=0 elementList:list? stateList:list? heroTypeList:list? heroIdList:list? raceList:list?";
    case AttackDamage: return "moreThan=1 value=0";
    case TeamMateCount: return "count targetTeam=0 includeSelf=1 compareBy=1 characterIdList:list?";
    case TeamMate:
        return "checkSameTeam targetTeam=0 characterIdList:list? elementList:list? heroTypeList:list? "
               "raceList:list?";
    case State: return "state checkIsInState=1 checkTriggeringCharacter=0";
    case StartGame_LeaderCriticalChance: return "checkPercentage:float moreThan";
    case TargetEffectTriggered: return "idEqual";
    case CountDownModX: return "modValue";
    case None:
    case IsFullStrike:
    case AttackType: return ""; // AttackType only looks which keys are there
    }
    return "";
}

constexpr std::string_view argumentsOf(TargetFilter::FilterType type) {
    using enum TargetFilter::FilterType;
    switch (type) {
    case Multi_Random: return "count excludeSelf=0 includeDead=0";
    case Element: return "elementList:list";
    case HeroType: return "heroTypeList:list";
    case Race: return "raceList:list";
    case State: return "stateList:list";
    case Atk:
    case Critical: return "moreThan value";
    case CriticalChance: return "moreThan value:float";
    // Filters that aren't named above need no arguments, so their dictionary stays as it came.
    default: return "";
    }
}

constexpr std::string_view argumentsOf(Effect::EffectType type) {
    using enum Effect::EffectType;
    switch (type) {
    case HpChange:
    case MaxHpChange:
    case AtkChange:
    case CriticalChange:
    case CriticalChanceChange:
    case DefenseChange:
    case FinalDamageChange:
    case HealingSkillChange:
        // Both "add" and "percentage" must be given here, unlike in the group with "add?" and
        // "percentage:float=0" below.
        return "add percentage:float accumulate=0 duration=-1 resetByEvent:text? conditionFailReset=0";
    case ProtectChange:
        return "add percentage:float element baseOn=1 accumulate=0 duration=-1 resetByEvent:text? "
               "conditionFailReset=0";
    case HealRatioChange:
    case InputTimeChange:
    case HeartDropChange:
    case FullStrikeTrigger:
        return "add? percentage:float=0 accumulate=0 duration=-1 resetByEvent:text? conditionFailReset=0";
    case ElementRegenPoolChange:
        return "add? percentage:float=0 element accumulate=0 duration=-1 resetByEvent:text? conditionFailReset=0";
    case CurrentHpChange: return "add=0 percentage:float baseOn=0";
    case StateIn: return "state duration=-1 resetByEvent:text?";
    case StateOut: return "state";
    case StateChange: return "state add=1 duration=0";
    case PoisonDamageChange: return "baseOn=0 add=1 toxicDamageChange:double=0";
    // Neither "stateList" nor "state" is demanded, so a rule with just a duration passes too.
    case StateShield: return "stateList:list? state? duration";
    case Healing: return "percentage:double baseOn=3";
    // With a "fixPoint" of -1, "baseOn" and "percentage" are demanded as well, by the overload for
    // effects.
    case MakeDamage: return "fixPoint:long element ignoreDef leaves?";
    case DiceFreeMove: return "duration:float";
    case DiceChange:
        // "toElementList" is optional only at first: it becomes mandatory when
        // "toNumOfElementType" is 1.
        return "fromNumOfElementType fromElementList:list? fromTwoOfElementType fromThreeOfElementType fromCount "
               "toNumOfElementType toElementList:list? toTwoOfElementType toThreeOfElementType";
    case DiceDestroy:
        return "elementOrNumOfElement numOfElementType element=-1 twoOfElementType threeOfElementType count "
               "makeDamage=0";
    case DiceComboSeal: return "elementOrNumOfElement numOfElementType element=-1 duration";
    case ActiveSkillCDChange: return "add=0 fixPoint";
    case ActiveSkillSeal: return "duration";
    case DiceCountShield:
        return "elementOrNumOfElement numOfElementType element baseOn dice_count duration percentage:float=1 "
               "twoOfElementType threeOfElementType";
    case BlockCountShield:
        return "element twoOfElementType threeOfElementType blockSize baseOn block_count duration "
               "percentage:float=1";
    case CriticalShield: return "duration percentage:float=1";
    case None:
    case AllStateOut:
    case Revival:
    case DiceReset: return "";
    }
    return "";
}

constexpr std::string_view argumentsOf(InGameTalentData::TalentType type) {
    using enum InGameTalentData::TalentType;
    switch (type) {
    case State_Immune: return "state chance:float";
    case SkillSeal_Immune: return "activeOrLeader chance:float";
    case Element_DamageReduce: return "element percentage:float";
    case AttackFrom_DamageReduce: return "race? type? percentage:float";
    case Poison_DamageReduce:
    case NonCrit_DamageReduce:
    case SpreadAttack: return "percentage:float";
    case Break_Ignore: return "chance:float";
    case AciveSkillCD_Reduce: return "currentOrMax value";
    case Attack_When_OtherElementBlock: return "element chance:float";
    }
    return "";
}

// Values may be given as texts, and the defaults always are. Integers come out as 64-bit and
// fractions as double, whatever the kind, since the getters accept nothing else.
Value convert(const Value& value, std::string_view kind) {
    using namespace ObjectExtensions;
    if (kind == "long") return ToInt64(value);
    // Goes through single precision on purpose of the kind: 0.1 is stored as about 0.1000000015,
    // which single() turns back into the same float.
    if (kind == "float") return static_cast<double>(ToFloat(value));
    if (kind == "double") return ToDouble(value);
    if (kind == "text") return Value(ToText(value));
    // The empty kind lands here, and so would a misspelled one: it is read as a 32-bit integer
    // without complaint.
    if (kind != "list") return static_cast<std::int64_t>(ToInt(value));
    List numbers;
    for (auto& number : value.as_array()) numbers.emplace_back(static_cast<std::int64_t>(ToInt(number)));
    return numbers;
}

// Takes the list word by word. From "percentage:float=1" it gets the name "percentage", the kind
// "float" and the default "1"; from "count=1" the name "count", an empty kind and "1". Keys that
// the list doesn't name stay in the dictionary untouched.
void complete(Dict& args, std::string_view wanted) {
    while (!wanted.empty()) {
        auto word = wanted.substr(0, wanted.find(' '));
        // The last word has no space after it, so the length is capped; removing more than is left
        // would be undefined behaviour.
        wanted.remove_prefix(std::min(word.size() + 1, wanted.size()));
        auto name = word.substr(0, word.find_first_of(":=?"));
        auto kind = word.substr(name.size());
        // Without "=" or "?" the search gives npos, and the huge length that results simply takes
        // the rest of the word.
        kind = kind.starts_with(':') ? kind.substr(1, kind.find_first_of("=?") - 1) : "";
        // Being there is what counts: a given value is converted in place and never replaced by
        // the default.
        auto* given = args.if_contains(name);
        if (given) {
            *given = convert(*given, kind);
        } else if (auto fallback = word.find('='); fallback != word.npos) {
            // The default takes the same way as a given value, so both end up with the same type.
            args[name] = convert(Value(word.substr(fallback + 1)), kind);
        } else if (!word.ends_with('?')) {
            throw std::invalid_argument(fmt::format("without \"{}\"", name));
        }
    }
}
} // namespace

// Relies on complete() having made the members 64-bit integers; as_int64() fails on other types.
std::vector<int> SkillArguments::integers(std::string_view name) const {
    std::vector<int> numbers;
    if (auto* list = _args.if_contains(name))
        for (auto& number : list->as_array()) numbers.push_back(static_cast<int>(number.as_int64()));
    return numbers;
}

// The leading :: reaches the parser above. Without it the name would mean the static overloads of
// this class.
void SkillArguments::complete(Condition& condition) {
    ::complete(condition.args, argumentsOf(condition.type));
}
void SkillArguments::complete(TargetFilter& filter) {
    ::complete(filter.args, argumentsOf(filter.type));
}
void SkillArguments::complete(InGameTalentData& talent) {
    ::complete(talent.argsDict, argumentsOf(talent.talent_type));
}
// The first pass has to run before the checks below, as they read arguments that it converts or
// fills in. What a check doesn't demand stays as it was given, unconverted, so a reader must test
// the same condition before it reads such an argument.
void SkillArguments::complete(Effect& effect) {
    ::complete(effect.args, argumentsOf(effect.type));
    // Holds a reference to the dictionary, not a copy, so it also sees the defaults just added.
    SkillArguments args(effect.args); // some are read only if others say so
    // A state of 1 is Poison and needs its percentage; with 3, Stun, it may be missing.
    if (effect.type == Effect::EffectType::StateIn && State::intCodeToStateType(args.integer("state")) == State::Poison)
        ::complete(effect.args, "toxicPercentage:float");
    // A "fixPoint" of 500 is complete in itself; -1 makes the damage depend on these two.
    if (effect.type == Effect::EffectType::MakeDamage && args.integer64("fixPoint") == -1)
        ::complete(effect.args, "baseOn percentage:float");
    if (effect.type == Effect::EffectType::DiceDestroy && args.flag("makeDamage"))
        ::complete(effect.args, "percentage:float");
    // The first pass let a missing list through; now it throws. A list that was given is just
    // converted once more.
    if (effect.type == Effect::EffectType::DiceChange && args.integer("toNumOfElementType") == 1)
        ::complete(effect.args, "toElementList:list");
}
