/*
 * Reads the JSON columns of the growth tables into plain numbers and maps.
 */
#include "game/model/HeroGrowth.h"

#include "game/core/JsonText.h"
#include "game/model/Entries.h"

void HeroLevelData::parse() {
    readOptional(parseJsonObject(extra), "hp", hp, "attack", atk);
}

void HeroSkillLevel::parse() {
    Dict entries = parseJsonObject(extra);
    readOptional(entries, "skill_countdown", skillCountdown);
    // The price lies one level deeper than the countdown, as in
    // {"skill_countdown":-1,"requirement":{"coin":500}}.
    readOptional(objectAt(entries, "requirement"), "coin", coin);
}

void HeroSwallowData::parse() {
    Dict entries = parseJsonObject(requirement);
    readOptional(entries, "coin", coinRequired, "swallow_require_group", swallowRequireGroupQty);
    // The items are nested under "item", beside the coins.
    itemRequirementDict = convertedMap(objectAt(entries, "item"));
}

void Level::parse() {
    extraDict = parseJsonObject(extra);
}
