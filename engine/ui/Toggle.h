#pragma once
#include "engine/ui/TouchArea.h"

// On or off. Code that sets it notifies and switches its panel exactly like a tap. Of a group at most one is on.
class Toggle : public TouchArea {
public:
    bool value() const { return _value; }
    void set(bool value, bool notify = true);
    void setGroup(int group) { _group = group; }
    bool mayBeLeft() override { return true; }                    // it may be swiped
    void setMayBeNone(bool mayBeNone) { _mayBeNone = mayBeNone; } // a tap on the one that is on switches it off

    OptionalRef<Widget> mark;  // shown while on
    OptionalRef<Object> panel; // active while on
    Signal<> changed;
    static Toggle* changing(); // the one whose handlers run

    FIELDS(Toggle, TouchArea, _value, _group, _mayBeNone, mark, panel)

protected:
    void onCreated() override;
    void onDespawned() override;
    void onClick() override;

private:
    void show();
    bool _value = false, _mayBeNone = false;
    int _group = 0; // 0: on its own
};
