#pragma once
#include "engine/scene/Routine.h"

#include <functional>

// What follows the launch: the title, which stands above this module
struct TitleSeam {
    std::function<Routine()> enter;
};

// Until the tutorial can be played, a new player gets what it would have brought him, and counts as having played it.
Routine skipTutorial(bool& done);
