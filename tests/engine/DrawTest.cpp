// What reaches the screen, drawn off-screen with the software OpenGL ES.
#include "engine/assets/Atlases.h"
#include "engine/assets/PictureReader.h"
#include "engine/device/Window.h"
#include "engine/draw/Camera.h"
#include "engine/draw/DrawQuality.h"
#include "engine/draw/Mesh.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/World.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Sprite.h"

#include <SDL.h>
#include <gtest/gtest.h>

// The software driver keeps some memory until the process ends.
extern "C" const char* __lsan_default_suppressions() {
    // LeakSanitizer compares this pattern with the call stack of each leak. Code of a library that
    // was unloaded before the check no longer has a module name, so it can't be listed by its own.
    return "leak:<unknown module>";
}

namespace {
constexpr int side = 100; // pixels, and units of the canvas' width

// A world with a window of 100 by 100 pixels and a renderer for it. The order of the members
// matters: the window is made before the renderer and outlives it. The helpers add cameras, panels
// and coloured rectangles, and at() reads back what was drawn.
struct Canvas : World {
    Window window{*this, {"test", side, side, true}};
    Renderer renderer{*this};

    Camera& camera(int depth, int layer) {
        auto& made = root().addChild("camera").add<Camera>();
        // A camera sees the layers whose bits are set: layer 1 gives the mask 2, so it leaves out
        // what stands on layer 0.
        made.depth = depth, made.layers = 1u << layer;
        // Half of the side, 50, reaches from the centre to the edge, so one unit is one pixel and
        // the coordinates in the tests can be read as pixels.
        made.fitsCanvas = false, made.size = side / 2.0f;
        return made;
    }
    Panel& panel(int depth = 0, int layer = 0) {
        auto& object = root().addChild("panel");
        object.setLayer(layer);
        auto& made = object.add<Panel>();
        made.setDepth(depth);
        return made;
    }
    static TextureWidget& area(Panel& panel, Colour colour, Rect place, int depth = 0) {
        auto& object = panel.object().addChild("area");
        // A widget has to be on its panel's layer to be seen by the camera that is meant for the
        // panel.
        object.setLayer(panel.object().layer);
        auto& made = object.add<TextureWidget>();
        made.setTexture(Texture::white());
        made.setColour(colour);
        made.setDepth(depth);
        made.setSize(place.size());
        // Places are given by their corners, but a widget is set by its centre: {-50, -50} to {0,
        // 50} becomes a size of 50 by 100 at (-25, 0).
        object.setPosition({place.centre(), 0});
        return made;
    }
    // The colour at a place, with the origin in the centre, as "r g b" in tenths.
    std::string at(int x, int y) {
        // A frame runs before the copy, so the colour includes whatever the test has changed since
        // the last call.
        step();
        Picture picture = service<Screen>().copy();
        std::string text;
        // Adding 12 before dividing by 25 rounds to the nearest tenth: 255 gives 10, 127 gives 5,
        // and up to 12 gives 0. This hides small differences in blending. The rows of the picture
        // count downwards, so y is subtracted: (20, -20) is read at pixel (70, 70).
        for (int i = 0; i < 3; ++i)
            text += std::to_string((picture.at(side / 2 + x, side / 2 - y)[i] + 12) / 25) + (i < 2 ? " " : "");
        return text;
    }
};
constexpr Colour red{1, 0, 0, 1}, green{0, 1, 0, 1}, blue{0, 0, 1, 1};
constexpr Rect all{{-50, -50}, {50, 50}};

TEST(Draw, OrderAndAlpha) {
    Canvas canvas;
    canvas.camera(0, 0);
    canvas.camera(1, 1);
    auto& low = canvas.panel(1);
    auto& high = canvas.panel(2);
    Canvas::area(high, green, {{-50, -50}, {0, 50}});
    // The depth of 5 counts only among the widgets of this panel; it does not lift red above the
    // green of the higher panel.
    Canvas::area(low, red, all, 5);
    EXPECT_EQ(canvas.at(-20, 0), "0 10 0") << "panels by their depth, whatever stands in them";
    EXPECT_EQ(canvas.at(20, 0), "10 0 0");
    low.setSortingOrder(1);
    EXPECT_EQ(canvas.at(-20, 0), "10 0 0") << "the sorting order comes first";
    // This panel has the lowest depth of all, yet it is drawn last, since the camera for layer 1
    // comes after the other. Half blue over red leaves about 127 of each, which reads as 5.
    Canvas::area(canvas.panel(-5, 1), blue.faded(0.5f), {{-50, -50}, {50, 0}});
    EXPECT_EQ(canvas.at(20, -20), "5 0 5") << "a later camera draws over everything";
    // At (20, 20) there is neither green, which covers the left half, nor blue, which covers the
    // lower one, so without red the background shows.
    low.setAlpha(0);
    EXPECT_EQ(canvas.at(20, 20), "0 0 0");
}

TEST(Draw, ClippedAndMoved) {
    Canvas canvas;
    canvas.camera(0, 0);
    auto& panel = canvas.panel();
    auto& area = Canvas::area(panel, red, all);
    panel.setClips(true);
    // The clip area is given by centre and size, so it reaches from -20 to 20 and cuts off the
    // point at 30.
    panel.setClipArea({0, 0}, {40, 40});
    EXPECT_EQ(canvas.at(0, 0), "10 0 0");
    EXPECT_EQ(canvas.at(30, 0), "0 0 0");
    // The widget now spans -5 to 95 while the clip area stays with the panel: -15 is inside the
    // clip but outside the widget, and 10 is inside both.
    area.object().setPosition({45, 0, 0});
    EXPECT_EQ(canvas.at(-15, 0), "0 0 0");
    EXPECT_EQ(canvas.at(10, 0), "10 0 0");
}

TEST(Draw, IntoATexture) {
    Canvas canvas;
    // With a depth of -1 it draws before the camera of the window, so the texture is filled by the
    // time the window shows it in the same frame.
    auto& camera = canvas.camera(-1, 1);
    camera.background = blue;
    camera.target = std::make_shared<Texture>(Picture());
    camera.target->targetSize = {64, 64};
    Canvas::area(canvas.panel(0, 1), red, {{-50, 0}, {50, 50}}); // the upper half
    canvas.camera(0, 0);
    // The default colour does not tint the texture. Red in the upper half and blue below then
    // prove that the drawn picture is not upside down.
    Canvas::area(canvas.panel(), {}, all).setTexture(camera.target);
    EXPECT_EQ(canvas.at(0, 25), "10 0 0");
    EXPECT_EQ(canvas.at(0, -25), "0 0 10");
}

TEST(Draw, SolidsBehindWhatIsFlat) {
    Canvas canvas;
    canvas.camera(0, 0);
    auto& die = canvas.root().addChild("die").add<Mesh>();
    die.shape = Shape::roundedCube(30, 4);
    die.glow = 1;
    for (auto& material : die.materials) material.colour = red;
    die.materials[Mesh::Up].colour = blue;
    EXPECT_EQ(canvas.at(0, 0), "10 1 1");
    EXPECT_EQ(canvas.at(45, 0), "0 0 0");
    // The turn takes the direction (0, 1, 0) to (0, 0, -1), which is where the camera looks from,
    // so blue replaces red in front.
    die.object().setRotation(glm::angleAxis(glm::radians(-90.0f), glm::vec3(1, 0, 0)));
    EXPECT_EQ(canvas.at(0, 0), "1 1 10") << "its top faces the camera";
    Canvas::area(canvas.panel(), green, {{-50, -50}, {0, 50}});
    EXPECT_EQ(canvas.at(-20, 0), "0 10 0");
}

TEST(Draw, AFrameStaysSharpWhereItsBordersNearlyMeet) {
    Canvas canvas;
    canvas.camera(0, 0);
    Picture picture(64, 32);
    // Only the lower half, rows 16 to 31, is filled; the upper one stays transparent. The edge
    // between them lies at the centre of the sprite.
    for (int y = 16; y < 32; ++y)
        for (int x = 0; x < 64; ++x) picture.at(x, y)[0] = picture.at(x, y)[3] = 255;
    auto atlas = std::make_shared<Atlas>(Atlas{"frames", std::make_shared<Texture>(std::move(picture)), {}});
    atlas->sprites["half"] = {.area = {{0, 0}, {64, 32}}, .border = {8, 0, 8, 0}, .size = {64, 32}};
    canvas.service<Atlases>().add(atlas);
    auto& frame = canvas.panel().object().addChild("frame").add<Sprite>();
    frame.setSprite("frames", "half");
    // The two borders of 8 leave 4 of the 20 units for a middle of 48 pixels. It shrinks
    // twelvefold across but not at all downwards. A smaller version of the picture, chosen for the
    // stronger shrinking, would blur the edge that the two points check from 3 pixels above and
    // below.
    frame.setSize({20, 32});
    EXPECT_EQ(canvas.at(0, 3), "0 0 0");
    EXPECT_EQ(canvas.at(0, -3), "10 0 0");
}

TEST(Draw, PicturesComeBesideTheFrames) {
    Canvas canvas;
    canvas.run(2);
    canvas.clock.followDevice();
    canvas.camera(0, 0);
    auto& panel = canvas.panel();
    auto add = [&](int size, std::vector<std::uint8_t> pixel, Rect place) {
        // The lambda holds copies of size and pixel, so it still works when the picture is read
        // after add has returned.
        auto read = [size, pixel] {
            auto picture = std::make_shared<Picture>(size, size);
            // The four bytes of one pixel are repeated over the whole picture.
            for (std::size_t i = 0; i < picture->pixels.size(); ++i) picture->pixels[i] = pixel[i % 4];
            return picture;
        };
        Canvas::area(panel, {}, place).setTexture(std::make_shared<Texture>(glm::ivec2(size), read));
    };
    add(500, {255, 0, 0, 255}, {{-50, 0}, {0, 50}});
    add(500, {0, 255, 0, 255}, {{0, 0}, {50, 50}});
    add(2000, {0, 0, 255, 255}, {{-50, -50}, {50, 0}});
    EXPECT_EQ(canvas.at(20, 20), "0 0 0") << "this one takes no time of the frame";
    auto shown = panel.start(canvas.service<PictureReader>().allShown());
    while (shown.running()) canvas.at(0, 0);
    EXPECT_EQ(canvas.at(-20, 20), "10 0 0");
    EXPECT_EQ(canvas.at(20, 20), "0 10 0");
    // These two points lie near the bottom left and the top right of the large picture, so a part
    // of it would not be enough.
    EXPECT_EQ(canvas.at(-20, -40), "0 0 10");
    EXPECT_EQ(canvas.at(20, -10), "0 0 10");
}

TEST(Draw, UploadsOnlyWhatChanged) {
    Canvas canvas;
    canvas.camera(0, 0);
    auto& one = canvas.panel();
    auto& area = Canvas::area(one, red, all);
    // All 51 widgets of this panel share one texture, and so they fit into one draw call.
    for (int i = 0; i < 50; ++i) Canvas::area(one, green, all);
    Canvas::area(canvas.panel(1), blue, all);
    canvas.at(0, 0);
    // The first frame uploads the new geometry. The counts belong to the latest frame, so a second
    // one is needed to see that nothing is sent again.
    canvas.at(0, 0);
    EXPECT_EQ(canvas.renderer.counts().uploads, 0);
    EXPECT_EQ(canvas.renderer.counts().drawCalls, 2) << "one for each panel";
    area.setColour(blue);
    canvas.at(0, 0);
    EXPECT_EQ(canvas.renderer.counts().uploads, 1);
}

// Makes one change after another and asks the renderer whether the window has to be drawn. The
// answer must be yes once, and no in the next frame, or a still screen would go on being drawn.
TEST(Draw, AWindowIsDrawnAnewWhenSomethingInItHasChanged) {
    Canvas canvas;
    auto& camera = canvas.camera(0, 0);
    auto& panel = canvas.panel();
    auto& area = Canvas::area(panel, red, all);
    auto clip = [](Panel& panel, glm::vec2 centre) { panel.setClips(true), panel.setClipArea(centre, {20, 20}); };
    auto& list = canvas.panel();
    auto& row = list.object().addChild("row").add<Panel>(); // scrolled out of its list
    Canvas::area(row, green, all).setTexture(std::make_shared<Texture>(Picture(8, 8)));
    // The list shows -10 to 10 and the row 30 to 50, so no pixel of the row is visible. It must
    // not keep the window from coming to rest.
    clip(list, {0, 0}), clip(row, {40, 0});
    auto& die = canvas.root().addChild("die").add<Mesh>();
    die.shape = Shape::tile(20, 4);
    die.ground = 0;
    auto& mirror = canvas.camera(-1, 1);
    mirror.target = std::make_shared<Texture>(Picture());
    mirror.target->targetSize = {8, 8};
    // The window shows this widget only by way of the mirror's texture, so a change to it has to
    // reach the window through the other camera.
    auto& mirrored = Canvas::area(canvas.panel(0, 1), red, all);
    Canvas::area(canvas.panel(1), {}, {{0, 0}, {20, 20}}).setTexture(mirror.target);
    auto picture = std::make_shared<Texture>(Picture(8, 8));
    auto draws = [&](bool exposed = false) {
        canvas.step();
        return canvas.renderer.drawChanges(exposed);
    };
    // The changes add up and none is undone, so their order matters: the picture must be on the
    // widget before a change to its rows can show.
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"everything is new", [] {}},
        {"a widget", [&] { area.setColour(blue); }},
        {"its place", [&] { area.object().setPosition({1, 0, 0}); }},
        {"its picture", [&] { area.setTexture(picture); }},
        {"rows of it", [&] { picture->changed(2, 3); }},
        {"a panel's alpha", [&] { panel.setAlpha(0.5f); }},
        {"its order", [&] { panel.setDepth(3); }},
        {"what it clips", [&] { clip(panel, {5, 0}); }},
        {"a die turns", [&] { die.object().setRotation(glm::angleAxis(1.0f, glm::vec3(1, 0, 0))); }},
        {"its face", [&] { die.materials[Mesh::Up].colour = green; }},
        {"its light", [&] { die.glow = 1; }},
        {"its shadow", [&] { die.ground = -1; }},
        {"no shadows", [&] { canvas.service<DrawQuality>().level = 0; }},
        {"what a mirror shows", [&] { mirrored.setColour(green); }},
        {"where somebody looks", [&] { camera.object().setPosition({1, 0, 0}); }},
        {"and what lies behind", [&] { camera.background = blue; }},
        {"a picture was taken, and may have more than the window", [&] { canvas.service<Screen>().copy(); }},
        {"a larger window", [&] { canvas.service<Screen>().width += 10; }},
    };
    for (auto& [what, change] : changes) {
        change();
        EXPECT_TRUE(draws()) << what;
        EXPECT_FALSE(draws()) << "after: " << what;
    }
    EXPECT_TRUE(draws(true)) << "it was uncovered";
}

TEST(Draw, AnInputMethodShowsItsWordsOnlyWhereThePlayerTypes) {
    Canvas canvas;
    auto& object = canvas.panel().object().addChild("name");
    auto& label = object.add<Label>();
    auto made = std::make_unique<InputField>();
    // The reference is taken before the pointer is moved into the object; the field itself stays
    // where it is.
    auto& field = *made;
    field.label = &label;
    object.add(std::move(made));
    for (bool types : {false, true, false}) {
        field.focus(types);
        // The window passes the focus on to SDL while it handles events, so asking SDL earlier
        // would give the state from before.
        canvas.window.handleEvents();
        EXPECT_EQ(SDL_IsTextInputActive() == SDL_TRUE, types);
    }
}
} // namespace
