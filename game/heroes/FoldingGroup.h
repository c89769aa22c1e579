#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/Panel.h"
#include "game/ui/widgets/UIBetterGrid.h"

// Cells under a title bar that folds them away. Groups stand below each other in a Table.
class FoldingGroup : public Component {
public:
    void AddIconNode(Object& icon); // lays out by itself
    void Reposition();
    void ToggleTitleBar(bool active); // without one the group is open and never cut off
    void RepositionVariableHeight();  // the title bar's tap
    bool expand() const { return _expand; }

    static constexpr float foldedHeight = 56, foldTime = 0.2f;

    Ref<Panel> mPanel; // cuts off what is folded
    Ref<Object> titleBar;
    Ref<Label> titleLabel;
    Ref<UIBetterGrid> uiGrid;
    FIELDS(FoldingGroup, NoFields, mPanel, titleBar, titleLabel, uiGrid)
    OPERATIONS(FoldingGroup, NoOperations, RepositionVariableHeight)

private:
    Rect content() const;
    void setHeight(float height);

    bool _expand = true;
    float _height = 0;
};
