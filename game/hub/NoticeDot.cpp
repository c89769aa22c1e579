/*
 * Hides its object at first, then on each watched Notice shows it if a field named in counters
 * isn't 0.
 */
#include "game/hub/NoticeDot.h"

#include "game/core/InfoWatch.h"
#include "game/net/Notice.h"

COMPONENT(NoticeDot)

void NoticeDot::onCreated() {
    object().setActive(false);
    InfoController::GetInstance().watch<Notice>(this, [this](const Notice& notice) {
        bool waits = false;
        Notice::fields([&](std::string_view name, auto member) {
            // A hit stays set through later fields that are 0.
            waits |= notice.*member != 0 && std::ranges::find(counters, name) != counters.end();
        });
        object().setActive(waits);
    });
}
