/*
 * Turns a rule's filters into the list of characters that it acts on. getTarget first looks for a
 * filter that names one character and ignores the candidates if there is one; otherwise the
 * candidates pass through the attribute filters and then the random draw. The order of the result
 * is part of it, since callers such as hitPointBearers take the first entry. An empty result makes
 * SkillSys_Controller drop the rule.
 */
#include "game/battle/skills/SkillTargets.h"

#include "game/battle/data/SkillArguments.h"

#include <array>

namespace {
using FilterType = TargetFilter::FilterType;
using Args = const SkillArguments&;

void addNew(Characters& selection, InGame_Character* character) {
    if (std::ranges::find(selection, character) == selection.end()) selection.push_back(character);
}

// Those who match the first listed code, then those who match the second …
template <class Matches>
Characters inListOrder(Args args, std::string_view list, const Characters& from, Matches matches) {
    // The list sets the order, not the candidates: for codes 2, 1 and characters A(1), B(2), C(1)
    // the result is B, A, C. addNew keeps a character that matches several codes, such as one in
    // two listed states, from being entered twice.
    Characters selection;
    for (int code : args.integers(list))
        for (auto* character : from)
            if (matches(*character, code)) addNew(selection, character);
    return selection;
}
Characters CharacterElement(Args args, const Characters& from) {
    return inListOrder(args, "elementList", from, [](auto& character, int code) {
        return character.element.type == Element::intCodeToElementType(code);
    });
}
Characters CharacterType(Args args, const Characters& from) {
    return inListOrder(args, "heroTypeList", from,
                       [](auto& character, int type) { return character.characterType == type; });
}
Characters CharacterRace(Args args, const Characters& from) {
    return inListOrder(args, "raceList", from, [](auto& character, int race) { return character.race == race; });
}
Characters CharacterState(Args args, const Characters& from) {
    return inListOrder(args, "stateList", from,
                       [](auto& character, int code) { return character.isInState(State::intCodeToStateType(code)); });
}

// The limit itself passes either way: with value 100, a character at exactly 100 is kept whether
// moreThan is set or not.
template <class Stat> Characters byStat(Args args, const Characters& from, Stat stat, double limit) {
    Characters selection;
    for (auto* character : from)
        if (args.flag("moreThan") ? (character->*stat)() >= limit : (character->*stat)() <= limit)
            selection.push_back(character);
    return selection;
}
Characters CharacterAtk(Args args, const Characters& from) {
    return byStat(args, from, &InGame_Character::realAtk_plus_skillFix, args.integer("value"));
}
Characters CharacterCritical(Args args, const Characters& from) {
    return byStat(args, from, &InGame_Character::realCritical_plus_skillFix, args.integer("value"));
}
Characters CharacterCritlcalChance(Args args, const Characters& from) {
    return byStat(args, from, &InGame_Character::realCriticalChance_plus_skillFix, args.single("value"));
}

struct AttributeFilter {
    FilterType type;
    Characters (*select)(Args, const Characters&);
};
// The table's order decides the order of the combined selection, whatever order the rule lists its
// filters in.
constexpr std::array attributeFilters{
    // in the order of their selections
    AttributeFilter{FilterType::Element, CharacterElement},
    AttributeFilter{FilterType::HeroType, CharacterType},
    AttributeFilter{FilterType::Race, CharacterRace},
    AttributeFilter{FilterType::State, CharacterState},
    AttributeFilter{FilterType::Atk, CharacterAtk},
    AttributeFilter{FilterType::Critical, CharacterCritical},
    AttributeFilter{FilterType::CriticalChance, CharacterCritlcalChance},
};

// The pointer leads into the given vector, so it is valid only as long as that vector is
// unchanged.
const TargetFilter* first(const std::vector<TargetFilter>& filters, FilterType type) {
    auto found = std::ranges::find(filters, type, &TargetFilter::type);
    return found == filters.end() ? nullptr : &*found;
}

Characters only(InGame_Character* character) {
    return character ? Characters{character} : Characters();
}

// The player's mark goes before the attack; without a mark the first character in the attack's
// details is taken, and without either nobody.
Characters SingleTarget(const TargetContext& context) {
    if (context.manualSelectedTarget) return {context.manualSelectedTarget};
    auto* attack = context.inGameAttackData;
    return attack && !attack->attackDetailDict.empty() ? only(attack->attackDetailDict.front().first) : Characters();
}

Characters UnionMultiFilter(const std::vector<TargetFilter>& filters, Characters candidates) {
    Characters selection;
    // Tells a rule without attribute filters, which keeps all candidates, from one whose filters
    // matched nobody, which must return an empty list.
    bool filtered = false;
    for (auto& [type, select] : attributeFilters) {
        auto* filter = first(filters, type);
        if (!filter) continue;
        filtered = true;
        // Each filter selects from the full candidates, not from what the previous one left: if
        // Element gives A, B and Atk gives B, C, the result is A, B, C.
        for (auto* character : select(SkillArguments(filter->args), candidates)) addNew(selection, character);
    }
    return filtered ? selection : candidates;
}

Characters MultiRandom(const std::vector<TargetFilter>& filters, Characters candidates, const TargetContext& context) {
    // Stays 1 for Single_Random; if neither random filter is present, the candidates are returned
    // undrawn and in their order.
    std::size_t count = 1;
    if (auto* several = first(filters, FilterType::Multi_Random)) {
        SkillArguments args(several->args);
        count = std::min<std::size_t>(std::max(1, args.integer("count")), candidates.size());
        if (args.flag("includeDead")) { // among all enemies, whoever was selected before
            candidates.clear();
            for (auto& enemy : context.inGameData.inGameEnemyList) candidates.push_back(enemy.get());
        }
        // May leave fewer candidates than count, which is why the loop below also stops when they
        // run out.
        if (args.flag("excludeSelf")) std::erase(candidates, context.skillOwningCharacter);
    } else if (!first(filters, FilterType::Single_Random)) {
        return candidates;
    }
    Characters drawn;
    while (drawn.size() < count && !candidates.empty()) {
        auto picked = candidates.begin() + context.inGameData.random.below(static_cast<int>(candidates.size()));
        drawn.push_back(*picked);
        // Removing the one picked keeps the same character from being drawn twice.
        candidates.erase(picked);
    }
    return drawn;
}
} // namespace

// Heroes are listed whatever their hit points; any side other than HeroTeam means the living
// enemies.
Characters candidatesOf(Target side, const InGameData& inGameData) {
    Characters candidates;
    if (side == Target::HeroTeam)
        for (auto& hero : inGameData.inGameHeroList) candidates.push_back(hero.get());
    else
        for (auto* enemy : inGameData.allAlivesInGameEnemyList()) candidates.push_back(enemy);
    return candidates;
}

Characters getTarget(const std::vector<TargetFilter>& filters, Characters candidates, const TargetContext& context) {
    // The order of these checks is their precedence: with both Single_Self and Single_Target
    // present, the owner is chosen. The character named need not be among the candidates, so it
    // can belong to the other side. If the context has none, the result is empty.
    if (first(filters, FilterType::Single_Self)) return only(context.skillOwningCharacter);
    if (first(filters, FilterType::Single_Target)) return SingleTarget(context);
    if (first(filters, FilterType::SkillTriggerCharacter)) return only(context.skillTriggeringCharacter);
    return MultiRandom(filters, UnionMultiFilter(filters, std::move(candidates)), context);
}
