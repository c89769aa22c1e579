#pragma once
#include "engine/input/Input.h"
#include "engine/scene/FindActive.h"
#include "engine/scene/World.h"

// A world with a finger, for tests. It touches what the player would touch: the point where a widget is drawn.
//
//     TestWorld world;
//     world.tap("GeneralPopup/okPanel/okButton");
//     EXPECT_EQ(world.text("GeneralPopup/titleLabel"), "Hello");
//
// Each name of a path may stand anywhere below the one before it, and only what is active counts. A path that leads
// nowhere throws.
class TestWorld : public World {
public:
    bool shows(std::string_view path) { return findActive(root(), path); }
    using World::at;
    Object& at(std::string_view path);
    const std::string& text(std::string_view path); // of the first label there or below

    // False, with a log line, if the widget is switched off or something else took the touch.
    bool tap(std::string_view path);
    bool hold(std::string_view path, double seconds);
    bool drag(std::string_view path, glm::vec2 way, double seconds = 0.2); // canvas units
    void type(std::string_view path, std::string_view text);               // in place of what the field said
    void press(Key key);

private:
    bool touch(std::string_view path, double seconds, glm::vec2 way);
};
