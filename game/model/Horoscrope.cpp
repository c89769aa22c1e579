/*
 * Looks up the name key and sprite of a zodiac sign in one table. Both getters go through
 * signOf(), which sends unknown codes to an empty entry.
 */
#include "game/model/Horoscrope.h"

#include <array>

namespace {
struct Sign {
    std::string_view nameKey, sprite;
};
// The empty first entry lets the codes 1 to 12 serve as indexes, so the rows must keep the order
// of HoroscropeType.
constexpr std::array<Sign, 13> signs{{{},
                                      {"[[common_aries]]", "sign_aries"},
                                      {"[[common_taurus]]", "sign_taurus"},
                                      {"[[common_gemini]]", "sign_gemini"},
                                      {"[[common_cancer]]", "sign_cancer"},
                                      {"[[common_leo]]", "sign_leo"},
                                      {"[[common_virgo]]", "sign_virgo"},
                                      {"[[common_libra]]", "sign_libra"},
                                      {"[[common_scorpio]]", "sign_scorpio"},
                                      {"[[common_sagittarius]]", "sign_sagittarius"},
                                      {"[[common_capricornus]]", "sign_capricorn"},
                                      {"[[common_aquarius]]", "sign_aquarius"},
                                      {"[[common_pisces]]", "sign_pisces"}}};

const Sign& signOf(Horoscrope::HoroscropeType type) {
    // The type can hold a number without an enumerator, since it is cast from a plain int. 13 or
    // -1 would index outside the table, so they take entry 0.
    return signs[enumFromCode<Horoscrope::HoroscropeType>(static_cast<int>(type)) ? static_cast<std::size_t>(type) : 0];
}
} // namespace

std::string_view Horoscrope::nameKey() const {
    return signOf(type).nameKey;
}

std::string_view Horoscrope::getHoroscropeSpriteName() const {
    return signOf(type).sprite;
}
