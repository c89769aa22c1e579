#pragma once
#include "engine/ui/ScrollView.h"

// Snaps the scroll view above it so that one of the cells on its object sits in the centre: the nearest one when a drag
// ends, or, with a page threshold, the next one after a flick.
class UIBetterCenterOnChild : public Component {
public:
    void Recenter();
    void CenterOn(Object* target, bool animated = true);
    Object* centeredObject() const { return _centered; }

    float springStrength = 8;
    float nextPageThreshold = 0; // the drag, in units, that turns a page; 0: none does
    bool startAnimated = true;   // off: the first centring jumps
    Signal<Object*> onCenter;    // as soon as it is decided; none when the target is gone
    Signal<> onFinished;         // when the view has come to rest there
    FIELDS(UIBetterCenterOnChild, NoFields, springStrength, nextPageThreshold, startAnimated)

protected:
    void onEnabled() override;
    void onDisabled() override;
    void onStart() override;

private:
    Object* nearest(float ahead) const;    // to where the view's centre will be, so many seconds ahead
    Object* neighbour(Object& cell) const; // that a flick asks for
    glm::vec2 fromCentre(const Object& cell) const;

    Ref<ScrollView> _view;
    Ref<Object> _centered;
    bool _first = true;
};
