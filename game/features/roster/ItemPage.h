#pragma once
#include "engine/ui/ScrollView.h"
#include "engine/ui/Toggle.h"
#include "game/model/UserItem.h"
#include "game/ui/widgets/UIBetterGrid.h"

// A page of the bag: the player's things of some types, which its toggles narrow by their subtypes.
class ItemPage : public Component {
public:
    void show(); // all of them, as the bag is now

    std::vector<Ref<Toggle>> ui_toggle;
    Ref<ScrollView> scrollView;
    Ref<UIBetterGrid> bGrid;
    Ref<Object> emptyLabel;
    std::vector<int> types, subtypes; // of the page; of each toggle
    bool lastTakesRest = false;       // the last toggle also stands for higher subtypes
    FIELDS(ItemPage, NoFields, ui_toggle, scrollView, bGrid, emptyLabel, types, subtypes, lastTakesRest)

protected:
    void onCreated() override;
    virtual std::vector<UserItemPtr> stacks() const; // in the order of the static table
    virtual void add(const UserItemPtr& stack, int qty);

private:
    bool passes(const Item& item) const;
    void fill();
};
