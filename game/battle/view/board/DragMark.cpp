#include "game/battle/view/board/DragMark.h"

COMPONENT(DragMark)

void DragMark::show(const Dice* held) {
    full->setActive(held);
    faint->setActive(!held);
    std::size_t wanted = !held                               ? tails.size()
                         : held->getNumOfElementOfDice() > 1 ? tails.size() - 1
                                                             : static_cast<std::size_t>(held->diceTopFaceElementType());
    for (std::size_t i = 0; i < tails.size(); ++i) tails[i]->setEmitting(i == wanted);
}

void DragMark::hide() {
    full->setActive(false);
    faint->setActive(false);
    for (auto& tail : tails) tail->setEmitting(false);
}
