#include "game/features/constellation/UI_ConstellationStarNode.h"

#include "engine/anim/Tween.h"
#include "engine/base/Random.h"
#include "engine/scene/World.h"

COMPONENT(UI_ConstellationStarNode)

void UI_ConstellationStarNode::init(StarDataPtr star) {
    _star = std::move(star);
    std::size_t look = _star->rate == 2 || _star->rate == 3 ? static_cast<std::size_t>(_star->rate) - 1 : 0;
    for (std::size_t i = 0; i < starList.size(); ++i) starList[i]->setActive(i == look);
    if (!runsRoutine("twinkle")) start(twinkle(), "twinkle");
}

// Now and then one lights up, so that the sky lives and yet is hardly ever drawn anew.
Routine UI_ConstellationStarNode::twinkle() {
    Random chance;
    for (;;) {
        co_await seconds(1 + 7 * chance.unit());
        for (auto& look : starList)
            if (look->activeSelf())
                co_await sequence().append(scaleTo(*look, 1.22f, 0.22f)).append(scaleTo(*look, 1, 0.4f));
    }
}
