#pragma once
#include "engine/data/Value.h"

#include <string_view>

// What people write in content/: JSON with comments and a comma after the last row, so that two of us can add rows to
// the same list. Throws with the reason if it can't be read or names a key twice.
Value parseSource(std::string_view text);
