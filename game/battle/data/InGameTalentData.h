#pragma once
#include "engine/base/Random.h"
#include "engine/data/OrderedMap.h"
#include "game/battle/data/State.h"
#include "game/model/Element.h"
#include "game/model/TalentData.h"

// A hero's talent in battle: its kind and arguments.
struct InGameTalentData {
    using TalentType = ::TalentType;

    TalentType talent_type{};
    Dict argsDict;
    FIELDS(InGameTalentData, NoFields, talent_type, argsDict)

    using List = std::vector<InGameTalentData>;
    static List load(const OrderedMap<int, UserHeroTalentData>& talents); // a faulty one is logged and left out
    // Each rule goes by the first talent of its kind (and key) alone. A roll is drawn only if there is one.
    static bool checkIf_State_Immune(const List& talents, State::StateType state, Random& random);
    static bool checkIf_SkillSeal_Immune(const List& talents, Random& random);
    static bool checkIf_Break_Ignore(const List& talents, Random& random);
    static bool checkIf_Attack_When_OtherElementBlock(const List& talents, Element::Type element, Random& random);
    // Factors on damage, 1 without the talent
    static float Element_DamageReduce(const List& talents, Element::Type element);
    static float AttackFrom_DamageReduce(const List& talents, int race, int type);
    static float Poison_DamageReduce(const List& talents);
    static float NonCrit_DamageReduce(const List& talents);
    static int AciveSkillCD_Reduce(const List& talents, bool currentOrMax); // turns
    static float SpreadAttack(const List& talents);
};
