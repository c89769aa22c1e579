#pragma once
#include "engine/base/Referable.h"
#include "engine/scene/Routine.h"

class Object;
class World;

// What gives an object its behaviour. Its routines end when the object is deactivated, despawned or destroyed.
//
// The hooks, in the order in which a new object meets them: onCreated once (templates are bound before), onEnabled each
// time the object or the component becomes active, onStart once before its first frame. Whoever wants a call every
// frame asks for it, since everything else sleeps at no cost.
class Component : public Referable, public RoutineOwner {
public:
    ~Component() override = default;

    Object& object() const { return *_object; }
    World& world() const;
    bool enabled() const { return _enabled; }
    void setEnabled(bool enabled);
    bool active() const { return _active; } // enabled, on an object that is active with all above it

protected:
    virtual void onCreated() {}
    virtual void onEnabled() {}
    virtual void onDisabled() {}
    virtual void onStart() {}
    virtual void onFrame() {}
    virtual void onAfterFrame() {} // after all routines and tweens of the frame
    virtual void onSpawned() {}    // taken from a pool
    virtual void onDespawned() {}  // given back: clear what the last user set, callbacks first
    virtual void onDestroyed() {}
    // The object, or one above it, has another parent or another place among its siblings.
    virtual void onMovedInTree() {}
    // Something below came, went, was switched on or off or changed its size; `child`: one right below the object.
    virtual void onContentChanged(bool child) { (void)child; }

    void callEachFrame(bool on = true);
    void callAfterEachFrame(bool on = true);
    bool canRun() const override { return _active; }

private:
    friend class Object;
    friend class World;
    void refreshActive();

    Object* _object = nullptr;
    bool _enabled = true, _active = false, _created = false, _started = false;
    bool _eachFrame = false, _afterEachFrame = false;
};
