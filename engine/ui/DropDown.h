#pragma once
#include "engine/data/Value.h"
#include "engine/ui/Label.h"
#include "engine/ui/TouchArea.h"

// One choice out of a list that a tap unfolds, below the widget or above it, where there is room. A tap elsewhere folds
// it up. Its rows are made from a template with a touch area and a label.
class DropDown : public TouchArea {
public:
    struct Item {
        std::string text;
        Value data;
    };
    const std::vector<Item>& items() const { return _items; }
    void add(std::string text, Value data = {}) { _items.push_back({std::move(text), std::move(data)}); }
    void clear() { _items.clear(), _chosen = -1; }

    int index() const { return _chosen; } // -1: none yet
    const Item* chosen() const { return _chosen < 0 ? nullptr : &_items[static_cast<std::size_t>(_chosen)]; }
    void choose(int index); // notifies like a tap
    bool isOpen() const { return list->object().activeSelf(); }
    void open();
    void close();

    Ref<Label> label; // says what is chosen
    Ref<Widget> list; // the ground of the unfolded rows
    Signal<> changed;
    FIELDS(DropDown, TouchArea, label, list, _row, _rowHeight)

protected:
    void onCreated() override { close(); }
    void onClick() override { isOpen() ? close() : open(); }
    void onFrame() override;
    void onDespawned() override;

private:
    std::vector<Item> _items;
    int _chosen = -1;
    std::string _row = "DropDownRow";
    float _rowHeight = 80;
};
