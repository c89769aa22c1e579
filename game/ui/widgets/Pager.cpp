#include "game/ui/widgets/Pager.h"

#include "engine/ui/EndlessWrap.h"

COMPONENT(Pager)

void Pager::show(int first) {
    uiGrid->Reposition();
    if (auto* ring = uiGrid->object().component<EndlessWrap>()) ring->resort();
    if (pageControl) pageControl->setTotalPage(count());
    scrollView->dragStarts.set([this] {
        if (arrows >= Arrows::Released) showArrows(false);
    });
    centerOnChild->onCenter.set([this](Object*) { showPage(); });
    centerOnChild->onFinished.set([this] {
        _turning = false;
        showArrows();
    });
    _page = -1;
    _turning = false;
    centerOnChild->CenterOn(uiGrid->GetChild(first), false);
    showArrows();
}

void Pager::turn(int way) {
    auto* next = uiGrid->GetChild(page() + way);
    if (!next || (turnsOnce && _turning)) return;
    _turning = true;
    centerOnChild->CenterOn(next);
}

void Pager::showPage() {
    int now = page();
    if (pageControl) pageControl->SetCurrentPage(now);
    if (arrows != Arrows::Resting) showArrows();
    if (std::exchange(_page, now) != now) changed();
}

void Pager::showArrows(bool may) {
    auto show = [&](Object* arrow, int way) {
        bool leads = arrows == Arrows::Always ? count() > 1 : uiGrid->GetChild(page() + way) != nullptr;
        if (arrow) arrow->setActive(may && leads);
    };
    show(leftArrow, -1);
    show(rightArrow, 1);
}
