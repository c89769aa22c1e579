#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/TouchArea.h"
#include "game/model/HeroData.h"
#include "game/model/MapData.h"
#include "game/ui/widgets/UIBetterGrid.h"

// What a stage may bring and who waits at its end, as small pictures. Held, each says what it is.

class UI_DropItemCell : public Component {
public:
    bool show(const ItemPtr& item); // false without a picture
    bool show(const HeroDataPtr& hero);

    Ref<Sprite> bgSprite, texture, frameSprite, heroTypeSprite;
    FIELDS(UI_DropItemCell, NoFields, bgSprite, texture, frameSprite, heroTypeSprite)
};

class UI_BossCell : public Component {
public:
    void show(int enemy_id);

    Ref<Sprite> bossTexture, bossIcon;
    FIELDS(UI_BossCell, NoFields, bossTexture, bossIcon)
};

// Fill a row of cells and say whether there are any.
bool showBosses(UIBetterGrid& grid, const MapData& map, bool butTheFirst = false);
bool showDrops(UIBetterGrid& grid, const MapData& map);
