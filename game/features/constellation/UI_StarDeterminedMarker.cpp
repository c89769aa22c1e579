/*
 * Ties the marker to a star, picks its picture by the star's chip rate and fades it in from
 * nothing.
 */
#include "game/features/constellation/UI_StarDeterminedMarker.h"

#include "engine/anim/Tween.h"

#include <fmt/format.h>

COMPONENT(UI_StarDeterminedMarker)

void UI_StarDeterminedMarker::show(UI_ConstellationStarNode& star) {
    followTarget->target = &star.object();
    followTarget->follow();
    markerSprite->setSprite("sky", fmt::format("chip_mark_{}", star.starData()->reward_chip_rate));
    markerSprite->setAlpha(0);
    fadeTo(*markerSprite, 1, 0.2f);
}
