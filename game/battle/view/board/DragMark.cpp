/*
 * Turns the die under the finger into two rings and at most one emitting trail, which glows just
 * after this object has moved.
 */
#include "game/battle/view/board/DragMark.h"

#include "engine/scene/World.h"

COMPONENT(DragMark)

void DragMark::show(const Dice* held) {
    full->setActive(held);
    faint->setActive(!held);
    // Without a die the index is one past the end, so the loop below matches none and stops each
    // trail.
    std::size_t wanted = !held                               ? tails.size()
                         : held->getNumOfElementOfDice() > 1 ? tails.size() - 1
                                                             : static_cast<std::size_t>(held->diceTopFaceElementType());
    constexpr double shortly = 0.15; // else the glow would hide the sign of a die that rests
    double now = world().clock.unscaled();
    if (std::exchange(_place, object().worldPosition()) != object().worldPosition()) _moved = now;
    for (std::size_t i = 0; i < tails.size(); ++i) tails[i]->setEmitting(i == wanted && now - _moved < shortly);
}

void DragMark::hide() {
    full->setActive(false);
    faint->setActive(false);
    for (auto& tail : tails) tail->setEmitting(false);
}
