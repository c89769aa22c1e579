/*
 * Small helpers for texts on the screen: they put values into a translated pattern, name a level
 * and decide on an English plural.
 */
#include "game/core/Texts.h"

#include "engine/text/TextStore.h"

#include <fmt/format.h>

std::string filled(std::string_view text, std::initializer_list<std::string_view> values) {
    std::string result;
    for (std::size_t i = 0; i < text.size(); ++i) {
        // Only one character fits between the braces. With two values "{1}" gives the second,
        // while "{5}" and "{x}" are copied as they stand; a character below '0' wraps to a huge
        // number and is copied too.
        std::size_t number = i + 2 < text.size() && text[i] == '{' && text[i + 2] == '}'
                                 ? static_cast<std::size_t>(text[i + 1] - '0')
                                 : values.size();
        if (number < values.size()) {
            result += values.begin()[number];
            i += 2;
        } else {
            result += text[i];
        }
    }
    return result;
}

std::string levelText(int level) {
    return fmt::format("{} {}", localised("[[common_level]]"), level);
}

bool takesPluralS(std::string_view unit) {
    char last = unit.empty() ? ' ' : unit.back();
    return unit != "h" && unit != "d" && (('a' <= last && last <= 'z') || ('A' <= last && last <= 'Z'));
}
