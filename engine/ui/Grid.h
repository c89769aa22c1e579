#pragma once
#include "engine/ui/Widget.h"

// Where so many cells lie, row by row or column by column; the pivot says which point among their centres
// is the origin.
std::vector<glm::vec2> cellPlaces(int count, glm::vec2 cellSize, int perLine, bool vertical, glm::vec2 pivot);

// Places its children in cells, row by row; hidden ones close up. It does so by itself, once in the frame in which
// children came, went or were switched.
class Grid : public Component {
public:
    void reposition();
    glm::vec2 cellSize{200, 200};
    int perLine = 0;       // 0: one endless line
    bool vertical = false; // column by column
    glm::vec2 pivot{0, 1}; // which point among the cells' centres lies at the origin
    FIELDS(Grid, NoFields, cellSize, perLine, vertical, pivot)

protected:
    void onStart() override { reposition(); }
    void onContentChanged(bool child) override {
        if (child) callAfterEachFrame();
    }
    void onAfterFrame() override { reposition(); }
};

// Stacks its children by what they measure, and anew in the frame in which something in them changed.
class Table : public Component {
public:
    void reposition();
    float padding = 0;
    bool horizontal = false;
    FIELDS(Table, NoFields, padding, horizontal)

protected:
    void onStart() override { reposition(); }
    void onContentChanged(bool) override { callAfterEachFrame(); }
    void onAfterFrame() override { reposition(); }
};
