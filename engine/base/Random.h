#pragma once
#include <cstdint>
#include <random>

// A source of chance that can be seeded, so that what was drawn from it can be repeated.
class Random {
public:
    explicit Random(std::uint64_t seed = std::random_device{}()) { this->seed(seed); }
    void seed(std::uint64_t seed) { _engine.seed(seed); }

    int below(int count) { return std::uniform_int_distribution<int>(0, count - 1)(_engine); } // 0 … count - 1
    float unit() { return std::uniform_real_distribution<float>(0, 1)(_engine); }              // 0 … 1
    template <class List> decltype(auto) pick(List&& list) { return list[below(static_cast<int>(list.size()))]; }
    std::mt19937_64& engine() { return _engine; } // for the algorithms of the standard library

private:
    std::mt19937_64 _engine;
};
