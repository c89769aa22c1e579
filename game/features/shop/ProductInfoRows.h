#pragma once
#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/model/ShopProduct.h"

// The rows of what a product holds

// What it is, and how long it runs
class UI_ShopProductInfoNode : public Component {
public:
    void init(const IProduct& product);

    Ref<Label> descLabel, periodLabel;
    Ref<Sprite> periodFrame;
    FIELDS(UI_ShopProductInfoNode, NoFields, descLabel, periodLabel, periodFrame)

private:
    void showPeriod(std::string_view key, std::int64_t seconds);
    Routine countDown(std::int64_t end, std::string key);
};

class UI_ShopHeroInfoNode : public Component {
public:
    void init(const HeroData& hero, int quantity, bool perDay);
    void init(const Item& chip, int quantity, bool perDay); // pieces of a hero

    Ref<Object> iconContainer, starContainer;
    Ref<Label> rarityLabel, descLabel, qtyLabel, rewardTypeLabel;
    FIELDS(UI_ShopHeroInfoNode, NoFields, iconContainer, starContainer, rarityLabel, descLabel, qtyLabel,
           rewardTypeLabel)
};

class UI_ShopItemInfoNode : public Component {
public:
    void init(std::string_view key, const Item* item, int quantity, bool perDay); // a key of rewards

    Ref<Sprite> iconSprite, atlasIconSprite;
    Ref<Label> descLabel, rewardTypeLabel;
    FIELDS(UI_ShopItemInfoNode, NoFields, iconSprite, atlasIconSprite, descLabel, rewardTypeLabel)
};

// All of it as pictures
void showRewards(Grid& grid, const IProduct& product);
