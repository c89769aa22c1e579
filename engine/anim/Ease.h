/*
 * Names the easing curves and declares the function that applies one.
 */
#pragma once
#include "engine/data/Fields.h"

// Each family must stay in the order In, Out, InOut, because power subtracts the members' values.
enum class Ease {
    Linear,
    InSine,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InQuint,
    OutQuint,
    InOutQuint,
    InBack,
    OutBack,
    OutElastic
};
ENUMERATORS(Ease, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic,
            InQuint, OutQuint, InOutQuint, InBack, OutBack, OutElastic)

float eased(Ease ease, float part); // both from 0 to 1
