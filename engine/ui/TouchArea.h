#pragma once
#include "engine/draw/Rect.h"
#include "engine/input/Input.h"
#include "engine/ui/Widget.h"

// A box that takes touches. It lies where the widget beside it is drawn; what is drawn on top is hit first.
class TouchArea : public Component {
public:
    virtual Rect box() const; // the widget's area unless it has a size of its own
    void setBox(glm::vec2 centre, glm::vec2 size) { _boxCentre = centre, _boxSize = size; }
    bool touchable() const { return _touchable; }
    virtual void setTouchable(bool touchable) { _touchable = touchable; }

    std::function<void()> authoredClick; // what the template binds; it stays when the area goes back to a pool
    Signal<> clicks;
    Signal<bool> presses; // true when a finger comes down, false when it leaves
    Signal<> dragStarts;
    Signal<glm::vec2> drags; // canvas units since the last one
    Signal<> dragEnds;
    Signal<> longPresses;           // after 0.5 s without a drag; the click is then off
    std::function<bool()> holdable; // none: always; false: there is nothing to see now, and a long press is a click

    void click();                              // as a tap would
    std::optional<glm::vec2> fingerAt() const; // in its object's space, while it is pressed
    virtual bool takesDrags() const;
    TouchArea* dragTarget(); // what a drag on it moves: itself, the list that it lies in, or nothing
    virtual glm::vec2 allowed(glm::vec2 way) const { return way; } // as much of a way as it can go
    virtual bool mayBeLeft() { return false; }                     // a finger may go off it, come back and click

    // A tap on a cover is no click for those who listen to all of them, only for its own handlers.
    bool cover = false;

    FIELDS(TouchArea, NoFields, _boxCentre, _boxSize, _touchable, cover)

    static constexpr double longPressTime = 0.5;

protected:
    void onEnabled() override;
    void onDisabled() override;
    void onDespawned() override;
    // What kinds of areas do themselves, before their handlers hear of it.
    virtual void onPress(bool) {}
    virtual void onClick() {}
    virtual bool onCaught() { return false; } // a finger comes down on it or its rows; true: it keeps that for itself
    // Also after a rest. What the finger had slipped before is no speed. Returns what is left of that to drag.
    virtual glm::vec2 onDragStart(glm::vec2 slipped) { return slipped; }
    virtual void onDrag(glm::vec2) {}
    virtual void onDragEnd(bool rested) { (void)rested; }
    bool _dragged = false; // by some finger, which may rest

private:
    friend class Input;
    bool waitsForLongPress() const { return active() && !longPresses.empty() && (!holdable || holdable()); }
    glm::vec2 _boxCentre{0}, _boxSize{0};
    bool _touchable = true;
};
