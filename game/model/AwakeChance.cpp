/*
 * Looks up the starting chance in the settings, first by rarity and then by place; a gap at either
 * level leaves 0.
 */
#include "game/model/AwakeChance.h"

#include "game/model/Entries.h"
#include "game/model/LocalSettingData.h"

float AwakeChance::startOf(const HeroData& hero, int place) {
    float chance = 0;
    auto settings = LocalSettingData::current();
    auto& pool = settings->heroTalentAwakePoolDict;
    readOptional(objectAt(pool, std::to_string(hero.rarity)), std::to_string(place), chance);
    return chance;
}
