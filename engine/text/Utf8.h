#pragma once
#include <cstddef>
#include <string>
#include <string_view>

// The character at a byte, which then points behind it. Damaged bytes count as one character each (U+FFFD).
inline char32_t nextCharacter(std::string_view text, std::size_t& at) {
    unsigned char first = text[at++];
    int more = first < 0x80 ? 0 : first >> 5 == 6 ? 1 : first >> 4 == 14 ? 2 : first >> 3 == 30 ? 3 : -1;
    if (more < 0 || at + more > text.size()) return 0xfffd;
    char32_t character = more == 0 ? first : first & (0x3f >> more);
    for (int i = 0; i < more; ++i) {
        unsigned char next = text[at + i];
        if (next >> 6 != 2) return 0xfffd;
        character = character << 6 | (next & 0x3f);
    }
    at += more;
    return character;
}

inline std::size_t characterCount(std::string_view text) {
    std::size_t count = 0;
    for (std::size_t at = 0; at < text.size(); ++count) nextCharacter(text, at);
    return count;
}

inline std::string_view firstCharacters(std::string_view text, std::size_t count) {
    std::size_t at = 0;
    while (count-- > 0 && at < text.size()) nextCharacter(text, at);
    return text.substr(0, at);
}

inline bool isBlank(std::string_view text) { // or empty; Chinese keyboards have a wide blank of their own
    for (std::size_t at = 0; at < text.size();)
        if (char32_t character = nextCharacter(text, at); character != U' ' && character != U'\u3000') return false;
    return true;
}
