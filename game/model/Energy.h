#pragma once
#include "game/model/User.h"

struct LocalSettingData;

// Energy comes back step by step while the player does something else. The server counts in the same way.
struct EnergyRefill {
    int energy = 0;
    std::int64_t energy_refill_ts = 0; // of the last step
    std::int64_t remaining = 0;        // seconds until the next; 0 if none is due
};
EnergyRefill refilledEnergy(const User& user, const LocalSettingData& settings, std::int64_t now);
EnergyRefill refilledPower(const User& user, const LocalSettingData& settings, std::int64_t now); // of the stars
