#include "game/battle/view/board/DieView.h"
#include "engine/scene/World.h"

#include <gtest/gtest.h>

// What the player sees must be what the rules say, whatever way the die has come.
TEST(DieView, CatchesUpWithEveryStep) {
    World world;
    auto& die = world.root().addChild("die").add<DieView>();
    Dice rules;
    rules.facesElement = DiceFaces(Element::Fire, Element::Water, Element::Wood);
    die.init(rules);
    for (Direction direction : {Direction::front, Direction::right, Direction::front, Direction::left, Direction::back,
                                Direction::back, Direction::right}) {
        die.roll(direction);
        rules.coordinate = rules.coordinate + direction.vector();
        rules.orientation = rules.orientation.rolled(direction);
    }
    EXPECT_FALSE(die.resting());
    world.step(0.015);
    auto& ahead = *die.object().find("Goal");
    EXPECT_LT(glm::distance(ahead.worldPosition(), glm::vec3(rules.coordinate.x, 0, rules.coordinate.z)), 1e-4f);
    world.run(1, 0.05); // frames longer than a step lose none
    EXPECT_TRUE(die.resting());
    EXPECT_FALSE(ahead.activeSelf());
    EXPECT_EQ(die.cell(), rules.coordinate);
    EXPECT_NEAR(die.object().position().x, rules.coordinate.x, 1e-4);
    glm::quat shown = die.object().rotation(), expected = rotationOf(rules.orientation);
    EXPECT_NEAR(std::abs(glm::dot(shown, expected)), 1, 1e-4);

    // Half way through a step the die stands on its edge, higher than on a face.
    die.roll(Direction::left);
    world.step(0.015);
    EXPECT_GT(die.object().position().y, 0.15f);
}
