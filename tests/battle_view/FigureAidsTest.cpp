/*
 * Checks two pooled helpers of an animated figure: one keeps its points on the bones, the other
 * spawns objects when the animation sends its events.
 */
#include "game/battle/view/units/FigureAids.h"
#include "engine/assets/AssetLoader.h"
#include "engine/scene/World.h"
#include "game/ui/PoolHelper.h"

#include <gtest/gtest.h>

TEST(FigureAids, FollowBonesAndAnswerEvents) {
    World world;
    installAssets(world, *Bundle::open(PACKED_CONTENT "/builtin.bundle"));
    installAssets(world, *Bundle::open(PACKED_CONTENT "/bundles/figures.bundle"));
    auto& figure = world.root().addChild("Figure").add<SkeletonAnimation>();
    figure.setSkeleton(world.service<Skeletons>().find("enemy_1-spine"));
    auto& bones = PoolHelper::Spawn<BoneChecker>(PoolType::InGame, "BoneChecker", &world.root());
    bones.init(figure);
    world.step();
    EXPECT_EQ(bones.hitPoint->object().worldPosition(), figure.bonePosition("Hitpoint"));
    // Not every skeleton needs this bone; the emitter is active exactly when the figure has it.
    EXPECT_EQ(bones.emitter->object().activeSelf(), figure.hasBone("Emitter000"));

    auto& sparks = PoolHelper::Spawn<TarvelAnimationEventReceiver>(PoolType::InGame, "TravelSparks", &world.root());
    auto animation = figure.setAnimation("idle00", true);
    sparks.listenTo(*animation);
    // The event's number picks the place: two of 03 leave two children at index 3, and "hit"
    // leaves none at 0.
    animation->events("GfxHelper03");
    animation->events("GfxHelper03");
    animation->events("hit");
    EXPECT_EQ(sparks.gfxHelper[3]->children().size(), 2u);
    EXPECT_EQ(sparks.gfxHelper[0]->children().size(), 0u);
    // Held on its own, to see that despawning the owner also clears what it had spawned.
    Ref<Object> place = sparks.gfxHelper[3];
    PoolHelper::QuickDespawn(PoolType::InGame, &sparks.object());
    EXPECT_EQ(place->children().size(), 0u);
}
