/*
 * Turns structs into JSON values and back by way of the fields that they list, and enumerators
 * into names and codes. The tests go there and back with a filled record, then read ill-typed
 * entries into one that already has values. What can't be read leaves the old value, so a record
 * may be read over its defaults.
 */
#include "engine/data/Records.h"

#include <boost/json/serialize.hpp>
#include <gtest/gtest.h>

namespace {
// The codes are 1, 2 and 7, so 3 lies within the range but belongs to no enumerator.
enum class Colour { Red = 1, Green, Blue = 7 };
ENUMERATORS(Colour, Red, Green, Blue)

struct Named {
    std::string name;
    FIELDS(Named, NoFields, name)
};
// Has one member of each supported kind, a pointer to its own type among them. The list at the end
// names the base, whose fields are written too, and a new member must be added to it to be saved.
struct Box : Named {
    int size = 0;
    float weight = 0;
    bool open = false;
    Colour colour = Colour::Red;
    std::vector<int> slots;
    std::map<int, Named> parts;
    std::map<Colour, int> paint;
    std::shared_ptr<Box> inner;
    std::optional<int> limit;
    std::array<int, 2> corner{};
    FIELDS(Box, Named, size, weight, open, colour, slots, parts, paint, inner, limit, corner)
};
} // namespace

TEST(Records, EveryKindOfMemberComesBack) {
    Box box;
    box.name = "crate";
    box.size = -3;
    box.weight = 1.5f;
    box.open = true;
    box.colour = Colour::Blue;
    box.slots = {4, 5};
    box.parts[12].name = "lid";
    box.paint = {{Colour::Green, 2}};
    // The inner box has no inner box itself, so an empty pointer and an empty optional make the
    // journey as well.
    box.inner = std::make_shared<Box>();
    box.inner->size = 9;
    box.limit = 8;
    box.corner = {1, 2};

    Value saved = toValue(box);
    Box read;
    ASSERT_TRUE(fromValue(saved, read));
    EXPECT_EQ(read.inner->size, 9);
    EXPECT_EQ(read.parts.at(12).name, "lid");
    // Comparing the texts covers the members that are not checked one by one, and their order.
    EXPECT_EQ(boost::json::serialize(toValue(read)), boost::json::serialize(saved));
    EXPECT_EQ(std::string_view(saved.as_object().begin()->key()), "name") << "the base's fields come first";
}

TEST(Records, IllTypedEntriesLeaveTheMemberAsItIs) {
    Box box;
    box.size = 5;
    box.colour = Colour::Green;
    box.slots = {1};
    // The result is true even though entries were skipped; only a value that is no object at all
    // gives false. In the list just the bad element is dropped: 7 and 8 replace the old 1.
    EXPECT_TRUE(fromValue(Value{{"size", "many"}, {"colour", "Mauve"}, {"slots", {7, "x", 8}}, {"unknown", 1}}, box));
    EXPECT_EQ(box.size, 5);
    EXPECT_EQ(box.colour, Colour::Green);
    EXPECT_EQ(box.slots, (std::vector{7, 8}));
    EXPECT_FALSE(fromValue(Value("text"), box));
}

TEST(Fields, EnumeratorsByNameAndCode) {
    EXPECT_EQ(enumName(Colour::Blue), "Blue");
    EXPECT_EQ(enumFromName<Colour>("Green"), Colour::Green);
    EXPECT_EQ(enumFromName<Colour>("green"), std::nullopt);
    EXPECT_EQ(enumFromCode<Colour>(7), Colour::Blue);
    EXPECT_EQ(enumFromCode<Colour>(3), std::nullopt);
}
