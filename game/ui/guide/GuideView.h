#pragma once
#include "engine/input/Input.h"
#include "engine/ui/ScrollView.h"
#include "game/ui/guide/Guide.h"

// The finger and the cover on the screen; the game goes through Guide.
class GuideView : public Component {
public:
    void show(GuideMark mark, int taps);
    bool over() const { return _over; }
    bool followed() const { return _taps == 0; }

    Ref<Object> cover;
    Ref<Sprite> hole, ring, above, below, left, right;
    Ref<Tuto_Arrow> pointer;
    FIELDS(GuideView, NoFields, cover, pointer, hole, ring, above, below, left, right)

protected:
    void onAfterFrame() override;
    void onDisabled() override { release(); }

private:
    struct Target {
        TouchArea* area; // none for dice
        glm::vec2 finger;
        Rect hole;
    };
    std::optional<Target> target() const; // what can be touched now
    void slide(glm::vec2 shift);          // along the way
    Object* widget() const;               // that is meant, if it is there
    // Where the touch belongs: a drag begins at the way's start, a widget lies at its end.
    glm::vec2 aim() const { return _mark.widget.empty() ? _mark.finger.front() : _mark.finger.back(); }
    bool liesBelowPopup() const;
    bool mustWait() const; // something else comes first
    void point(const Target& target);
    void frame(Rect free);
    void darken(float darkness); // all but the thing
    void release();

    GuideMark _mark;
    Ref<TouchArea> _target;
    Ref<ScrollView> _list; // held still
    std::optional<InputLock> _backKey;
    double _missing = 0; // for so long
    int _taps = 1;       // still wanted
    float _darkness = 1;
    bool _shown = false, _over = false;
};
