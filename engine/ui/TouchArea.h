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
    virtual void onDragStart() {}
    virtual void onDrag(glm::vec2) {}
    virtual void onDragEnd() {}

private:
    friend class Input;
    bool waitsForLongPress() const { return !longPresses.empty() && (!holdable || holdable()); }
    glm::vec2 _boxCentre{0}, _boxSize{0};
    bool _touchable = true;
    RoutineHandle _longPress;
};
