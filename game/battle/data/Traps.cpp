/*
 * Turns the textual arguments of a trap into typed ones and fills the effect it has when it goes
 * off. parse() has to come first, since the effect copies from its results.
 */
#include "game/battle/data/Traps.h"

#include "engine/base/Log.h"
#include "engine/data/Records.h"
#include "game/core/ObjectExtensions.h"

#include <boost/json/parse.hpp>

void ZoneTrap::parse() {
    trap_type = enumFromCode<TrapType>(type).value_or(TrapType::None);
    if (extra.empty()) return;
    // With an error code, malformed text gives a null value instead of an exception and ends in
    // the log message below.
    boost::system::error_code wrong;
    Value parsed = boost::json::parse(extra, wrong);
    auto* arguments = parsed.if_object();
    if (!arguments) return logError("The arguments of zone trap {} are no object", zone_trap_id);
    extraDict = *arguments;
    try { // numbers may come as texts
        if (auto* turn = extraDict.if_contains("turn")) *turn = ObjectExtensions::ToInt(*turn);
        if (auto* share = extraDict.if_contains("hp_reduce")) *share = ObjectExtensions::ToFloat(*share);
    } catch (const std::invalid_argument& wrong) {
        logError("The arguments of zone trap {}: {}", zone_trap_id, wrong.what());
    }
}

TrapTriggeredEffect::TrapTriggeredEffect(const ZoneTrap& trap, IntVector2 diceCoor, const DiceFaces& faces)
    : type(trap.trap_type),
      diceCoor(diceCoor),
      originalElement(faces) {
    if (auto* value = trap.extraDict.if_contains("turn")) fromValue(*value, turn);
    if (auto* value = trap.extraDict.if_contains("hp_reduce")) fromValue(*value, hp_reduce);
    // Must follow the reading of "turn": isNew() compares the two.
    duration = turn;
}
