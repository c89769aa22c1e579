#pragma once
#include "engine/data/Fields.h"

#include <string_view>

// A zodiac sign
struct Horoscrope {
    enum class HoroscropeType {
        Aries = 1,
        Taurus,
        Gemini,
        Cancer,
        Leo,
        Virgo,
        Libra,
        Scorpio,
        Sagittarius,
        Capricornus,
        Aquarius,
        Pisces
    };
    HoroscropeType type{}; // a code outside the list has no name and no sprite
    FIELDS(Horoscrope, NoFields, type)

    Horoscrope() = default;
    explicit Horoscrope(int code) : type(static_cast<HoroscropeType>(code)) {}
    std::string_view nameKey() const; // of its localised name
    std::string_view getHoroscropeSpriteName() const;
};
ENUMERATORS(Horoscrope::HoroscropeType, Aries, Taurus, Gemini, Cancer, Leo, Virgo, Libra, Scorpio, Sagittarius,
            Capricornus, Aquarius, Pisces)
