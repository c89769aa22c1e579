#pragma once
#include "engine/ui/Label.h"

#include <span>

// Who leaves for good; equal ones are counted: "Leaving for good: Marlo (Lv 5, +1, talents 99, 3), Zuzu x2"
std::string farewellTo(std::span<const int> userHeroIds);

// The red line that says so before the golden button is pressed. Without anybody it isn't there.
class Farewell : public Component {
public:
    void show(std::span<const int> userHeroIds);
    Ref<Label> farewellLabel;
    FIELDS(Farewell, NoFields, farewellLabel)
};
