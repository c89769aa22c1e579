/*
 * Converts board cells to and from their text key, throwing on a malformed one.
 */
#include "game/model/IntVector2.h"

#include <fmt/format.h>

#include <charconv>
#include <stdexcept>

IntVector2::IntVector2(std::string_view key) {
    auto end = key.data() + key.size();
    auto first = std::from_chars(key.data(), end, x);
    bool valid = first.ec == std::errc() && first.ptr != end && *first.ptr == '|';
    if (valid) {
        auto second = std::from_chars(first.ptr + 1, end, z);
        // The second number must reach the end: "3|-2" gives x 3 and z -2, while "3|4 " is
        // refused.
        valid = second.ec == std::errc() && second.ptr == end;
    }
    if (!valid) throw std::invalid_argument(fmt::format("Input - key:{} is not a valid key.", key));
}

std::string IntVector2::toKey() const {
    return fmt::format("{}|{}", x, z);
}
