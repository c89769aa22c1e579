/*
 * Names the kinds of mission theme, numbered from 0 in this order; a new kind belongs in both
 * lists.
 */
#pragma once
#include "engine/data/Fields.h"

enum class MissionThemeType {
    None,
    Normal,
    Weekly,
    Special,
    TimeLimit,
    Special_Locked,
    TimeLimit_Locked,
    WorldBoss,
    Tower,
    Newbie,
    Junior
};
ENUMERATORS(MissionThemeType, None, Normal, Weekly, Special, TimeLimit, Special_Locked, TimeLimit_Locked, WorldBoss,
            Tower, Newbie, Junior)
