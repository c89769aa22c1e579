#pragma once
#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "game/heroes/UI_StoneRequireIconNode.h"
#include "game/model/Price.h"

// What growing costs: a row of things, each with how many the player has and how many it takes, and the coins. What is
// lacking pulses in red; a thing of which none is needed is pale.
//
//     needs->show(price);
//     button->setTouchable(price.affordable());
class RequiredItems : public Component {
public:
    void show(const Price& price);
    UI_StoneRequireIconNode* iconOf(int itemId) const; // none for what isn't needed

    Ref<Grid> items;
    OptionalRef<Label> coinValueLabel;
    FIELDS(RequiredItems, NoFields, items, coinValueLabel)

private:
    std::vector<Ref<UI_StoneRequireIconNode>> _icons;
};
