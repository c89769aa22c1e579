#pragma once
#include "engine/ui/Sprite.h"
#include "game/model/Reward.h"

// What a star holds. Until somebody has looked closer, a chip in the metal of its tier; then the thing itself.
class UI_StarChip : public Component {
public:
    void show(int reward_chip_rate, const Reward& reward);

    Ref<Sprite> unknownSprite, chipTexture;
    Ref<Object> starContainer;
    float starWidth = 36, starDistance = 18;
    FIELDS(UI_StarChip, NoFields, unknownSprite, chipTexture, starContainer, starWidth, starDistance)
};
