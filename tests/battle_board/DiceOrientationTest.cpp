/*
 * Checks that a die's orientation follows its rolls and turns, and that it survives being written
 * as Euler angles and read back. Rolling and turning return a new orientation, so steps can be
 * chained from the default one. The upper and the front face together identify an orientation.
 */
#include "game/battle/board/Dice.h"

#include <gtest/gtest.h>

#include <set>

TEST(DiceOrientation, RollingShowsTheTrailingFace) {
    struct {
        Direction::Side side;
        FaceName up;
    } cases[]{{Direction::front, FaceName::Back},
              {Direction::back, FaceName::Front},
              {Direction::left, FaceName::Right},
              {Direction::right, FaceName::Left}};
    for (auto& [side, up] : cases) {
        auto rolled = DiceOrientation().rolled(side);
        EXPECT_EQ(rolled.up, up) << static_cast<int>(side);
        EXPECT_EQ(rolled.rolled(-Direction(side)), DiceOrientation()) << "rolling back restores it";
        EXPECT_EQ(rolled.rolled(side).rolled(side).rolled(side), DiceOrientation()) << "so do four steps";
    }
    // A roll to the left brings up the right face, which bears the third element given here.
    Dice dice{.facesElement = {Element::Fire, Element::Water, Element::Wood}};
    dice.orientation = dice.orientation.rolled(Direction::left);
    EXPECT_EQ(dice.diceTopFaceElementType(), Element::Wood);
}

TEST(DiceOrientation, AllOfThemSurviveTheSnapshot) {
    std::set<std::pair<FaceName, FaceName>> seen;
    for (Direction first : {Direction::none, Direction::front, Direction::back, Direction::left, Direction::right})
        for (int turns = 0; turns < 4; ++turns)
            for (Direction second : {Direction::none, Direction::front}) {
                // The first roll can only bring a side up; the second also reaches the bottom. Of
                // the 5 * 4 * 2 = 40 combinations some repeat, and the set keeps 6 upper faces
                // times 4 fronts = 24.
                auto orientation = DiceOrientation().rolled(first).turned(turns).rolled(second);
                seen.emplace(orientation.up, orientation.front);
                EXPECT_EQ(DiceOrientation::fromEuler(orientation.toEuler()), orientation);
            }
    EXPECT_EQ(seen.size(), 24u);
    auto left = DiceOrientation().rolled(Direction::left).toEuler();
    EXPECT_EQ((std::array{left.eulerX, left.eulerY, left.eulerZ}), (std::array{0.f, 0.f, 90.f}));
    // -90 degrees equals three quarter turns, and 360.01 must pass for a full circle.
    EXPECT_EQ(DiceOrientation::fromEuler({0, -90, 360.01f}), DiceOrientation().turned(3));
}
