/*
 * Puts a comma before every third digit, counted from the right.
 */
#include "game/core/NumberText.h"

std::string grouped(std::int64_t number) {
    auto text = std::to_string(number);
    std::size_t first = number < 0 ? 1 : 0;
    // Stops before the sign, so -128400 becomes -128,400 and not -,128,400.
    for (std::size_t at = text.size(); at > first + 3;) text.insert(at -= 3, ",");
    return text;
}
