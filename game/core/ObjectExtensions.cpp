/*
 * Converts loosely typed JSON values to the type a caller needs, accepting numbers and flags that
 * were sent as text. What can't be converted throws std::invalid_argument, and so does null,
 * except in ToText, which makes it an empty string.
 */
#include "game/core/ObjectExtensions.h"

#include <boost/json/serialize.hpp>
#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>
#include <stdexcept>

namespace {
void requireValue(const Value& source) {
    if (source.is_null()) throw std::invalid_argument("Unable to convert. The source object is null.");
}

std::string_view trimmed(std::string_view text) {
    constexpr std::string_view blanks = " \t\r\n\v\f";
    auto first = text.find_first_not_of(blanks);
    return first == text.npos ? "" : text.substr(first, text.find_last_not_of(blanks) - first + 1);
}

template <class T> bool parse(std::string_view text, T& number) {
    text = trimmed(text);
    // from_chars knows no plus sign, so one is dropped. "+-5" keeps its plus and is refused.
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole text has to be used up, so "12a" is no number.
    return error == std::errc() && end == text.data() + text.size();
}

template <class T> T toInteger(const Value& source) {
    requireValue(source);
    constexpr auto least = std::numeric_limits<T>::min(), most = std::numeric_limits<T>::max();
    if (auto* number = source.if_int64(); number && *number >= least && *number <= most) return static_cast<T>(*number);
    // A double passes only if it is whole and in range: 3.0 gives 3, while 3.5 throws. Below 1e15
    // a double still holds whole numbers exactly.
    if (auto* number = source.if_double(); number && std::trunc(*number) == *number && std::abs(*number) < 1e15 &&
                                           *number >= static_cast<double>(least) &&
                                           *number <= static_cast<double>(most))
        return static_cast<T>(*number);
    T number = 0;
    if (source.is_string() && parse(source.get_string(), number)) return number;
    throw std::invalid_argument("Value is not a int.");
}

template <class T> T toReal(const Value& source, const char* complaint) {
    requireValue(source);
    boost::system::error_code wrong;
    if (source.is_number()) return source.to_number<T>(wrong);
    T number = 0;
    if (source.is_string()) {
        std::string text(source.get_string());
        // Makes "128,400" readable as 128400. toInteger doesn't do this and refuses such a text.
        std::erase(text, ','); // thousands separators
        if (parse(text, number)) return number;
    }
    throw std::invalid_argument(complaint);
}
} // namespace

int ObjectExtensions::ToInt(const Value& source) {
    return toInteger<int>(source);
}

std::int64_t ObjectExtensions::ToInt64(const Value& source) {
    return toInteger<std::int64_t>(source);
}

float ObjectExtensions::ToFloat(const Value& source) {
    return toReal<float>(source, "Value is not a float.");
}

double ObjectExtensions::ToDouble(const Value& source) {
    return toReal<double>(source, "Value is not a double.");
}

// Numbers are refused, even 0 and 1. Texts may have blanks around them and any mix of upper and
// lower case.
bool ObjectExtensions::ToBool(const Value& source) {
    requireValue(source);
    if (source.is_bool()) return source.get_bool();
    if (source.is_string()) {
        std::string text(trimmed(source.get_string()));
        std::ranges::transform(text, text.begin(), [](char c) { return 'A' <= c && c <= 'Z' ? char(c + 32) : c; });
        if (text == "true" || text == "false") return text == "true";
    }
    throw std::invalid_argument("Value is not a bool.");
}

std::string ObjectExtensions::ToText(const Value& source) {
    if (source.is_null()) return {};
    if (source.is_string()) return std::string(source.get_string());
    // fmt writes the shortest digits that read back as the same double, so 0.1 stays "0.1".
    if (source.is_double()) return fmt::format("{}", source.get_double());
    if (source.is_bool()) return source.get_bool() ? "True" : "False";
    // Whole numbers, arrays and objects are left, and they are written as JSON.
    return boost::json::serialize(source);
}
