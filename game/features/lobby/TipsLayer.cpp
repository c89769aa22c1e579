/*
 * Shows all the hints once, when the screen is initialised.
 */
#include "game/features/lobby/TipsLayer.h"

COMPONENT(TipsLayer)
LOBBY_SCREEN(TipsLayer, {.background = BGTag::StageMap})

void TipsLayer::init(const LayerInfo&) {
    gameHints->showAll();
}
