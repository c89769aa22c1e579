/*
 * Pins down the integer codes of the elements, which element beats which, the two random pickers
 * and the text keys of grid cells.
 */
#include "game/model/Element.h"
#include "engine/data/Records.h"
#include "game/model/IntVector2.h"

#include <gtest/gtest.h>

#include <stdexcept>

TEST(Element, CodesOfTheTables) {
    for (auto& [name, type] : enumerators(Element::Type()))
        EXPECT_EQ(Element::intCodeToElementType(Element::elementTypeToIntCode(type)), type) << name;
    EXPECT_EQ(Element::intCodeToElementType(400), Element::Ice);
    EXPECT_EQ(Element::intCodeToElementType(0), Element::Other);
    EXPECT_EQ(Element::elementTypeToIntCode(Element::Other), 999);
}

TEST(Element, EachNormalElementBeatsOneOther) {
    // Fire stands at both ends to close the ring, so for i = 3 the pair is Water against Fire and
    // i + 1 stays inside the array.
    const Element cycle[] = {Element::Fire, Element::Thunder, Element::Wood, Element::Water, Element::Fire};
    for (int i = 0; i < 4; ++i) {
        EXPECT_TRUE(cycle[i] > cycle[i + 1]);
        EXPECT_TRUE(cycle[i + 1] < cycle[i]);
        EXPECT_FALSE(cycle[i + 1] > cycle[i]);
    }
    EXPECT_FALSE(Element(Element::Heart) > Element(Element::Fire) || Element(Element::Heart) < Element(Element::Fire));
}

TEST(Element, RandomElementsRespectTheirLists) {
    Random random(1);
    const Element::Type normal[] = {Element::Fire, Element::Water, Element::Wood, Element::Thunder};
    for (int i = 0; i < 20; ++i) {
        // With the four normal elements ruled out only Heart can come, so the result is fixed
        // whatever the generator draws.
        EXPECT_EQ(Element::getRandomElementExcepts(random, normal), Element::Heart);
        EXPECT_NE(Element::getRandomElementContains(random, normal), Element::Heart);
    }
}

TEST(IntVector2, KeyTexts) {
    for (IntVector2 cell : {IntVector2(3, 5), IntVector2(-1, -1), IntVector2(10, 0)})
        EXPECT_EQ(IntVector2(cell.toKey()), cell);
    EXPECT_EQ(IntVector2(-1, -1).toKey(), "-1|-1");
    // In turn: nothing at all, no digits, no separator, an empty second or first half, and one
    // number too many.
    for (const char* wrong : {"", "a|b", "3", "3|", "|3", "3|4|5"})
        EXPECT_THROW(IntVector2(std::string_view(wrong)), std::invalid_argument) << wrong;
}
