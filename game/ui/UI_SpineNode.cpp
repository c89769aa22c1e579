/*
 * Pairs a loaded figure with a row of pooled stars, of which only the difference is spawned or
 * given back.
 */
#include "game/ui/UI_SpineNode.h"

COMPONENT(UI_SpineNode)

void UI_SpineNode::init(std::string_view spineName, int starCount) {
    spinLoader->Load(spineName);
    SetStars(starCount);
}

void UI_SpineNode::SetStars(int count) {
    auto& stars = starPanel->children();
    while (static_cast<int>(stars.size()) > count) PoolHelper::QuickDespawn(PoolType::UI, stars.back().get());
    // A failed spawn ends the loop, which could otherwise never reach count.
    while (static_cast<int>(stars.size()) < count && PoolHelper::QuickSpawn(PoolType::UI, "Star", starPanel)) {
    }
    // Centres the row with 18 between neighbours: three stars stand at -18, 0 and 18.
    for (std::size_t i = 0; i < stars.size(); ++i)
        stars[i]->setPosition({18 * static_cast<float>(i) - 9 * static_cast<float>(stars.size()) + 9, 0, 0});
}

void UI_SpineNode::reset() {
    SetStars(0);
    spinLoader->reset();
}
