#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/ProgressBar.h"
#include "engine/ui/Sprite.h"
#include "game/features/roster/ItemPage.h"
#include "game/rewards/ChipSummon.h"

// The chips of one hero, and how many it takes to call him
struct UI_ChipIconNode : Component {
    void init(const UserItem& chips, int qty, int qtyNeeded);

    Ref<Sprite> iconSprite;
    Ref<ProgressBar> progress;
    Ref<Label> infoLabel, qtyNeededLabel;
    Ref<Object> ready, redIcon;
    FIELDS(UI_ChipIconNode, NoFields, iconSprite, progress, infoLabel, qtyNeededLabel, ready, redIcon)
};

// The page of the chips: a tap shows their hero, who can be called there.
class HeroChipInventoryController : public ItemPage {
protected:
    std::vector<UserItemPtr> stacks() const override;
    void add(const UserItemPtr& stack, int qty) override;

private:
    void open(int itemId); // nothing if no chips are left
    Routine summon(ChipOffer offer);
};
