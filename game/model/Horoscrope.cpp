#include "game/model/Horoscrope.h"

#include <array>

namespace {
struct Sign {
    std::string_view nameKey, sprite;
};
constexpr std::array<Sign, 13> signs{{{},
                                      {"[[common_aries]]", "Horoscope_Aries"},
                                      {"[[common_taurus]]", "Horoscope_Taurus"},
                                      {"[[common_gemini]]", "Horoscope_Gemini"},
                                      {"[[common_cancer]]", "Horoscope_Cancer"},
                                      {"[[common_leo]]", "Horoscope_Leo"},
                                      {"[[common_virgo]]", "Horoscope_Virgo"},
                                      {"[[common_libra]]", "Horoscope_Libra"},
                                      {"[[common_scorpio]]", "Horoscope_Scorpio"},
                                      {"[[common_sagittarius]]", "Horoscope_Sagittarius"},
                                      {"[[common_capricornus]]", "Horoscope_Capricorn"},
                                      {"[[common_aquarius]]", "Horoscope_Aquarius"},
                                      {"[[common_pisces]]", "Horoscope_Pisces"}}};

const Sign& signOf(Horoscrope::HoroscropeType type) {
    return signs[enumFromCode<Horoscrope::HoroscropeType>(static_cast<int>(type)) ? static_cast<std::size_t>(type) : 0];
}
} // namespace

std::string_view Horoscrope::nameKey() const {
    return signOf(type).nameKey;
}

std::string_view Horoscrope::getHoroscropeSpriteName() const {
    return signOf(type).sprite;
}
