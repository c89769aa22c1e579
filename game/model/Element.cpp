/*
 * Translates between table codes and element types and draws random elements. Both translations
 * rest on one array whose positions are the enumerators' values, so the two must change together.
 */
#include "game/model/Element.h"

#include "engine/base/Log.h"

#include <algorithm>

namespace {
constexpr std::array<int, 9> codes{1, 2, 3, 4, 5, 100, 400, 500, 999}; // in the order of the types
}

Element::Type Element::intCodeToElementType(int code) {
    auto found = std::ranges::find(codes, code);
    // The position is the type: code 100 stands at 5, which is Chest.
    if (found != codes.end()) return static_cast<Type>(found - codes.begin());
    logError("Inacceptable int code!!!!");
    return Other;
}

int Element::elementTypeToIntCode(Type type) {
    // Other fails this test too, so it is logged before it gives 999.
    if (type >= Fire && type < Other) return codes[static_cast<std::size_t>(type)];
    logError("Inacceptable element type!!!!");
    return codes.back();
}

Element Element::getRandomElementExcepts(Random& random, std::span<const Type> exceptions) {
    std::array<Type, 5> pool;
    int count = 0;
    for (Type type : {Fire, Water, Wood, Thunder, Heart})
        if (std::ranges::find(exceptions, type) == exceptions.end()) pool[count++] = type;
    // With all five excluded the answer is Heart, although it is among the exceptions.
    return count ? pool[random.below(count)] : Heart;
}

Element Element::getRandomElementContains(Random& random, std::span<const Type> choices) {
    if (!choices.empty()) return random.pick(choices);
    logError("containList cannot be null or empty");
    return getRandomElement(random);
}
