#include "game/model/Formula.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdlib>
#include <limits>
#include <utility>

namespace {
__extension__ using Digits = __int128;
constexpr int precision = 28; // significant digits, and digits after the point

constexpr Digits powerOfTen(int exponent) {
    Digits power = 1;
    while (exponent-- > 0) power *= 10;
    return power;
}
constexpr Digits largest = (Digits(1) << 96) - 1; // 79,228,162,514,264,337,593,543,950,335

constexpr Digits absolute(Digits digits) {
    return digits < 0 ? -digits : digits;
}

int length(Digits digits) {
    int count = 0;
    for (digits = absolute(digits); digits > 0; digits /= 10) ++count;
    return count;
}

// Drops so many digits at the end, halves to the even neighbour.
Digits withoutLast(Digits digits, int count) {
    if (count <= 0) return digits;
    if (count > 38) return 0;
    Digits unit = powerOfTen(count), kept = digits / unit, rest = absolute(digits % unit), half = unit / 2;
    bool up = rest > half || (rest == half && kept % 2 != 0);
    return kept + (up ? (digits < 0 ? -1 : 1) : 0);
}

// The digits and the exponent of a floating number with so many significant digits
template <class T> std::pair<Digits, int> scientific(T value, int significant) {
    if (std::isnan(value)) throw FormulaError("not a number");
    if (std::isinf(value)) throw FormulaOverflow("infinite");
    char text[40]; // such as -1.234567e+05
    char* end = std::to_chars(text, std::end(text), value, std::chars_format::scientific, significant - 1).ptr;
    char* mark = std::find(text, end, 'e');
    Digits digits = 0;
    for (char* at = text; at != mark; ++at)
        if ('0' <= *at && *at <= '9') digits = digits * 10 + (*at - '0');
    int exponent = 0;
    std::from_chars(mark + (mark[1] == '+' ? 2 : 1), end, exponent);
    return {text[0] == '-' ? -digits : digits, exponent - (significant - 1)};
}
} // namespace

Decimal::Decimal(Digits digits, int exponent) : _digits(digits), _exponent(exponent) {
    int surplus = std::max(length(_digits) - precision, -precision - _exponent);
    if (surplus > 0) {
        _digits = withoutLast(_digits, surplus);
        _exponent += surplus;
    }
    if (_digits == 0) _exponent = 0;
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
        Digits whole = _exponent < 0 ? _digits / powerOfTen(-_exponent) : _digits * powerOfTen(_exponent);
        if (whole < std::numeric_limits<T>::min() || whole > std::numeric_limits<T>::max())
            throw FormulaOverflow("beyond the range of the result");
        return static_cast<T>(whole);
    } else {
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
template int Decimal::to() const;
template long long Decimal::to() const;
template float Decimal::to() const;
template double Decimal::to() const;

Decimal operator+(Decimal a, Decimal b) {
    // Both at one exponent, as small as 128 bits allow
    int top = std::max(length(a._digits) + a._exponent, length(b._digits) + b._exponent);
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
    return {a._digits * b._digits, a._exponent + b._exponent};
}

Decimal operator/(Decimal a, Decimal b) {
    if (b._digits == 0) throw FormulaError("division by zero");
    Digits divisor = absolute(b._digits), quotient = absolute(a._digits) / divisor,
           rest = absolute(a._digits) % divisor;
    int exponent = a._exponent - b._exponent;
    for (; rest != 0 && length(quotient) < precision; --exponent) {
        rest *= 10;
        quotient = quotient * 10 + rest / divisor;
        rest %= divisor;
    }
    if (rest * 2 > divisor || (rest * 2 == divisor && quotient % 2 != 0)) ++quotient;
    return {(a._digits < 0) != (b._digits < 0) ? -quotient : quotient, exponent};
}

FormulaNumber<float> Pow(FormulaNumber<float> base, FormulaNumber<float> exponent) {
    return static_cast<float>(std::pow(double{base.value}, double{exponent.value}));
}
