/*
 * Looks up entries of JSON objects without copying them where it can, and words the errors for bad
 * ones.
 */
#include "game/model/Entries.h"

#include <fmt/format.h>

void throwMissingEntry(std::string_view key) {
    throw std::invalid_argument(fmt::format("{} is missing", key));
}
void throwWrongEntry(std::string_view key, const std::exception& why) {
    throw std::invalid_argument(fmt::format("{}: {}", key, why.what()));
}

// The reference points into the source or to one shared empty object, so it must not outlive the
// source.
const Dict& objectAt(const Dict& source, std::string_view key) {
    static const Dict none;
    auto* value = source.if_contains(key);
    return value && value->is_object() ? value->get_object() : none;
}

// An empty text is still a value here; only null or an absent key gives nullopt.
std::optional<std::string> textAt(const Dict& source, std::string_view key) {
    auto* value = source.if_contains(key);
    return value && !value->is_null() ? std::optional(ObjectExtensions::ToText(*value)) : std::nullopt;
}

const List& listAt(const Dict& source, std::string_view key) {
    static const List none;
    auto* value = source.if_contains(key);
    return value && value->is_array() ? value->get_array() : none;
}

// If two keys convert to the same number, the first one stays. A conversion error leaves here
// without the entry's name.
std::map<int, int> convertedMap(const Dict& source) {
    std::map<int, int> map;
    for (auto& [key, value] : source) map.emplace(ObjectExtensions::ToInt(Value(key)), ObjectExtensions::ToInt(value));
    return map;
}
