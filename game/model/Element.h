#pragma once
#include "engine/base/Random.h"
#include "engine/data/Fields.h"

#include <array>
#include <span>

// What a face of a die shows and what a battle character is made of. Heart and what follows it exist only on dice.
struct Element {
    enum class Type { Fire, Water, Wood, Thunder, Heart, Chest, Ice, BlackBlock, Other };
    using enum Type;

    Type type = Fire;

    constexpr Element() = default;
    constexpr Element(Type type) : type(type) {}
    explicit Element(int code) : type(intCodeToElementType(code)) {}

    // The codes of the static tables. What stands outside the list is logged and becomes Other, or 999.
    static Type intCodeToElementType(int code);
    static int elementTypeToIntCode(Type type);

    static constexpr std::array<Type, 4> getNormalElementTypeList() { return {Fire, Water, Wood, Thunder}; }
    // One of the four normal elements and Heart, all equally likely.
    static Element getRandomElement(Random& random) { return getRandomElementExcepts(random, {}); }
    static Element getRandomElementExcepts(Random& random, std::span<const Type> exceptions);
    static Element getRandomElementContains(Random& random, std::span<const Type> choices);

    constexpr bool operator==(const Element&) const = default;
    constexpr bool operator==(Type other) const { return type == other; }
    FIELDS(Element, NoFields, type)
};
ENUMERATORS(Element::Type, Fire, Water, Wood, Thunder, Heart, Chest, Ice, BlackBlock, Other)

// a > b: a beats b. Water beats Fire, Fire beats Thunder, Thunder beats Wood, Wood beats Water.
constexpr bool operator>(Element a, Element b) {
    using enum Element::Type;
    return (a == Water && b == Fire) || (a == Fire && b == Thunder) || (a == Thunder && b == Wood) ||
           (a == Wood && b == Water);
}
constexpr bool operator<(Element a, Element b) {
    return b > a;
}
