/*
 * Checks that conversions go by the text of a value, so that a number and its text give the same
 * result, and that whatever doesn't fit the target type throws instead of being cut or rounded.
 */
#include "game/core/ObjectExtensions.h"

#include <gtest/gtest.h>

#include <limits>

using namespace ObjectExtensions;

TEST(ObjectExtensions, ConvertsByTheTextOfAValue) {
    EXPECT_EQ(ToInt(7), 7);
    EXPECT_EQ(ToInt(" 42 "), 42);
    EXPECT_EQ(ToInt("-3"), -3);
    // A double without a fraction counts as whole, while the text "42.0" below is refused.
    EXPECT_EQ(ToInt(7.0), 7);
    EXPECT_EQ(ToInt64("9223372036854775807"), std::numeric_limits<std::int64_t>::max());
    EXPECT_FLOAT_EQ(ToFloat("1,234.5"), 1234.5f);
    EXPECT_DOUBLE_EQ(ToDouble(3), 3.0);
    EXPECT_TRUE(ToBool(" TRUE"));
    EXPECT_EQ(ToText(0.15), "0.15");
    EXPECT_EQ(ToText(nullptr), "");
}

TEST(ObjectExtensions, RefusesWhatIsNoSuchNumber) {
    // 1 << 40 is a whole number but beyond an int, so the range is checked as well as the form.
    for (Value bad : {Value(nullptr), Value("42.0"), Value(7.5), Value(true), Value(""), Value("+-1"), Value(1e18),
                      Value(std::int64_t{1} << 40), Value(List())})
        EXPECT_THROW(ToInt(bad), std::invalid_argument) << ToText(bad);
    EXPECT_THROW(ToInt64("9223372036854775808"), std::invalid_argument);
    EXPECT_THROW(ToFloat("fast"), std::invalid_argument);
    EXPECT_THROW(ToBool(1), std::invalid_argument);
}
