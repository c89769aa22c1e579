/*
 * Checks the arithmetic of FormulaNumber and the attribute curve built on it. Most cases come from
 * a text file with one case a line: read turns a kind letter and a number into a typed value,
 * calculate applies the operator, and the result has to match the expected one in type as well as
 * in value. The other tests hold the failures and the edges of the curve.
 */
#include "game/model/Formula.h"
#include "game/model/UserHeroHelper.h"

#include <gtest/gtest.h>

#include <fstream>
#include <limits>
#include <sstream>
#include <variant>

namespace {
using Any = std::variant<int, long long, float, double>;

// Takes two words, a kind letter and a number. A kind other than i, l and f is read as a double.
Any read(std::istream& in) {
    std::string kind, text;
    in >> kind >> text;
    if (kind == "i") return std::stoi(text);
    if (kind == "l") return std::stoll(text);
    if (kind == "f") return static_cast<float>(std::stod(text));
    return std::stod(text);
}

// Visits both variants at once, so each pair of number types goes through the operator with its
// own types. The result keeps its type as the alternative held by Any, and comparing variants
// compares that too: an int 2 isn't equal to a double 2.
Any calculate(std::string_view sign, const Any& a, const Any& b) {
    return std::visit(
        [&](auto x, auto y) -> Any {
            FormulaNumber left(x);
            FormulaNumber right(y);
            if (sign == "+") return (left + right).value;
            if (sign == "-") return (left - right).value;
            if (sign == "*") return (left * right).value;
            return (left / right).value;
        },
        a, b);
}
} // namespace

// formula_values.py worked the values out by other means.
TEST(Formula, AgreesWithValuesWorkedOutElsewhere) {
    std::ifstream values("tests/model/formula_values.txt");
    // Counts the lines, because a file that can't be opened gives no lines and would otherwise
    // pass. The path is relative, so the test has to run in the folder that holds tests.
    int count = 0;
    for (std::string line; std::getline(values, line); ++count) {
        std::istringstream in(line);
        std::string what;
        in >> what;
        if (what == "curve") {
            int base, most, level, maxLevel, expected;
            float curve, bonus;
            in >> base >> most >> level >> maxLevel >> curve >> bonus >> expected;
            EXPECT_EQ(UserHeroHelper::CalculateAttribute(base, most, level, maxLevel, curve, bonus), expected) << line;
        } else {
            Any a = read(in), b = read(in);
            EXPECT_EQ(calculate(what, a, b), read(in)) << line;
        }
    }
    EXPECT_EQ(count, 800);
}

TEST(Formula, FailsWhereTheServerFails) {
    FormulaNumber one(1), none(0);
    FormulaNumber many(std::numeric_limits<long long>::max());
    FormulaNumber huge(1e29), third(1.0 / 3);
    EXPECT_THROW(one / none, FormulaError);
    EXPECT_THROW(many + one, FormulaOverflow);
    EXPECT_THROW(huge + one, FormulaOverflow);
    // 3,000,000,000 is above the largest int, 2,147,483,647, though it fits a double.
    EXPECT_THROW(FormulaNumber<int>(FormulaNumber(3e9)), FormulaOverflow);
    EXPECT_THROW(FormulaNumber(std::numeric_limits<float>::quiet_NaN()) * one, FormulaError);
    EXPECT_EQ(FormulaNumber<long long>(FormulaNumber(-2.9)).value, -2); // the fraction is cut off
    // −3.5 loses its fraction towards zero and becomes −3, not −4.
    EXPECT_EQ((FormulaNumber(7) / FormulaNumber(-2)).value, -3);
    EXPECT_EQ((third * FormulaNumber(3)).value, 0.999999999999999); // 15 digits enter
}

TEST(Formula, CurveFallsBackToNothing) {
    EXPECT_EQ(UserHeroHelper::CalculateAttribute(0, 100, 5, 10, 1, 1), 0);
    EXPECT_EQ(UserHeroHelper::CalculateAttribute(100, 100, 5, 0, 1, 1), 0);
    EXPECT_EQ(UserHeroHelper::CalculateAttribute(-100, 50, 1, 2, 1, 1), 0);  // a root of a negative number
    EXPECT_EQ(UserHeroHelper::CalculateAttribute(5, 10, 0, 50, 1, 0.5f), 2); // 2.5
    // At the full level this equals 100 × (1000 / 100)^1.5 = 3162.27 without its fraction.
    EXPECT_EQ(UserHeroHelper::CalculateAttribute(100, 1000, 50, 50, 1.5f, 1), 3162);
}
