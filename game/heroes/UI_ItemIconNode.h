#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/model/UserItem.h"

// A thing in a list: its picture, its name, how many. Held, it says what it is good for.
class UI_ItemIconNode : public Component {
public:
    void init(ItemPtr item, int qty);

    Ref<Sprite> iconSprite, frameSprite, bgSprite;
    Ref<Label> nameLabel, infoLabel;
    FIELDS(UI_ItemIconNode, NoFields, iconSprite, frameSprite, bgSprite, nameLabel, infoLabel)

protected:
    void onCreated() override;

private:
    ItemPtr _item;
};
