/*
 * Works out a player's energy or power at a given time from the last stored step, without changing
 * the user.
 */
#include "game/model/Energy.h"

#include "game/model/LocalSettingData.h"

namespace {
EnergyRefill refilled(EnergyRefill refill, int most, const LocalSettingData& settings, std::int64_t now) {
    std::int64_t period = settings.autoRefillTime;
    // Without a positive period and amount nothing comes back, and the loop below might not end.
    if (period <= 0 || settings.autoRefillAmount <= 0) return refill;
    while (refill.energy < most) {
        // With a period of 300, a last step at 1000 and now 1700, two steps move it to 1600 and
        // 200 seconds remain.
        refill.remaining = refill.energy_refill_ts + period - now;
        if (refill.remaining > 0) break;
        refill.energy += settings.autoRefillAmount; // the last step may pass the maximum
        refill.energy_refill_ts += period;
    }
    if (refill.energy >= most || refill.remaining == period) refill.remaining = 0; // a whole period shows 0:00
    return refill;
}
} // namespace

EnergyRefill refilledEnergy(const User& user, const LocalSettingData& settings, std::int64_t now) {
    return refilled({user.energy, user.energy_refill_ts, 0}, user.max_energy, settings, now);
}
EnergyRefill refilledPower(const User& user, const LocalSettingData& settings, std::int64_t now) {
    return refilled({user.power, user.power_refill_ts, 0}, user.max_power, settings, now);
}
