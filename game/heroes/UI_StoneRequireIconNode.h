#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/model/UserItem.h"

void showShort(Label& number, bool isShort); // a number that doesn't suffice pulses in red

// One thing that growing costs: how many the player has, and how many it takes
class UI_StoneRequireIconNode : public Component {
public:
    void init(ItemPtr item, int requireAmount);
    const ItemPtr& item() const { return _item; }
    bool enough() const { return _enough; }

    Ref<Sprite> stoneTexture, frameSprite, bgSprite;
    Ref<Object> numbers;
    Ref<Label> stoneRequireLabel, stoneCountValueLabel;
    FIELDS(UI_StoneRequireIconNode, NoFields, stoneTexture, frameSprite, bgSprite, numbers, stoneRequireLabel,
           stoneCountValueLabel)

private:
    ItemPtr _item;
    bool _enough = false;
};
