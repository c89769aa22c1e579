/*
 * Steps the mark one cell and widens its reach backwards after a right-angled turn: right, then
 * front, widens left.
 */
#include "game/battle/board/Indicator.h"

void Indicator::move(Direction direction) {
    coordinate = coordinate + direction.vector();
    bool turned = _lastDir != Direction() && direction != _lastDir && direction != -_lastDir;
    _wideSide = turned ? -_lastDir : Direction();
    _lastDir = direction;
}
