#pragma once
#include "engine/ui/ScrollView.h"
#include "game/ui/widgets/UIBetterCenterOnChild.h"
#include "game/ui/widgets/UIBetterGrid.h"
#include "game/ui/widgets/UI_PageControl.h"

// Pages beside each other that drags and arrows turn, with a dot for each. They are the cells of its grid. Templates:
// `Pager`, or `PageStrip` for those who have no dots or no arrows.
//
//     fillRows<UI_TeamEditNode>(*pager->uiGrid, "UI_TeamEditNode", teams, …);
//     pager->show(first);
class Pager : public Component {
public:
    // When there are arrows: always if there are several pages, else only towards a page, and then also while a finger
    // drags, or from when it lets go, or from when the page has come to rest.
    enum class Arrows { Always, Dragged, Released, Resting };

    void show(int first); // after pages came or went
    void turn(int way);   // by so many pages
    Object* shown() const { return centerOnChild->centeredObject(); }
    int page() const { return uiGrid->GetIndex(shown()); } // -1 for none
    int count() const { return static_cast<int>(uiGrid->object().children().size()); }
    Signal<> changed; // another page is shown

    Ref<ScrollView> scrollView;
    Ref<UIBetterGrid> uiGrid;
    Ref<UIBetterCenterOnChild> centerOnChild;
    OptionalRef<UI_PageControl> pageControl;
    OptionalRef<Object> leftArrow, rightArrow;
    Arrows arrows = Arrows::Released;
    bool turnsOnce = false; // arrows do nothing while a page turns
    FIELDS(Pager, NoFields, scrollView, uiGrid, centerOnChild, pageControl, leftArrow, rightArrow, arrows, turnsOnce)
    OPERATIONS(Pager, NoOperations, turn)

private:
    void showPage();
    void showArrows(bool may = true);
    int _page = -1;
    bool _turning = false;
};
ENUMERATORS(Pager::Arrows, Always, Dragged, Released, Resting)
