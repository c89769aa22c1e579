#include "game/battle/data/Traps.h"

#include "engine/base/Log.h"
#include "engine/data/Records.h"

#include <boost/json/parse.hpp>

void ZoneTrap::parse() {
    trap_type = enumFromCode<TrapType>(type).value_or(TrapType::None);
    if (extra.empty()) return;
    boost::system::error_code wrong;
    Value parsed = boost::json::parse(extra, wrong);
    if (auto* arguments = parsed.if_object())
        extraDict = *arguments;
    else
        logError("The arguments of zone trap {} are no object", zone_trap_id);
}

TrapTriggeredEffect::TrapTriggeredEffect(const ZoneTrap& trap, IntVector2 diceCoor, const DiceFaces& faces)
    : type(trap.trap_type),
      diceCoor(diceCoor),
      originalElement(faces) {
    if (auto* value = trap.extraDict.if_contains("turn")) fromValue(*value, turn);
    if (auto* value = trap.extraDict.if_contains("hp_reduce")) fromValue(*value, hp_reduce);
    duration = turn;
}
