/*
 * Lays out a group of cells and opens or folds it by moving the lower edge of a clipping panel.
 * Every change of height goes through setHeight(), which also makes the surrounding Table move the
 * groups below.
 */
#include "game/heroes/FoldingGroup.h"

#include "engine/anim/Tween.h"
#include "engine/scene/World.h"
#include "engine/ui/Grid.h"
#include "game/ui/WidgetHelper.h"

COMPONENT(FoldingGroup)

void FoldingGroup::AddIconNode(Object& icon) {
    WidgetHelper::AddChild(&uiGrid->object(), &icon);
    uiGrid->RepositionNextFrame();
}

Rect FoldingGroup::content() const {
    mPanel->setClips(false); // all of it, not only what shows
    Rect area = areaBelow(object(), object(), false).value_or(Rect());
    mPanel->setClips(titleBar->activeSelf());
    return area;
}

void FoldingGroup::setHeight(float height) {
    _height = height;
    // The area is given by its centre, so half the height down keeps the top edge at 0: a height
    // of 56 is centred at -28.
    mPanel->setClipArea({0, -height / 2}, {content().size().x, height});
    if (auto* table = object().componentAbove<Table>()) table->reposition();
}

void FoldingGroup::Reposition() {
    uiGrid->Reposition();
    setHeight(_expand ? content().size().y : foldedHeight);
}

void FoldingGroup::ToggleTitleBar(bool active) {
    if (active == titleBar->activeSelf()) return;
    titleBar->setActive(active);
    // A fold still running would go on overwriting the height set here.
    world().service<Tweens>().stop(this);
    _expand = true;
    Reposition();
}

void FoldingGroup::RepositionVariableHeight() {
    _expand = !_expand;
    world().service<Tweens>().stop(this);
    float to = _expand ? content().size().y : foldedHeight;
    // Starts from the present height, so a tap in mid-fold turns back from there.
    change<float>([this] { return _height; }, [this](float height) { setHeight(height); }, to, foldTime)
        .id(this)
        .target(object());
}
