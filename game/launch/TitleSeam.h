#pragma once
#include "engine/scene/Routine.h"

#include <functional>

// What follows the launch: the title, which stands above this module
struct TitleSeam {
    std::function<Routine()> enter;
};

// A new player gets what the tutorial would have brought him, and counts as having played it. False if he has to try
// again.
Returning<bool> skipTutorial();
