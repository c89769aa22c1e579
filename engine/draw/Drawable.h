#pragma once
#include "engine/draw/Geometry.h"

#include <compare>
#include <vector>

// What is drawn later lies on top: first by sorting order, then by depth.
struct DrawOrder {
    int sortingOrder = 0, depth = 0;
    auto operator<=>(const DrawOrder&) const = default;
};

// The part of the world that shows; outside it fades out over the softness.
struct Clip {
    Rect area;
    glm::vec2 softness{0};
};

// Something flat that cameras draw: a panel with its widgets, a figure, a cloud of particles.
class Drawable {
public:
    virtual int drawLayer() const = 0;
    virtual DrawOrder drawOrder() const = 0;
    virtual float drawAlpha() const { return 1; }
    virtual const Clip* drawClip() const { return nullptr; }
    virtual const Geometry& geometry() = 0;               // brought up to date
    unsigned geometryVersion() const { return _version; } // no two pictures ever have the same

protected:
    ~Drawable() = default;
    void geometryChanged() {
        static unsigned latest = 0;
        _version = ++latest;
    }

private:
    unsigned _version = 0;
};

// All that is to be drawn in a world, in no order.
struct Drawables {
    std::vector<Drawable*> all;
    void add(Drawable* drawable) { all.push_back(drawable); }
    void remove(Drawable* drawable) { std::erase(all, drawable); }
};
