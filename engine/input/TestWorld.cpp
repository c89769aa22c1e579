/*
 * Plays a player's finger and keyboard on the world, for tests. Paths are resolved among active
 * objects, and a missing one throws. Taps, holds and drags share one route: find the pixel where
 * the area's centre is drawn, queue touch events in Input, and step the world so that a frame
 * delivers them.
 */
#include "engine/input/TestWorld.h"

#include "engine/base/Log.h"
#include "engine/draw/Camera.h"
#include "engine/scene/FindActive.h"
#include "engine/ui/InputField.h"

#include <cmath>
#include <stdexcept>

Object& TestWorld::at(std::string_view path) {
    if (auto* found = findActive(root(), path)) return *found;
    throw std::runtime_error("nothing active is called " + std::string(path));
}

const std::string& TestWorld::text(std::string_view path) {
    if (auto* label = at(path).componentBelow<Label>()) return label->text();
    throw std::runtime_error("no text at " + std::string(path));
}

// True means that the press landed on the wanted area, not that a click followed. The finger goes
// through its whole course either way.
bool TestWorld::touch(std::string_view path, double seconds, glm::vec2 way) {
    auto* area = at(path).componentBelow<TouchArea>();
    auto* camera = area ? service<Cameras>().drawing(area->object().layer) : nullptr;
    if (!camera) throw std::runtime_error("nothing takes touches at " + std::string(path));
    auto pixel = [&](glm::vec3 world) { return glm::vec2(camera->worldToScreen(world)); };
    glm::vec3 centre = area->object().toWorld(glm::vec3(area->box().centre(), 0));
    glm::vec2 from = pixel(centre), to = pixel(centre + glm::vec3(way, 0));

    auto& screen = service<Screen>();
    if (from.x < 0 || from.x >= screen.width || from.y < 0 || from.y >= screen.height) {
        logInfo("{} lies outside the screen", path);
        return false;
    }
    auto& input = service<Input>();
    // A Ref, since the press may destroy the area during the step.
    Ref<TouchArea> wanted = area;
    input.touchDown(0, from);
    step();
    auto* hit = input.touches().empty() ? nullptr : input.touches().back().pressed.get();
    bool took = hit && hit == wanted.get();
    if (!took) logInfo("{} can't be touched: {} took it", path, hit ? hit->object().name : "nothing");
    // Rounded up, so a short hold still lasts a frame; zero seconds give none, and a tap is just
    // down and up.
    int frames = static_cast<int>(std::ceil(seconds / defaultFrame));
    for (int i = 1; i <= frames; ++i) {
        // With four frames the first reports 1/8 and 2/8 of the way, the last 7/8 and all of it.
        // Input merges each pair into one move.
        if (way != glm::vec2(0)) // twice a frame, as phones do
            for (float part : {i - 0.5f, static_cast<float>(i)})
                input.touchMove(0, from + (to - from) * (part / frames));
        step();
    }
    input.touchUp(0, to);
    step();
    return took;
}

bool TestWorld::tap(std::string_view path) {
    return touch(path, 0, {0, 0});
}
bool TestWorld::hold(std::string_view path, double seconds) {
    return touch(path, seconds, {0, 0});
}
bool TestWorld::drag(std::string_view path, glm::vec2 way, double seconds) {
    return touch(path, seconds, way);
}

void TestWorld::type(std::string_view path, std::string_view text) {
    tap(path);
    auto& input = service<Input>();
    if (!input.focused) throw std::runtime_error("nothing to type into at " + std::string(path));
    // Emptied first, because typed() goes to the field as key strokes would.
    input.focused->setText({});
    input.typed(text);
}

void TestWorld::press(Key key) {
    service<Input>().keyDown(key);
    step();
}
