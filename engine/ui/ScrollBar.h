#pragma once
#include "engine/ui/ScrollView.h"

// Shows how far a list is scrolled and how much of it shows; a finger on it scrolls the list. It hides when all fits.
class ScrollBar : public TouchArea {
public:
    void refresh();
    bool takesDrags() const override { return true; }

    OptionalRef<ScrollView> view; // none: the one beside the bar
    Ref<Widget> thumb;            // its pivot is in its centre
    FIELDS(ScrollBar, TouchArea, view, thumb, _vertical)

protected:
    void onEnabled() override;
    void onPress(bool pressed) override;
    void onDrag(glm::vec2 way) override;
    void onDragEnd(bool) override { view->settle(); }

private:
    bool _vertical = true;
};
