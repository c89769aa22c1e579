#pragma once
#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/battle/view/display/ShieldInfo.h"

// What an enemy's shields ask for, shown while a finger rests on them.
class ShieldInfoPopupController : public Component {
public:
    void show(const std::vector<ShieldInfo>& shields); // nothing closes it

    Ref<Sprite> bgSprite;
    Ref<Grid> grid;
    FIELDS(ShieldInfoPopupController, NoFields, bgSprite, grid)
};

class UI_ShieldInfo : public Component {
public:
    Ref<Sprite> infoSprite;
    Ref<Label> infoLabel;
    FIELDS(UI_ShieldInfo, NoFields, infoSprite, infoLabel)
};
