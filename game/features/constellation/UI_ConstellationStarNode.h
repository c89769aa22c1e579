#pragma once
#include "engine/scene/ComponentType.h"
#include "engine/scene/Object.h"
#include "game/model/StarData.h"

// A star on a sky, in the look of its grade
class UI_ConstellationStarNode : public Component {
public:
    void init(StarDataPtr star);
    const StarDataPtr& starData() const { return _star; }

    std::vector<Ref<Object>> starList; // looks: small, bright, great
    FIELDS(UI_ConstellationStarNode, NoFields, starList)

private:
    Routine twinkle();
    StarDataPtr _star;
};
