#pragma once
#include "engine/data/Value.h"

#include <cstdint>
#include <iterator>

// A source of chance whose state is one number (splitmix64): the same draws on every device, and it can be saved in the
// middle of a game.
class Random {
public:
    explicit Random(std::uint64_t seed = newSeed()) : _state(seed) {}
    static std::uint64_t newSeed(); // another one each time

    using result_type = std::uint64_t; // for the algorithms of the standard library
    static constexpr result_type min() { return 0; }
    static constexpr result_type max() { return ~result_type(0); }
    result_type operator()() {
        std::uint64_t z = _state += 0x9E3779B97F4A7C15;
        z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9;
        z = (z ^ (z >> 27)) * 0x94D049BB133111EB;
        return z ^ (z >> 31);
    }

    int below(int count) { return static_cast<int>(((*this)() >> 32) * static_cast<std::uint64_t>(count) >> 32); }
    float unit() { return static_cast<float>((*this)() >> 40) * 0x1p-24f; } // from 0 up to, not including, 1
    template <class List> decltype(auto) pick(List&& list) { return list[below(static_cast<int>(std::size(list)))]; }

    Value toValue() const;
    void fromValue(const Value& saved);

private:
    std::uint64_t _state;
};
