#pragma once
#include "game/core/ObjectExtensions.h"

#include <algorithm>
#include <map>
#include <optional>
#include <stdexcept>
#include <string>
#include <type_traits>
#include <vector>

// The entries of a decoded reply or of a JSON object as members of a record:
//
//     readEntries(source, "hero_id", heroId, "level", level);      // must be there
//     readOptional(source, "swallow_count", swallowCount);         // absent or null leaves the member as it is
//
// Numbers may come as texts, a flag is on only for the number 1, an enumeration comes as its code. What is missing or
// doesn't convert throws std::invalid_argument with the entry's name.

template <class T> void convertEntry(const Value& value, T& member) {
    if constexpr (std::is_same_v<T, Dict>)
        member = value.is_object() ? value.get_object() : Dict();
    else if constexpr (std::is_same_v<T, List>)
        member = value.is_array() ? value.get_array() : List();
    else if constexpr (std::is_same_v<T, std::string>)
        member = ObjectExtensions::ToText(value);
    else if constexpr (std::is_same_v<T, bool>)
        member = ObjectExtensions::ToInt(value) == 1;
    else if constexpr (std::is_enum_v<T>)
        member = static_cast<T>(ObjectExtensions::ToInt(value));
    else if constexpr (std::is_same_v<T, float>)
        member = ObjectExtensions::ToFloat(value);
    else if constexpr (std::is_same_v<T, double>)
        member = ObjectExtensions::ToDouble(value);
    else if constexpr (std::is_same_v<T, std::int64_t>)
        member = std::min(ObjectExtensions::ToInt64(value), std::int64_t(1) << 53); // intervals are added to times
    else if constexpr (std::is_same_v<T, int>)
        member = ObjectExtensions::ToInt(value);
    else
        member = T(value);
}

[[noreturn]] void throwMissingEntry(std::string_view key);
[[noreturn]] void throwWrongEntry(std::string_view key, const std::exception& why);

template <class T> void readEntry(const Value& value, std::string_view key, T& member) {
    try {
        convertEntry(value, member);
    } catch (const std::invalid_argument& error) {
        throwWrongEntry(key, error);
    }
}

inline void readEntries(const Dict&) {}
template <class T, class... More>
void readEntries(const Dict& source, std::string_view key, T& member, More&&... more) {
    auto* value = source.if_contains(key);
    if (!value) throwMissingEntry(key);
    readEntry(*value, key, member);
    readEntries(source, std::forward<More>(more)...);
}

inline void readOptional(const Dict&) {}
template <class T, class... More>
void readOptional(const Dict& source, std::string_view key, T& member, More&&... more) {
    if (auto* value = source.if_contains(key); value && !value->is_null()) readEntry(*value, key, member);
    readOptional(source, std::forward<More>(more)...);
}

// The object under a key; an empty one if there is none.
const Dict& objectAt(const Dict& source, std::string_view key);

// A text under a key, unless it is absent or null
std::optional<std::string> textAt(const Dict& source, std::string_view key);

// A list under a key, or an empty one
const List& listAt(const Dict& source, std::string_view key);

template <class T> std::vector<T> convertedList(const List& source) {
    std::vector<T> list;
    list.reserve(source.size());
    for (auto& value : source) convertEntry(value, list.emplace_back());
    return list;
}

// {"1001": 2} as numbers
std::map<int, int> convertedMap(const Dict& source);
