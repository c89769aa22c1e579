/*
 * Writes the star power and the time to the next refill, worked out anew from user, settings and
 * clock every 0.2 seconds, so nothing is stored here.
 */
#include "game/features/constellation/UI_StarPower.h"

#include "engine/text/TextStore.h"
#include "game/core/DateTimeHelper.h"
#include "game/core/Texts.h"
#include "game/model/Energy.h"
#include "game/model/LocalSettingData.h"

#include <fmt/format.h>

COMPONENT(UI_StarPower)

Routine UI_StarPower::count() {
    for (;;) {
        auto user = User::current();
        auto refill = refilledPower(*user, *LocalSettingData::current(), DateTimeHelper::getCurrentTimeStamp());
        // Power above the maximum counts as full too.
        bool full = refill.energy >= user->max_power;
        powerLabel->setText(fmt::format("{}/{}", refill.energy, user->max_power));
        // Seconds are padded to two digits: 125 left gives 2:05.
        auto time = fmt::format("{}:{:02}", refill.remaining / 60, refill.remaining % 60);
        refillLabel->setText(full ? localised("[[star_power_full]]")
                                  : filled(localised("[[star_power_next]]"), {time}));
        co_await seconds(0.2);
    }
}
