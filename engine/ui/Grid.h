#pragma once
#include "engine/ui/Widget.h"

// Where so many cells lie, row by row or column by column; the pivot says which point of their block is the origin.
std::vector<glm::vec2> cellPlaces(int count, glm::vec2 cellSize, int perLine, bool vertical, glm::vec2 pivot);

// Places its children in cells, row by row; hidden ones close up.
class Grid : public Component {
public:
    void reposition();
    glm::vec2 cellSize{200, 200};
    int perLine = 0;       // 0: one endless line
    bool vertical = false; // column by column
    glm::vec2 pivot{0, 1}; // which point of the block lies at the origin
    FIELDS(Grid, NoFields, cellSize, perLine, vertical, pivot)

protected:
    void onStart() override { reposition(); }
};

// Stacks its children by what they measure.
class Table : public Component {
public:
    void reposition();
    float padding = 0;
    bool horizontal = false;
    FIELDS(Table, NoFields, padding, horizontal)

protected:
    void onStart() override { reposition(); }
};
