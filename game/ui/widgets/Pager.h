#pragma once
#include "engine/ui/ScrollView.h"
#include "game/ui/widgets/GridRows.h"
#include "game/ui/widgets/UIBetterCenterOnChild.h"
#include "game/ui/widgets/UIBetterGrid.h"
#include "game/ui/widgets/UI_PageControl.h"

// Pages beside each other that drags and arrows turn, with a dot for each. They are the cells of its grid. An arrow
// shows where another page lies. Templates: `Pager`, or `PageStrip` for those who have no dots or no arrows.
//
//     pager->show<UI_TeamEditNode>("UI_TeamEditNode", teams, [](auto& page, auto& team) { page.init(*team); });
class Pager : public Component {
public:
    template <class Page, class Records, class Show>
    void show(std::string_view templateName, const Records& records, Show showRecord, int first = 0) {
        fillRows<Page>(*uiGrid, templateName, records, std::move(showRecord));
        show(first);
    }
    void show(int first); // after pages came or went
    void turn(int way);   // by so many pages, unless one turns already
    Object* shown() const { return centerOnChild->centeredObject(); }
    int page() const { return uiGrid->GetIndex(shown()); } // -1 for none
    int count() const { return static_cast<int>(uiGrid->object().children().size()); }
    Signal<> turned; // a page has been chosen

    Ref<ScrollView> scrollView;
    Ref<UIBetterGrid> uiGrid;
    Ref<UIBetterCenterOnChild> centerOnChild;
    OptionalRef<UI_PageControl> pageControl;
    OptionalRef<Object> leftArrow, rightArrow;
    FIELDS(Pager, NoFields, scrollView, uiGrid, centerOnChild, pageControl, leftArrow, rightArrow)
    OPERATIONS(Pager, NoOperations, turn)

private:
    void showPage();
    void showArrows(bool may);
};
