/*
 * Turns a percent sign with two hexadecimal digits after it into one byte and copies everything
 * else, so "%41%" becomes "A%".
 */
#include "game/core/AddressText.h"

#include <charconv>

std::string unescaped(std::string_view text) {
    std::string plain;
    for (std::size_t i = 0; i < text.size(); ++i) {
        unsigned byte = 0;
        if (text[i] == '%' && i + 2 < text.size() &&
            std::from_chars(&text[i + 1], &text[i + 3], byte, 16).ptr == &text[i + 3]) {
            plain += static_cast<char>(byte);
            i += 2;
        } else {
            plain += text[i];
        }
    }
    return plain;
}
