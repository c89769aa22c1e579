#pragma once
#include "engine/base/Signal.h"
#include "engine/data/Vectors.h"
#include "engine/draw/Colour.h"
#include "engine/draw/Rect.h"
#include "engine/scene/ComponentType.h"
#include "engine/scene/Object.h"

#include <optional>

class Geometry;
class Panel;

// What holds an edge of a widget in place: a share of the other's size from its lower left corner, and so many units
// more.
struct Anchor {
    Ref<Object> target; // none: free
    float relative = 0, absolute = 0;
};
struct Anchors {
    Anchor left, right, bottom, top;
    bool any() const { return left.target || right.target || bottom.target || top.target; }
};

// Anything flat that a panel draws. Its place is its object's; the pivot says which point of its area lies there.
// Higher depths lie on top, and widgets of equal depth in the order of the tree.
class Widget : public Component {
public:
    int depth() const { return _depth; }
    void setDepth(int depth) { change(_depth, depth); }
    const Colour& colour() const { return _colour; }
    void setColour(const Colour& colour) { change(_colour, colour); }
    float alpha() const { return _colour.a; }
    void setAlpha(float alpha) { setColour({_colour.r, _colour.g, _colour.b, alpha}); }
    glm::vec2 size() const { return _size; }
    void setSize(glm::vec2 size);
    glm::vec2 pivot() const { return _pivot; } // 0, 0 the lower left corner, 1, 1 the upper right
    void setPivot(glm::vec2 pivot) { change(_pivot, pivot); }

    Rect area() const { return {-_pivot * _size, (glm::vec2(1) - _pivot) * _size}; } // in its object's space
    // Colours the widget and all below it, as a pressed or disabled button does. Alpha is handed down as well.
    void setTint(const Colour& tint) { change(_tint, tint); }
    Colour shownTint() const; // of all widgets above and its own, with their alpha; the panel's comes on top
    float shownAlpha() const { return shownTint().a; }
    Panel* panel() const { return _panel; }

    Signal<> sizeChanged;

    void setAnchors(Anchors anchors); // takes effect at once, and whenever the targets move
    void clearAnchors() { setAnchors({}); }
    const Anchors& anchors() const { return _anchors; }

    virtual void draw(Geometry& into) const = 0; // in world space
    void changed();                              // the panel's picture is stale

    FIELDS(Widget, NoFields, _depth, _colour, _size, _pivot)

protected:
    template <class T> void change(T& member, const std::type_identity_t<T>& value) {
        if (member == value) return;
        member = value;
        changed();
    }
    Colour shownColour() const { return Colour{_colour.r, _colour.g, _colour.b, 1} * shownTint(); }
    void onEnabled() override;
    void onDisabled() override;
    void onMovedInTree() override;
    void onAfterFrame() override; // only with anchors
    virtual void onResized() {}   // before anybody else hears of it

private:
    friend class Panel;
    void followAnchors();

    int _depth = 0;
    Colour _colour, _tint;
    glm::vec2 _size{100, 100}, _pivot{0.5f, 0.5f};
    Anchors _anchors;
    bool _following = false;
    Ref<Panel> _panel;
    Ref<Widget> _above; // the nearest widget above, whose alpha counts too
};

// The area that an object and all below it take up, in the space of another object; of a clipping panel that is the
// part that shows. Without the inactive ones it is what would show if the object were active itself.
std::optional<Rect> areaBelow(const Object& root, const Object& space, bool inactiveToo = true);
