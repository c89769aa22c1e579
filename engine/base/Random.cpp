/*
 * Draws seeds from the system's random device, and saves the state as a signed integer with the
 * same bits.
 */
#include "engine/base/Random.h"

#include <random>

std::uint64_t Random::newSeed() {
    static thread_local std::random_device device;
    return std::uint64_t(device()) << 32 | device();
}

Value Random::toValue() const {
    return static_cast<std::int64_t>(_state);
}

void Random::fromValue(const Value& saved) {
    // A value of another type leaves the state as it was.
    if (auto* state = saved.if_int64()) _state = static_cast<std::uint64_t>(*state);
}
