/*
 * Centres one page of a grid and keeps dots and arrows in step with it. show() lays out the cells
 * before it centres one; onCenter then leads to showPage(), which updates both and only then tells
 * listeners through turned.
 */
#include "game/ui/widgets/Pager.h"

#include "engine/ui/EndlessWrap.h"

COMPONENT(Pager)

void Pager::show(int first) {
    uiGrid->Reposition();
    if (auto* ring = uiGrid->object().component<EndlessWrap>()) ring->resort();
    if (pageControl) pageControl->setTotalPage(count());
    scrollView->dragStarts.set([this] { showArrows(false); });
    centerOnChild->onCenter.set([this](Object*) { showPage(); });
    stopRoutine("turning");
    centerOnChild->CenterOn(uiGrid->GetChild(first), false);
}

void Pager::turn(int way) {
    auto* next = uiGrid->GetChild(page() + way);
    if (!next || runsRoutine("turning")) return;
    centerOnChild->CenterOn(next);
    // An empty routine that serves as a lock: turn() ignores calls for 0.4 seconds.
    start(after(0.4, [] {}), "turning"); // then it all but stands, long before its last pixel does
}

void Pager::showPage() {
    if (pageControl) pageControl->SetCurrentPage(page());
    showArrows(true);
    turned();
}

void Pager::showArrows(bool may) {
    auto show = [&](Object* arrow, int way) {
        if (arrow) arrow->setActive(may && uiGrid->GetChild(page() + way));
    };
    show(leftArrow, -1);
    show(rightArrow, 1);
}
