#pragma once
#include <stdexcept>
#include <type_traits>

// The server computes attributes and damage in decimal arithmetic, and the game must arrive at the same whole numbers.
// A formula written over FormulaNumbers follows its rules: an integer enters an operation exactly, a float with 7 and a
// double with 15 significant digits; the result is rounded to the wider of the two types before the next operation.
//
//     FormulaNumber<int> base = 100;
//     FormulaNumber<float> factor = 1.5f;
//     float result = (base * factor + FormulaNumber(1)).value;      // throws FormulaError or FormulaOverflow

struct FormulaError : std::domain_error { // a division by zero, or no number at all
    using domain_error::domain_error;
};
struct FormulaOverflow : FormulaError { // beyond the range of the arithmetic or of the wanted type
    using FormulaError::FormulaError;
};

// digits × 10^exponent
class Decimal {
public:
    explicit Decimal(int value) : Decimal(static_cast<long long>(value)) {}
    explicit Decimal(long long value) : _digits(value) {}
    explicit Decimal(float value);
    explicit Decimal(double value);
    template <class T> T to() const; // a fraction is cut off for an integer

    // The operands come from the types above, so they have at most 19 digits and a product fits.
    friend Decimal operator+(Decimal a, Decimal b);
    friend Decimal operator-(Decimal a, Decimal b);
    friend Decimal operator*(Decimal a, Decimal b);
    friend Decimal operator/(Decimal a, Decimal b); // to 28 significant digits

private:
    __extension__ using Digits = __int128;
    Decimal(Digits digits, int exponent);
    Digits _digits = 0;
    int _exponent = 0;
};

template <class T> struct FormulaNumber {
    T value{};
    FormulaNumber(T value) : value(value) {}
    template <class Other>
        requires(!std::is_same_v<Other, T>)
    explicit FormulaNumber(FormulaNumber<Other> other) : value(Decimal(other.value).template to<T>()) {}
};

// A double wins over a float, a float over an integer.
template <class A, class B>
using FormulaResult = FormulaNumber<std::conditional_t<
    std::is_same_v<A, double> || std::is_same_v<B, double>, double,
    std::conditional_t<std::is_same_v<A, float> || std::is_same_v<B, float>, float, std::common_type_t<A, B>>>>;

template <class A, class B> FormulaResult<A, B> operator+(FormulaNumber<A> a, FormulaNumber<B> b) {
    return (Decimal(a.value) + Decimal(b.value)).template to<decltype(FormulaResult<A, B>::value)>();
}
template <class A, class B> FormulaResult<A, B> operator-(FormulaNumber<A> a, FormulaNumber<B> b) {
    return (Decimal(a.value) - Decimal(b.value)).template to<decltype(FormulaResult<A, B>::value)>();
}
template <class A, class B> FormulaResult<A, B> operator*(FormulaNumber<A> a, FormulaNumber<B> b) {
    return (Decimal(a.value) * Decimal(b.value)).template to<decltype(FormulaResult<A, B>::value)>();
}
template <class A, class B> FormulaResult<A, B> operator/(FormulaNumber<A> a, FormulaNumber<B> b) {
    return (Decimal(a.value) / Decimal(b.value)).template to<decltype(FormulaResult<A, B>::value)>();
}

FormulaNumber<float> Pow(FormulaNumber<float> base, FormulaNumber<float> exponent);
