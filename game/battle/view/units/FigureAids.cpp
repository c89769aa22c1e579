/*
 * Ties bone marks to a figure's skeleton and turns named animation events into sparks with a
 * sound. Leftover effects go back to the pool when the figure does.
 */
#include "game/battle/view/units/FigureAids.h"

#include "game/battle/view/display/UIController.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/SoundZManager.h"

#include <fmt/format.h>

COMPONENT(BoneChecker)
COMPONENT(TarvelAnimationEventReceiver)

void BoneChecker::init(SkeletonAnimation& figure) {
    for (auto& mark : {root, ground, hitPoint, target, emitter}) mark->skeleton = &figure;
    emitter->object().setActive(figure.hasBone(emitter->bone)); // not every figure shoots
}

void TarvelAnimationEventReceiver::listenTo(TrackEntry& animation) {
    animation.events.add(this, [this](const std::string& event) {
        for (std::size_t i = 0; i < gfxHelper.size(); ++i)
            if (event == fmt::format("GfxHelper{:02}", i)) {
                if (auto* sparks = FXLManager::playGFX("GFX0100", gfxHelper[i])) sparks->setSortingOrder(fieldEffects);
                SoundZManager::Play("#sfx_020");
            }
    });
}

void TarvelAnimationEventReceiver::onDespawned() {
    for (auto& place : gfxHelper) PoolHelper::DespawnChildren(PoolType::FX, *place);
}
