/*
 * Does decimal arithmetic on 128-bit integers, each number being digits times a power of ten.
 * Floating values are first cut to their significant decimal digits, the operators then work on
 * whole digits, and the private constructor brings each result to at most 28 places or throws.
 * Converting to a wanted type comes last. Operands must come straight from the public
 * constructors, since a result of 28 digits is too long to be multiplied again.
 */
#include "game/model/Formula.h"

#include <algorithm>
#include <array>
#include <bit>
#include <charconv>
#include <cmath>
#include <cstdint>
#include <cstdlib>
#include <limits>
#include <utility>

namespace {
__extension__ using Digits = __int128;
constexpr int precision = 28; // significant digits, and digits after the point

// From 10^0 to 10^38, the largest power that a signed 128-bit integer holds.
constexpr auto powersOfTen = [] {
    std::array<Digits, 39> powers{1};
    for (std::size_t i = 1; i < powers.size(); ++i) powers[i] = powers[i - 1] * 10;
    return powers;
}();
// Negative exponents count as 0 and give 1; above 38 there is no entry.
constexpr Digits powerOfTen(int exponent) {
    return powersOfTen[static_cast<std::size_t>(std::max(exponent, 0))];
}
constexpr Digits largest = (Digits(1) << 96) - 1; // 79,228,162,514,264,337,593,543,950,335

constexpr Digits absolute(Digits digits) {
    return digits < 0 ? -digits : digits;
}

// Counts the powers that don't exceed the number: 999 has 3, 1000 has 4, and 0 has none.
int length(Digits digits) {
    return static_cast<int>(std::ranges::upper_bound(powersOfTen, absolute(digits)) - powersOfTen.begin());
}

// Drops so many digits at the end, halves to the even neighbour.
Digits withoutLast(Digits digits, int count) {
    if (count <= 0) return digits;
    // Even the largest 128-bit number is less than half of 10^39, so it rounds to 0.
    if (count > 38) return 0;
    Digits unit = powerOfTen(count), kept = digits / unit, rest = absolute(digits % unit), half = unit / 2;
    // 125 without its last digit is 12, 135 is 14.
    bool up = rest > half || (rest == half && kept % 2 != 0);
    return kept + (up ? (digits < 0 ? -1 : 1) : 0);
}

// The digits and the exponent of a floating number with so many significant digits
template <class T> std::pair<Digits, int> scientific(T value, int significant) {
    if (std::isnan(value)) throw FormulaError("not a number");
    if (std::isinf(value)) throw FormulaOverflow("infinite");
    // The quick route covers common sizes with integers alone. Its lower bound keeps the scaled
    // mantissa within 128 bits: at 1e-6 with 15 digits it is multiplied by 10^20. Zero and the
    // sizes outside go through text below.
    if (double size = std::abs(double{value}); 1e-6 <= size && size < static_cast<double>(powerOfTen(significant))) {
        if (size == std::floor(size)) return {static_cast<std::int64_t>(value), 0};
        int two = 0; // size = mantissa / 2^down, and 128 bits hold all that follows
        auto mantissa = static_cast<Digits>(std::ldexp(std::frexp(size, &two), 53));
        int down = 53 - two, up = std::max(0, significant - 1 - static_cast<int>(std::floor(std::log10(size))));
        // Half a unit is added before the shift, which rounds halves up. If nothing is left below
        // the shift, the value was exactly a half, and an odd result steps back by one.
        Digits rounded = mantissa * powerOfTen(up) + (Digits(1) << (down - 1)), digits = rounded >> down;
        if (digits % 2 != 0 && digits << down == rounded) --digits;         // halves to the even neighbour
        auto few = static_cast<std::int64_t>(value < 0 ? -digits : digits); // 1500 × 10^-3 is 15 × 10^-1
        // Takes off trailing zeros: 1.5f arrives as 1500000 × 10^-6 and leaves as 15 × 10^-1. The
        // digits can't be 0 here, or the loop would not end.
        for (auto [unit, zeros] : {std::pair(10'000, 4), {100, 2}, {10, 1}})
            for (; few % unit == 0; few /= unit) up -= zeros;
        return {few, -up};
    }
    char text[40]; // such as -1.234567e+05
    char* end = std::to_chars(text, std::end(text), value, std::chars_format::scientific, significant - 1).ptr;
    char* mark = std::find(text, end, 'e');
    Digits digits = 0;
    for (char* at = text; at != mark; ++at)
        if ('0' <= *at && *at <= '9') digits = digits * 10 + (*at - '0');
    int exponent = 0;
    // from_chars accepts no plus sign, so it is skipped.
    std::from_chars(mark + (mark[1] == '+' ? 2 : 1), end, exponent);
    // The point was ignored while reading, so the exponent drops by the digits behind it:
    // -1.234567e+05 is -1234567 × 10^-1.
    return {text[0] == '-' ? -digits : digits, exponent - (significant - 1)};
}
} // namespace

Decimal::Decimal(Digits digits, int exponent) : _digits(digits), _exponent(exponent) {
    // Such numbers already keep all the limits below, so most of the work is spared.
    constexpr Digits quick = powerOfTen(18);
    if (-quick < _digits && _digits < quick && _digits != 0 && -precision <= _exponent && _exponent <= 0) return;
    // Whichever limit is exceeded further decides, so that rounding happens once: 123 × 10^-30
    // loses two digits and becomes 1 × 10^-28.
    int surplus = std::max(length(_digits) - precision, -precision - _exponent);
    if (surplus > 0) {
        _digits = withoutLast(_digits, surplus);
        _exponent += surplus;
    }
    // Otherwise a zero with a large exponent would count as an overflow.
    if (_digits == 0) _exponent = 0;
    // 7 × 10^28 passes, 8 × 10^28 throws. The first test keeps the power within the table.
    if (_exponent > precision || (_exponent > 0 && absolute(_digits) > largest / powerOfTen(_exponent)))
        throw FormulaOverflow("beyond the range of decimals");
}

Decimal::Decimal(float value) {
    auto [digits, exponent] = scientific(value, 7);
    *this = Decimal(digits, exponent);
}

Decimal::Decimal(double value) {
    auto [digits, exponent] = scientific(value, 15);
    *this = Decimal(digits, exponent);
}

template <class T> T Decimal::to() const {
    if constexpr (std::is_integral_v<T>) {
        // Division cuts towards zero, so -1.5 gives -1. The range is checked in 128 bits, before
        // the cast could lose anything.
        Digits whole = _exponent < 0 ? _digits / powerOfTen(-_exponent) : _digits * powerOfTen(_exponent);
        if (whole < std::numeric_limits<T>::min() || whole > std::numeric_limits<T>::max())
            throw FormulaOverflow("beyond the range of the result");
        return static_cast<T>(whole);
    } else {
        constexpr Digits exact = Digits(1) << 53; // doubles hold such digits, and powers of ten up to 10^22
        // With both operands exact, the single division gives the nearest double: 15 / 10 is 1.5.
        if (-exact <= _digits && _digits <= exact && -22 <= _exponent && _exponent <= 0) {
            double value = static_cast<double>(_digits) / static_cast<double>(powerOfTen(-_exponent));
            // A float is rounded twice. Only what the first time brought halfway between two floats may go wrong.
            constexpr std::uint64_t halfway = 1 << 28, below = 2 * halfway - 1;
            if (std::is_same_v<T, double> || (std::bit_cast<std::uint64_t>(value) & below) != halfway)
                return static_cast<T>(value);
        }
        // The rest is written from the back as text such as -15e-1, and from_chars finds the
        // nearest value. Decimals lie between 10^-28 and 10^29 in size, or are 0, so a float can
        // hold their range.
        char text[64];
        char* at = std::end(text);
        auto put = [&](int number) {
            for (number = std::abs(number); number > 0; number /= 10) *--at = static_cast<char>('0' + number % 10);
        };
        char* end = at;
        put(_exponent);
        if (at == end) *--at = '0';
        if (_exponent < 0) *--at = '-';
        *--at = 'e';
        char* mark = at;
        for (Digits left = absolute(_digits); left > 0; left /= 10) *--at = static_cast<char>('0' + int(left % 10));
        if (at == mark) *--at = '0';
        if (_digits < 0) *--at = '-';
        T value = 0;
        std::from_chars(at, end, value);
        return value;
    }
}
// The template's body is only here, so another result type needs its own line.
template int Decimal::to() const;
template long long Decimal::to() const;
template float Decimal::to() const;
template double Decimal::to() const;

Decimal operator+(Decimal a, Decimal b) {
    // Both at one exponent, as small as 128 bits allow
    int top = std::max(length(a._digits) + a._exponent, length(b._digits) + b._exponent);
    // At most 37 digits for each operand leave room for the sum. For 1.5 + 1 the exponent is -1,
    // and 15 + 10 gives 25. What lies below the exponent is rounded off.
    int exponent = std::max(std::min(a._exponent, b._exponent), top - 37);
    auto at = [exponent](const Decimal& number) {
        int up = number._exponent - exponent;
        return number._digits == 0 ? 0 : up > 0 ? number._digits * powerOfTen(up) : withoutLast(number._digits, -up);
    };
    return {at(a) + at(b), exponent};
}

Decimal operator-(Decimal a, Decimal b) {
    b._digits = -b._digits;
    return a + b;
}

Decimal operator*(Decimal a, Decimal b) {
    // Two factors of 19 digits from a 64-bit integer just fit into 128 bits.
    return {a._digits * b._digits, a._exponent + b._exponent};
}

Decimal operator/(Decimal a, Decimal b) {
    if (b._digits == 0) throw FormulaError("division by zero");
    Digits divisor = absolute(b._digits), quotient = absolute(a._digits) / divisor,
           rest = absolute(a._digits) % divisor;
    int exponent = a._exponent - b._exponent;
    // Long division, one digit a round, until nothing is left or 28 digits stand. Leading zeros
    // don't count: 1 / 3 gives 28 threes with the exponent -28.
    for (; rest != 0 && length(quotient) < precision; --exponent) {
        rest *= 10;
        quotient = quotient * 10 + rest / divisor;
        rest %= divisor;
    }
    // The rest decides the last digit, again with halves to the even neighbour.
    if (rest * 2 > divisor || (rest * 2 == divisor && quotient % 2 != 0)) ++quotient;
    return {(a._digits < 0) != (b._digits < 0) ? -quotient : quotient, exponent};
}

// Computed in binary, not in decimals. A result that is no number or infinite throws only when it
// enters the next operation.
FormulaNumber<float> Pow(FormulaNumber<float> base, FormulaNumber<float> exponent) {
    return static_cast<float>(std::pow(double{base.value}, double{exponent.value}));
}
