#pragma once
#include "engine/ui/Panel.h"

// Lays out its children in cells, sorted as asked. In a scroll view it switches off the cells that lie more than one
// cell outside the window, so that long lists stay cheap; they keep their places.
class UIBetterGrid : public Component {
public:
    enum class Arrangement { Horizontal, Vertical, CellSnap }; // row by row, column by column, each to its nearest cell
    enum class Sorting { None, Alphabetic, Horizontal, Vertical, Custom };

    void Reposition();                         // after cells were added, removed or changed
    void RepositionNextFrame();                // any number of calls lay out once
    std::vector<Object*> GetChildList() const; // in the order of the layout, switched-off cells too
    Object* GetChild(int index) const;         // none past the end
    int GetIndex(const Object* child) const;   // -1 for others
    void AddChild(Object& cell);
    bool RemoveChild(Object& cell);               // closes its gap; the object stays here until its owner takes it away
    bool isCellVisible(const Object& cell) const; // or less than a cell away from the window

    Arrangement arrangement = Arrangement::Horizontal;
    Sorting sorting = Sorting::None;
    std::function<bool(const Object&, const Object&)> onCustomSort; // whether the first goes before the second
    glm::vec2 pivot{0, 1};                                          // which point among the centres lies at the origin
    int maxPerLine = 0;                                             // cells in a row or column; 0: any number
    float cellWidth = 200, cellHeight = 200;
    bool animateSmoothly = false; // cells glide to their places
    bool keepWithinPanel = false;
    bool cullContent = true;
    Signal<> onReposition;
    FIELDS(UIBetterGrid, NoFields, arrangement, sorting, pivot, maxPerLine, cellWidth, cellHeight, animateSmoothly,
           keepWithinPanel, cullContent)

protected:
    void onEnabled() override { watch(); }
    void onStart() override;
    void onFrame() override;

private:
    void layOut(const std::vector<Object*>& cells);
    void place(Object& cell, const glm::vec3& at) const;
    void watch();
    void cull();
    Rect windowWithMargin(const Panel& panel) const; // in the grid's space

    Ref<Object> _first, _last; // of the layout
    Ref<Panel> _watched;       // whose scrolling switches cells
};
ENUMERATORS(UIBetterGrid::Arrangement, Horizontal, Vertical, CellSnap)
ENUMERATORS(UIBetterGrid::Sorting, None, Alphabetic, Horizontal, Vertical, Custom)
