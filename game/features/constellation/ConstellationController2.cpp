/*
 * Moves a view over a sky of stars and portals. OnMove sets a velocity, OnStop lets it fade, and
 * SnapTo or an animated MoveTo starts a _turn; frame then carries on the turn if there is one, or
 * else the velocity. _rotation is what the other methods measure by, and longitude and latitude
 * are kept in step with it. _lastFocus and _snapTarget keep the same star or portal from being
 * announced again and again.
 */
#include "game/features/constellation/ConstellationController2.h"

#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include <algorithm>
#include <cmath>

namespace {
constexpr double frameTime = 1.0 / 40;
constexpr float halfScreen = 960; // canvas units; a drag that long has the strength 1
// Speeds are degrees per frame of 1/40 second, so the greatest is 80 degrees a second. Slowed from
// 2, the speed falls below 0.1, whose square is 0.01, after 14 such frames, or 0.35 seconds.
constexpr float speedModifier = 2, MAX_SPEED = 2, slowing = 0.8f, standsStill = 0.01f /* squared */;
constexpr float snapThreshold = 0.1f; // of the view
constexpr float perspectiveZoomSpeed = 0.5f, minPerspectiveZoom = 30, maxPerspectiveZoom = 90;
constexpr double turnTime = 0.5;

float angleBetween(const glm::vec3& one, const glm::vec3& other) {
    // Both must have length 1. Rounding can push their product slightly beyond 1, where acos would
    // give no number.
    return glm::degrees(std::acos(std::clamp(glm::dot(one, other), -1.0f, 1.0f)));
}
} // namespace

// Tilts first, then turns about the upright axis, so the view never leans sideways. Forward is +z:
// the place (90, 0) lies at +x and (0, 90) at +y.
glm::quat turnTowards(SkyPlace place) {
    return glm::angleAxis(glm::radians(place.x), glm::vec3(0, 1, 0)) *
           glm::angleAxis(glm::radians(-place.y), glm::vec3(1, 0, 0));
}

glm::vec3 directionOf(SkyPlace place) {
    return turnTowards(place) * glm::vec3(0, 0, 1);
}

SkyPlace placeOf(const glm::vec3& direction) {
    return {glm::degrees(std::atan2(direction.x, direction.z)),
            glm::degrees(std::asin(std::clamp(direction.y, -1.0f, 1.0f)))};
}

void ConstellationController2::frame(double seconds) {
    auto frames = static_cast<float>(seconds / frameTime);
    if (_stopping) {
        // The power makes the slowing independent of the frame rate: two steps of half a frame
        // slow as much as one whole.
        _velocity *= std::pow(slowing, frames);
        if (glm::dot(_velocity, _velocity) < standsStill) rest();
    }
    if (_turn)
        look(), _turn->time += seconds;
    else
        turnOn(frames);
    // The second look sets the view exactly on its goal, as the step before fell short of it. The
    // turn is cleared before OnSnapFinish, so one that is started there isn't lost.
    if (_turn && _turn->time >= turnTime) {
        look();
        _turn.reset();
        OnSnapFinish();
    }
}

// A portal that is newly in the middle is announced, and the view stays as it is. At a portal
// announced before, or at a star, it snaps, unless a target is set already. With neither in the
// middle nothing more happens.
void ConstellationController2::rest() {
    _velocity = {0, 0};
    _stopping = false;
    if (auto* portal = inTheMiddle(portalList); portal && _lastFocus != portal->id) {
        _lastFocus = portal->id;
        atPortal();
    } else if ((portal || inTheMiddle(starList)) && !_snapTarget)
        SnapToNearestStar();
}

void ConstellationController2::turnOn(float frames) {
    latitude = std::clamp(latitude - _velocity.y * frames, -90.0f, 90.0f);
    longitude += _velocity.x * frames;
    // Stays from -180 up to but not including 180: 179 plus 2 becomes -179.
    if (longitude < -180) longitude += 360;
    if (longitude >= 180) longitude -= 360;
    _rotation = turnTowards(GetPosition());
    if (_velocity == glm::vec2(0)) return;
    if (auto* star = inTheMiddle(starList)) {
        if (_snapTarget == star->id || _lastFocus == star->id) return;
        _lastFocus = star->id;
        focused(star->id);
    } else if (!inTheMiddle(portalList))
        _lastFocus.reset();
}

// Straight from one view to the other, without turning about both axes in turn
void ConstellationController2::look() {
    auto part = static_cast<float>(std::min(1.0, _turn->time / turnTime));
    // A quaternion and its negative are the same rotation, but blending towards the one with a
    // negative product would take the long way round.
    glm::quat to = glm::dot(_turn->from, _turn->to) < 0 ? -_turn->to : _turn->to;
    _rotation = part >= 1 ? _turn->to : glm::normalize(_turn->from * (1 - part) + to * part);
    SkyPlace place = placeOf(_rotation * glm::vec3(0, 0, 1));
    // The next turnOn builds the rotation from these two, so without them the view would jump back
    // after the turn.
    longitude = place.x >= 180 ? place.x - 360 : place.x;
    latitude = -place.y;
}

void ConstellationController2::OnStart() {
    _turn.reset();
    _stopping = false;
    _velocity = {0, 0};
}

void ConstellationController2::OnMove(glm::vec2 way) {
    // OnStart has to come first, since frame ignores the velocity while a turn runs. A drag of 480
    // units gives 1 degree per frame; beyond 960 the speed stays at 2 and only the direction
    // counts.
    _velocity = way / halfScreen * speedModifier;
    if (float speed = glm::length(_velocity); speed > MAX_SPEED) _velocity *= MAX_SPEED / speed;
    _snapTarget.reset();
    released();
}

void ConstellationController2::OnStop() {
    // The slowing itself happens in frame. Without a velocity there is nothing to slow, and rest
    // isn't called.
    _stopping = _velocity != glm::vec2(0);
}

void ConstellationController2::pinch(float closer) {
    fieldOfView = std::clamp(fieldOfView + closer * perspectiveZoomSpeed, minPerspectiveZoom, maxPerspectiveZoom);
}

void ConstellationController2::MoveTo(SkyPlace place, bool animate) {
    OnStart();
    if (animate) {
        turnTo(place);
        _snapTarget.reset();
        return released();
    }
    longitude = place.x;
    latitude = -place.y;
    turnOn(0);
}

void ConstellationController2::turnTo(SkyPlace place) {
    _velocity = {0, 0};
    _stopping = false;
    // A place with y = 100 lies beyond the zenith; by way of its direction it becomes x = 180, y =
    // 80. The turn starts from the present view, even in the middle of another turn.
    _turn = Turn{_rotation, turnTowards(placeOf(directionOf(place)))}; // upright, also beyond the zenith
}

void ConstellationController2::SnapTo(int id) {
    auto* found = star(id);
    if (!found) return;
    _snapTarget = id;
    turnTo(found->place);
    targeted(id);
}

// Takes a point of the view, with 0 to 1 across each side. If no star is nearer than 0.1, there is
// no target afterwards.
void ConstellationController2::snapNear(glm::vec2 viewport) {
    _snapTarget.reset();
    const Spot* nearest = nullptr;
    float least = snapThreshold;
    for (auto& star : starList)
        if (auto shown = viewportOf(star.place)) {
            float distance = glm::distance(*shown, viewport);
            if (distance < least) least = distance, nearest = &star;
        }
    if (nearest) SnapTo(nearest->id);
}

void ConstellationController2::starGone(int id) {
    std::erase_if(starList, [id](auto& star) { return star.id == id; });
    if (_snapTarget == id) _snapTarget.reset();
}

// Turned back by the view's rotation, +z is straight ahead, and what lies at or behind the
// viewer's plane has no point. The middle is (0.5, 0.5); with a field of view of 90 degrees, a
// spot 45 degrees above it is at y = 1, the upper edge.
std::optional<glm::vec2> ConstellationController2::viewportOf(SkyPlace place) const {
    glm::vec3 seen = glm::inverse(_rotation) * directionOf(place);
    if (seen.z <= 0) return {};
    float half = std::tan(glm::radians(fieldOfView) / 2);
    return glm::vec2(seen.x / seen.z / half / aspect, seen.y / seen.z / half) * 0.5f + 0.5f;
}

const ConstellationController2::Spot* ConstellationController2::star(int id) const {
    auto found = std::ranges::find(starList, id, &Spot::id);
    return found == starList.end() ? nullptr : &*found;
}

// Each spot has its own radius in degrees; where several overlap, the one nearest to the middle
// wins.
const ConstellationController2::Spot* ConstellationController2::inTheMiddle(const std::vector<Spot>& spots) const {
    glm::vec3 ahead = _rotation * glm::vec3(0, 0, 1);
    const Spot* middle = nullptr;
    float least = 180;
    for (auto& spot : spots) {
        float angle = angleBetween(ahead, directionOf(spot.place));
        if (angle < spot.radius && angle < least) least = angle, middle = &spot;
    }
    return middle;
}
