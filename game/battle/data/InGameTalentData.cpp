/*
 * Loads a hero's talents into a list and answers battle questions from it: whether a chance comes
 * up, by what factor damage shrinks, how far a countdown is cut. Each query goes through first,
 * which picks the arguments of the earliest matching talent, then through roll, reduced or a
 * direct read. A null from first means no such talent and ends in a neutral answer.
 */
#include "game/battle/data/InGameTalentData.h"

#include "engine/base/Log.h"
#include "game/battle/data/SkillArguments.h"

namespace {
using Talents = InGameTalentData::List;
using Type = InGameTalentData::TalentType;

// The kind is tested before match, so a matcher only sees arguments of the kind it was written
// for. The pointer leads into the list and holds only while the list is unchanged.
template <class Match> const Dict* first(const Talents& talents, Type type, Match match) {
    for (auto& talent : talents)
        if (talent.talent_type == type && match(SkillArguments(talent.argsDict))) return &talent.argsDict;
    return nullptr;
}
const Dict* first(const Talents& talents, Type type) {
    return first(talents, type, [](const SkillArguments&) { return true; });
}
auto ofElement(Element::Type element) {
    return
        [=](const SkillArguments& args) { return Element::intCodeToElementType(args.integer("element")) == element; };
}
// has is asked first, so a talent that names only a race is passed over, not read, when a type is
// looked for.
auto with(std::string_view name, int value) {
    return [=](const SkillArguments& args) { return args.has(name) && args.integer(name) == value; };
}
// The null test comes first and keeps random.unit() from being called. The comparison is strict:
// with a chance of 0.25, a draw of 0.24 succeeds and one of 0.25 fails.
bool roll(const Dict* talent, Random& random) {
    return talent && random.unit() < SkillArguments(*talent).single("chance");
}
// The percentage is a share of 1: 0.25 gives the factor 0.75.
float reduced(const Dict* talent) {
    return talent ? 1 - SkillArguments(*talent).single("percentage") : 1;
}
} // namespace

InGameTalentData::List InGameTalentData::load(const OrderedMap<int, UserHeroTalentData>& talents) {
    List loaded;
    for (auto& [slot, talent] : talents) {
        try {
            InGameTalentData data{talent.talent_type, talent.argsDict};
            // Done before the push, so a talent that throws here never enters the list.
            SkillArguments::complete(data);
            loaded.push_back(std::move(data));
        } catch (const std::exception& wrong) {
            logError("Talent {} left out: {}", talent.talent_id, wrong.what());
        }
    }
    return loaded;
}

bool InGameTalentData::checkIf_State_Immune(const List& talents, State::StateType state, Random& random) {
    return roll(
        first(talents, Type::State_Immune,
              [=](const SkillArguments& args) { return State::intCodeToStateType(args.integer("state")) == state; }),
        random);
}
bool InGameTalentData::checkIf_SkillSeal_Immune(const List& talents, Random& random) {
    return roll(first(talents, Type::SkillSeal_Immune, with("activeOrLeader", 1)), random);
}
bool InGameTalentData::checkIf_Break_Ignore(const List& talents, Random& random) {
    return roll(first(talents, Type::Break_Ignore), random);
}
bool InGameTalentData::checkIf_Attack_When_OtherElementBlock(const List& talents, Element::Type element,
                                                             Random& random) {
    return roll(first(talents, Type::Attack_When_OtherElementBlock, ofElement(element)), random);
}
float InGameTalentData::Element_DamageReduce(const List& talents, Element::Type element) {
    return reduced(first(talents, Type::Element_DamageReduce, ofElement(element)));
}
float InGameTalentData::AttackFrom_DamageReduce(const List& talents, int race, int type) {
    // Race and type are looked up apart and their factors multiply: 0.2 for the race and 0.5 for
    // the type leave 0.8 * 0.5 = 0.4 of the damage.
    return reduced(first(talents, Type::AttackFrom_DamageReduce, with("race", race))) *
           reduced(first(talents, Type::AttackFrom_DamageReduce, with("type", type)));
}
float InGameTalentData::Poison_DamageReduce(const List& talents) {
    return reduced(first(talents, Type::Poison_DamageReduce));
}
float InGameTalentData::NonCrit_DamageReduce(const List& talents) {
    return reduced(first(talents, Type::NonCrit_DamageReduce));
}
int InGameTalentData::AciveSkillCD_Reduce(const List& talents, bool currentOrMax) {
    auto* talent = first(talents, Type::AciveSkillCD_Reduce, [=](const SkillArguments& args) {
        // An argument of 0 stands for the current countdown, any other for the maximum, so true
        // matches 0 and false the rest.
        return (args.integer("currentOrMax") == 0) == currentOrMax;
    });
    return talent ? SkillArguments(*talent).integer("value") : 0;
}
float InGameTalentData::SpreadAttack(const List& talents) {
    auto* talent = first(talents, Type::SpreadAttack);
    return talent ? SkillArguments(*talent).single("percentage") : 0;
}
