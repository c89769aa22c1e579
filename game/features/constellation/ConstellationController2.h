#pragma once
#include "engine/base/Signal.h"

#include <glm/gtc/quaternion.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

#include <optional>
#include <vector>

// A place on a sky, in degrees: the longitude from the forward axis towards the right, and the elevation.
using SkyPlace = glm::vec2;
glm::quat turnTowards(SkyPlace place); // of whoever looks there from the middle, upright
glm::vec3 directionOf(SkyPlace place);
SkyPlace placeOf(const glm::vec3& direction);

// How a finger turns the player's view of a sky. The view coasts when he lets go, snaps to a star near its middle, and
// tells which star passes there. It knows nothing of cameras: whoever shows the sky looks where this does.
//
// Speeds are degrees per frame of 1/40 s, on any device.
class ConstellationController2 {
public:
    struct Spot { // what can come to the middle of the view
        int id = 0;
        SkyPlace place{0};
        float radius = 0; // degrees
    };
    std::vector<Spot> starList, portalList;

    void frame(double seconds);
    void OnStart(); // the finger is down
    // So far from there, in canvas units. While it rests, the sky turns on.
    void OnMove(glm::vec2 way);
    void OnStop();
    void pinch(float closer); // canvas units by which two fingers have come closer

    void MoveTo(SkyPlace place, bool animate);
    void SnapTo(int star);
    void SnapToNearestStar() { snapNear({0.5f, 0.5f}); }
    void snapNear(glm::vec2 viewport); // from 0, 0 lower left to 1, 1 upper right
    void starGone(int star);

    SkyPlace GetPosition() const { return {longitude, -latitude}; }
    glm::quat rotation() const { return _rotation; }
    // Where it shows in the view; none behind the player
    std::optional<glm::vec2> viewportOf(SkyPlace place) const;
    glm::vec2 velocity() const { return _velocity; }
    bool snapping() const { return _turn.has_value(); }

    float fieldOfView = 60, aspect = 9.0f / 16;
    Signal<int> focused;  // a star passes the middle
    Signal<int> targeted; // the view turns to a star
    Signal<> released;    // or away from it
    Signal<> atPortal;    // it came to rest there
    Signal<> OnSnapFinish;

private:
    struct Turn {
        glm::quat from, to;
        double time = 0;
    };
    const Spot* star(int id) const;
    const Spot* inTheMiddle(const std::vector<Spot>& spots) const;
    void turnTo(SkyPlace place);
    void rest();
    void turnOn(float frames);
    void look();

    float latitude = 0, longitude = 0; // degrees; the former is positive looking down
    glm::quat _rotation{1, 0, 0, 0};
    glm::vec2 _velocity{0};
    bool _stopping = false;
    std::optional<Turn> _turn;
    std::optional<int> _snapTarget, _lastFocus; // ids of stars; portals count from -1 down
};
