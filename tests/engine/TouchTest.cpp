/*
 * Sends fingers and keys through Input into a small interface and checks which widget answers. The
 * fixture's area() makes touchable objects that write their names to heard on a click, so one
 * string shows the order of clicks. TestWorld finds objects by name for tap, drag and hold, while
 * tests that need several fingers or exact places call Input directly and step the world
 * themselves. Later tests cover scrolling, toggles, sliders, text fields, scroll bars, drop-downs
 * and endless lists.
 */
#include "engine/draw/Camera.h"
#include "engine/input/TestWorld.h"
#include "engine/template/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/DropDown.h"
#include "engine/ui/EndlessWrap.h"
#include "engine/ui/InputField.h"
#include "engine/ui/ProgressBar.h"
#include "engine/ui/ScrollBar.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/Toggle.h"

#include <gtest/gtest.h>

#include <optional>
#include <set>

namespace {
struct TouchTest : testing::Test {
    TouchTest() { world.root().addChild("camera").add<Camera>(); }
    TestWorld world;
    Panel& panel = world.root().addChild("screen").add<Panel>();
    std::string heard;

    // Makes a child with a sprite of the given size and a touch area on it; Area may also be
    // Button or Toggle. The click handler outlives this call, so it keeps its own copy of the
    // name.
    template <class Area = TouchArea> Area& area(Object& parent, std::string name, glm::vec2 place, glm::vec2 size) {
        Object& object = parent.addChild(name);
        object.setPosition({place, 0});
        object.add<Sprite>().setSize(size);
        auto& area = object.add<Area>();
        area.clicks.add([this, name] { heard += name + " "; });
        return area;
    }
};
} // namespace

TEST_F(TouchTest, WhatIsDrawnOnTopTakesTheTouch) {
    Object& screen = panel.object();
    auto& low = area<Button>(screen, "low", {0, 0}, {100, 100});
    EXPECT_TRUE(world.tap("low"));
    auto& high = area(screen, "high", {0, 0}, {50, 50});
    // tap() touches where low stands and tells whether low got the click. Here the click goes to
    // high, which is why its name appears in heard.
    EXPECT_FALSE(world.tap("low")) << "covered";
    low.object().component<Widget>()->setDepth(1);
    EXPECT_TRUE(world.tap("low"));

    Panel& popup = world.root().addChild("popup").add<Panel>();
    auto& cover = area(popup.object(), "cover", {0, 0}, {1080, 1920});
    EXPECT_FALSE(world.tap("low"));
    // The depth of a panel counts before that of its widgets: at -1 the whole popup lies below the
    // screen.
    popup.setDepth(-1);
    EXPECT_TRUE(world.tap("low"));
    popup.setDepth(5);
    popup.setAlpha(0);
    EXPECT_TRUE(world.tap("low")) << "what has faded out doesn't take touches";
    popup.setAlpha(1);
    cover.setTouchable(false);
    EXPECT_TRUE(world.tap("low"));

    // A widget that isn't touchable lets the finger through, so the last tap lands on high, below
    // it.
    low.setTouchable(false);
    EXPECT_FALSE(world.tap("low"));
    EXPECT_EQ(heard, "low high low cover low low low high ");
    EXPECT_EQ(high.object().component<Widget>()->panel(), &panel);
}

TEST_F(TouchTest, AButtonTakesTapsUpToItsEdge) {
    auto& button = area<Button>(panel.object(), "ok", {0, 0}, {400, 100});
    auto* camera = world.service<Cameras>().drawing(button.object().layer);
    auto& input = world.service<Input>();
    // The edge is at 200. A pressed button shrinks to about 0.93, which would draw its edge in to
    // 186, yet a finger at 198 must still click. Only 203 is outside.
    for (float x : {-198.f, 198.f, 203.f}) {
        glm::vec2 finger(camera->worldToScreen({x, 0, 0}));
        input.touchDown(0, finger);
        world.run(0.1);
        input.touchUp(0, finger);
        world.run(0.3);
    }
    EXPECT_EQ(heard, "ok ok ");
}

TEST_F(TouchTest, AFingerMayLeaveAButtonAndComeBack) {
    auto& button = area<Button>(panel.object(), "ok", {0, 0}, {400, 100});
    button.longPresses.add([this] { heard += "long "; });
    auto* camera = world.service<Cameras>().drawing(button.object().layer);
    auto& input = world.service<Input>();
    auto slide = [&](std::initializer_list<float> places, float scale) {
        for (float y : places) {
            glm::vec2 finger(camera->worldToScreen({0, y, 0}));
            // The first place, 0, puts the finger down; the later ones move it.
            y == 0 && !input.isPressed(button.object()) ? input.touchDown(0, finger) : input.touchMove(0, finger);
            world.run(0.4);
        }
        EXPECT_NEAR(button.object().scale().x, scale, 0.01);
        input.touchUp(0, glm::vec2(camera->worldToScreen({0, places.end()[-1], 0})));
        world.run(0.4);
    };
    // Outside, the button returns to its full size, and letting go there is no click.
    slide({0, 300}, 1);
    EXPECT_EQ(heard, "");
    // Back on the button it shrinks again and the release clicks. The finger is down for 1.2,
    // longer than a long press needs, but having left the button it causes none.
    slide({0, 300, 10}, 0.93f);
    EXPECT_EQ(heard, "ok ");

    Object& list = panel.object().addChild("list");
    list.add<ScrollView>();
    auto& toggle = area<Toggle>(list, "switch", {0, 200}, {200, 60});
    // Ends 80 from the middle, still on the toggle of half width 100. Though a ScrollView stands
    // above it, the swipe counts as a click.
    world.drag("switch", {80, 0});
    EXPECT_TRUE(toggle.value()) << "a switch may be swiped";
}

TEST_F(TouchTest, ADragOrALongPressIsNoClick) {
    // The local variable hides the method of the same name, hence this->.
    auto& area = this->area(panel.object(), "dice", {0, 0}, {100, 100});
    glm::vec2 way(0);
    area.drags.add([&](glm::vec2 step) { way += step; });
    area.longPresses.add([&] { heard += "long "; });
    world.drag("dice", {0, 10});
    EXPECT_EQ(heard, "dice ") << "a finger may slip a little";
    world.drag("dice", {300, -40}, 1);
    EXPECT_NEAR(way.x, 300, 0.1);
    // The slip of 10 before wasn't reset and would make this -30, so it told no drag. A real drag
    // hands on its whole way, with nothing lost at its start.
    EXPECT_NEAR(way.y, -40, 0.1);
    world.drag("dice", {0, 25});
    EXPECT_EQ(heard, "dice ") << "though not where it is dragged";
    // Without a drag handler the same 25 that was a drag above is a click.
    area.drags.clear();
    world.drag("dice", {0, 25});
    EXPECT_EQ(heard, "dice dice ");
    heard = "dice ";
    world.hold("dice", 0.4);
    // Held for 0.4 it is still a click; at 0.7 it is a long press, and the release adds no click.
    world.hold("dice", 0.7);
    EXPECT_EQ(heard, "dice dice long ");
    // When holdable says no, a long hold ends as an ordinary click.
    area.holdable = [] { return false; };
    world.hold("dice", 0.7);
    EXPECT_EQ(heard, "dice dice long dice ") << "there is nothing to show";

    area.holdable = nullptr;
    glm::vec2 finger(world.service<Cameras>().drawing(area.object().layer)->worldToScreen({0, 0, 0}));
    world.service<Input>().touchDown(0, finger);
    world.run(0.3);
    // The finger stays down for 0.7 in total, but switching the object off forgets the press, so
    // neither a long press nor a click follows.
    area.object().setActive(false);
    area.object().setActive(true);
    world.run(0.4);
    world.service<Input>().touchUp(0, finger);
    world.run(0.1);
    EXPECT_EQ(heard, "dice dice long dice ") << "a pool gave it out again meanwhile, as something else";
}

TEST_F(TouchTest, TwoFingersOnAHeroShowHimOnceAndASlowFrameIsNoLongPress) {
    auto& hero = area(panel.object(), "hero", {0, 0}, {100, 100});
    // The new page covers the hero while both fingers still hold him; the second must not open it
    // again.
    hero.longPresses.add([&] {
        heard += "long ";
        area(panel.object(), "page", {0, 0}, {400, 400});
    });
    auto& input = world.service<Input>();
    auto* camera = world.service<Cameras>().drawing(hero.object().layer);
    // The hero's edge is at 50, so one place is just inside and the other just outside.
    glm::vec2 finger(camera->worldToScreen({45, 0, 0})), beside(camera->worldToScreen({55, 0, 0}));
    input.touchDown(0, finger);
    // A single frame of 0.25 and then 0.3 more still end as a click: the slow frame must not count
    // in full towards a long press.
    world.step(0.25);
    world.run(0.3);
    input.touchUp(0, finger);
    world.step();
    EXPECT_EQ(heard, "hero ");
    for (int id : {0, 1}) input.touchDown(id, finger), input.touchMove(id, beside);
    world.run(1);
    EXPECT_EQ(heard, "hero long ") << "though they have slipped off his edge";
}

TEST_F(TouchTest, OneHookHearsOfAllClicksAndAClickMayCloseItsScreen) {
    auto& input = world.service<Input>();
    std::string all;
    input.clicked = [&](Object& hit) { all += hit.name + " "; };
    input.dragStarted = [&](Object& hit) { all += "drag " + hit.name + " "; };
    auto& close = area(panel.object(), "close", {0, 0}, {100, 100});
    area(panel.object(), "other", {200, 0}, {100, 100});
    // The click destroys the panel that holds the clicked area itself, while its handlers are
    // running. The hook must still get the name, once.
    close.clicks.add([&] { panel.object().destroy(); });
    world.drag("other", {100, 0});
    world.tap("other");
    {
        InputLock step;
        EXPECT_FALSE(world.tap("other"));
        // The inner lock holds nothing back, and it prevails over the outer one while it lives.
        // Both end with this block, so the tap on close below gets through.
        InputLock question(InputHold::Nothing);
        EXPECT_TRUE(world.tap("other") && input.takesBackKey()) << "what opens during a step can be answered";
    }
    world.tap("close");
    EXPECT_FALSE(world.shows("close"));
    EXPECT_EQ(all, "drag other other other close ");
}

TEST_F(TouchTest, ADoubleTapThatClosesAWindowPressesNothingBelow) {
    area<Button>(panel.object(), "remove", {0, 0}, {400, 100});
    auto& ok = area<Button>(panel.object(), "ok", {0, 0}, {200, 100});
    // Hides the button at its first click, which leaves the next tap to the larger one beneath.
    ok.clicks.add([&ok] { ok.object().setActive(false); });
    world.tap("ok");
    EXPECT_FALSE(world.tap("remove"));
    EXPECT_TRUE(world.tap("remove")) << "only one tap is lost";
    EXPECT_EQ(heard, "ok remove ");
}

TEST_F(TouchTest, EachTapCountsButNoneIntoAStepThatHasBegun) {
    // An optional, so that a click handler can begin the lock and the test can end it with
    // reset().
    std::optional<InputLock> step;
    auto& buy = area(panel.object(), "buy", {0, 0}, {100, 100});
    auto& input = world.service<Input>();
    auto& screen = world.service<Screen>();
    glm::vec2 middle(screen.width / 2.f, screen.height / 2.f);
    world.step();
    // Down and up come three times before a step, and none of them may be merged with another.
    for (int tap = 0; tap < 3; ++tap) input.touchDown(0, middle), input.touchUp(0, middle); // within one long frame
    world.run(1);
    EXPECT_EQ(heard, "buy buy buy ");
    // The first finger's release begins the lock, and the second finger, already down on the same
    // area, then buys nothing.
    buy.clicks.add([&] { step.emplace(); });
    for (int finger : {0, 1}) input.touchDown(finger, middle);
    world.step();
    for (int finger : {0, 1}) input.touchUp(finger, middle);
    world.run(1);
    EXPECT_EQ(heard, "buy buy buy buy ") << "two fingers buy once";
    step.reset();
    area(panel.object(), "hero", {0, 200}, {100, 100}).longPresses.add([&] { heard += "long "; });
    // Places are in units but touches in pixels, so the 200 is divided by the units in one pixel.
    input.touchDown(0, middle + glm::vec2(0, 200 / unitsPerPixel(screen)));
    input.touchDown(1, middle);
    world.step();
    // This click sets the lock again, so the finger resting on the hero for another second brings
    // no long press.
    input.touchUp(1, middle);
    world.run(1);
    EXPECT_EQ(heard, "buy buy buy buy buy ") << "nor does one that stays down open anything";
}

TEST_F(TouchTest, AListScrollsUnderTheFingerAndItsRowsStayButtons) {
    Object& list = panel.object().addChild("list");
    auto& view = list.add<ScrollView>();
    // Shows y from -200 to 200, which is rows 0 to 3 at the start.
    view.panel().setClipArea({0, 0}, {400, 400});
    view.panel().setClips(true);
    // The ten rows reach from 200 down to -800. With 400 of these 1000 in sight, the list can
    // scroll by 600.
    for (int i = 0; i < 10; ++i) area<Button>(list, "row" + std::to_string(i), {0, 150 - 100 * i}, {400, 100});

    EXPECT_TRUE(world.tap("row1"));
    EXPECT_FALSE(world.tap("row8")) << "outside the window";
    world.drag("row3", {0, 200});
    EXPECT_EQ(heard, "row1 ") << "the drag was no click";
    // No exact value, since the list may already have run on a little.
    EXPECT_GE(list.position().y, 199.9f);
    EXPECT_GT(view.momentum().y, 0);
    world.run(5);
    EXPECT_EQ(view.momentum().y, 0) << "it runs out";
    view.setProgress({0, 1});
    EXPECT_NEAR(list.position().y, 600, 0.1);
    EXPECT_TRUE(world.tap("row9"));
    // Pulls the list beyond its end at 600, which it allows for as long as the finger holds it.
    world.drag("row8", {0, 300});
    EXPECT_GT(list.position().y, 620);
    world.run(3);
    EXPECT_NEAR(list.position().y, 600, 1) << "springs back to its end";
    EXPECT_NEAR(view.progress().y, 1, 0.01);

    list.find("row9")->setActive(false);
    // The size has to be measured anew before restrict() can use it: nine rows are 900 high, so
    // the end is now at 500.
    view.measure();
    view.restrict(true);
    EXPECT_NEAR(list.position().y, 500, 0.1) << "hidden rows don't count";
    view.toStart();
    // A DragRelay that is switched off keeps the row's drags from the view.
    list.find("row1")->add<DragRelay>().setEnabled(false);
    world.drag("row1", {0, 200});
    EXPECT_EQ(list.position().y, 0) << "this row scrolls nothing";

    // Two fingers drag it no further than one, the later one goes on alone, and it doesn't run on after a rest.
    auto* camera = world.service<Cameras>().drawing(list.layer);
    auto& input = world.service<Input>();
    // Tells both fingers, 50 apart, the same thing through a pointer to a method of Input, then
    // steps once.
    auto fingers = [&](void (Input::*tell)(int, glm::vec2), float y) {
        for (int finger : {0, 1}) (input.*tell)(finger, glm::vec2(camera->worldToScreen({finger * 50, y, 0})));
        world.step();
    };
    fingers(&Input::touchDown, -150);
    // Both fingers go up by 150, and the list must follow by 150, not 300.
    for (float y : {-100.f, -50.f, 0.f}) fingers(&Input::touchMove, y);
    for (float y : {50.f, 51.f}) { // it slips as it leaves
        input.touchMove(1, glm::vec2(camera->worldToScreen({50, y, 0})));
        // The rest at 50 uses up the speed, so the slip of 1 that follows can't set the list
        // running.
        if (y == 50) world.run(0.2);
    }
    // The lift names y 0 although finger 1 was at 51; the list stays near 150 + 50 = 200, so the
    // place of a lift drags nothing.
    fingers(&Input::touchUp, 0);
    world.run(1);
    EXPECT_NEAR(list.position().y, 200, 5);
    view.toStart();

    // A thumb that only lies on it, and has slipped a little, leaves it to the other hand.
    auto at = [&](float y) { return glm::vec2(camera->worldToScreen({0, y, 0})); };
    input.touchDown(1, at(-150));
    world.step();
    // Moves by 30, which is enough for a drag, so the place is read only afterwards.
    input.touchMove(1, at(-120));
    world.run(0.3);
    float before = list.position().y;
    world.drag("row3", {0, 100}, 0.1);
    EXPECT_NEAR(list.position().y, before + 115, 20); // within a frame after it was let go
    world.run(0.5);
    EXPECT_GT(list.position().y, before + 150) << "it runs on";
    before = list.position().y;
    // From -120 to -60 the list goes along by just these 60, so the thumb has also stopped its
    // run.
    input.touchMove(1, at(-60));
    world.run(0.5);
    EXPECT_NEAR(list.position().y, before + 60, 5) << "until the thumb takes it along";
    input.touchUp(1, at(-60));
    world.run(1);
    view.toStart();

    heard.clear();
    world.drag("row3", {0, 100}, 0.1);
    // The list is still running from the quick drag, so this touch only stops it and is no click.
    // The next tap, on a list at rest, clicks.
    world.tap("row3");
    float place = list.position().y;
    world.run(1);
    EXPECT_EQ(list.position().y, place) << "a finger stops a list that runs on";
    EXPECT_EQ(heard, "") << "and presses no row that comes by";
    EXPECT_TRUE(world.tap("row3"));
}

TEST_F(TouchTest, TogglesOfAGroupShareOneMark) {
    Toggle* toggles[3];
    for (int i = 0; i < 3; ++i) {
        toggles[i] = &area<Toggle>(panel.object(), "tab" + std::to_string(i), {i * 120, 0}, {100, 100});
        toggles[i]->setGroup(1);
        toggles[i]->panel = &panel.object().addChild("page");
        // The pages begin hidden; a toggle shows its page when it goes on and hides it when it
        // goes off.
        toggles[i]->panel->setActive(false);
        // The handlers don't say which toggle they belong to; Toggle::changing() names it during
        // the call and is null afterwards.
        toggles[i]->changed.add(
            [this] { heard += Toggle::changing()->object().name + (Toggle::changing()->value() ? "+ " : "- "); });
    }
    toggles[0]->set(true);
    world.tap("tab1");
    // The old mark goes off before the new one comes on, and both are told before the click
    // itself.
    EXPECT_EQ(heard, "tab0+ tab0- tab1+ tab1 ");
    EXPECT_TRUE(toggles[1]->panel->active() && !toggles[0]->panel->active());
    // In a group, tapping the toggle that is on leaves it on, until setMayBeNone allows the group
    // to be empty.
    world.tap("tab1");
    EXPECT_TRUE(toggles[1]->value()) << "one stays on";
    toggles[1]->setMayBeNone(true);
    world.tap("tab1");
    EXPECT_FALSE(toggles[1]->value());
    EXPECT_EQ(Toggle::changing(), nullptr);
}

TEST_F(TouchTest, SlidersFollowTheFingerAndFieldsTheKeys) {
    Object& bar = panel.object().addChild("volume");
    Object& fill = bar.addChild("fill");
    fill.add<Sprite>().setSize({200, 20});
    // While the bar is inactive its components aren't enabled, so enabling waits until it is
    // complete. The foreground is set even before add(), since onCreated runs on inactive objects
    // too.
    bar.setActive(false);
    bar.add<Sprite>().setSize({200, 20});
    auto slider = std::make_unique<Slider>();
    slider->foreground = fill.component<Widget>();
    bar.add(std::move(slider));
    bar.setActive(true);
    // From the middle, 50 of the 200 units are a quarter: 0.5 becomes 0.75, and the fill 150 wide.
    world.drag("volume", {50, 0});
    EXPECT_NEAR(bar.component<Slider>()->value(), 0.75f, 0.01);
    EXPECT_NEAR(fill.component<Widget>()->size().x, 150, 2);
    // The drag set the value relative to nothing that lasts: a tap in the middle puts it at 0.5.
    world.tap("volume");
    EXPECT_NEAR(bar.component<Slider>()->value(), 0.5f, 0.01);

    Object& line = panel.object().addChild("name");
    line.setPosition({0, 200, 0});
    auto& label = line.add<Label>();
    label.setSize({200, 40});
    auto made = std::make_unique<InputField>();
    // The reference stays valid after add() below, which takes over the pointer but leaves the
    // field where it is.
    auto& field = *made;
    field.label = &label;
    field.setLimit(4);
    line.add(std::move(made));
    int changes = 0;
    field.changed.add([&] { ++changes; });
    world.type("name", "勇者Anna");
    // The limit counts characters, not bytes: these four take 8 bytes in UTF-8. Erasing likewise
    // removes a whole character.
    EXPECT_EQ(field.text(), "勇者An");
    EXPECT_TRUE(field.focused());
    world.service<Input>().erased();
    EXPECT_EQ(field.text(), "勇者A");
    field.setText("Eve");
    EXPECT_EQ(changes, 3);
    auto& input = world.service<Input>();
    world.press(Key::Back);
    // The field uses up the key, so wentDown() doesn't report it to the rest of the program.
    EXPECT_FALSE(field.focused() || input.wentDown(Key::Back)) << "the back key first ends the typing";
    world.tap("name");
    world.drag("volume", {1, 0});
    EXPECT_FALSE(field.focused()) << "so does a touch elsewhere";
    world.tap("name");
    line.setActive(false);
    EXPECT_FALSE(field.focused());
}

TEST_F(TouchTest, AScrollBarShowsAndMovesItsList) {
    Object& list = panel.object().addChild("list");
    auto& view = list.add<ScrollView>();
    view.panel().setClipArea({0, 0}, {400, 400});
    // Reaches from 200 down to -600, twice the height of the window.
    area<Button>(list, "content", {0, -200}, {400, 800});
    Object& bar = panel.object().addChild("bar");
    bar.setPosition({300, 0, 0});
    auto& thumb = bar.addChild("thumb").add<Sprite>();
    auto made = std::make_unique<ScrollBar>();
    made->view = &view;
    made->thumb = &thumb;
    // The bar has no sprite, so it gets the size on which it takes touches here.
    made->setBox({0, 0}, {20, 400});
    bar.add(std::move(made));
    EXPECT_EQ(thumb.size().y, 200) << "half of the list shows";
    // The thumb of 200 touches the top of the bar: 200 - 100 = 100 is its middle.
    EXPECT_EQ(thumb.object().position().y, 100);
    // The thumb has 400 - 200 = 200 to travel, so 50 is a quarter, and the list moves by a quarter
    // of its own 400.
    world.drag("bar", {0, -50});
    EXPECT_NEAR(view.progress().y, 0.25f, 0.01);
    EXPECT_NEAR(list.position().y, 100, 1);
    EXPECT_NEAR(thumb.object().position().y, 50, 1);
}

TEST_F(TouchTest, ADropDownOffersItsItems) {
    world.service<Templates>().add(R"([
        {"name": "DropDownRow", "touchArea": {}, "size": [300, 80], "sprite": {}, "children": [{"name": "text", "label": {}}]},
        {"name": "Settings", "panel": {}, "children": [
            {"name": "language", "dropDown": {}, "sprite": {}, "size": [300, 80], "children": [
                {"name": "label", "label": {}},
                {"name": "list", "panel": {"depth": 5}, "sprite": {}, "size": [300, 80]}]}]}])",
                                   "settings.json");
    auto& languages = *world.service<Templates>().create("Settings", world.root()).componentBelow<DropDown>();
    languages.add("English", "en");
    languages.add("繁體中文", "zh");
    // Chosen before the handler is added, so it doesn't count among the changes.
    languages.choose(0);
    int changes = 0;
    languages.changed.add([&] { ++changes; });
    world.tap("language");
    ASSERT_TRUE(languages.isOpen());
    // Both rows bear the template's name, and the path finds the first, English, which is already
    // chosen. The list closes without a change.
    world.tap("list/DropDownRow");
    EXPECT_FALSE(languages.isOpen());
    EXPECT_EQ(changes, 0) << "the same again";
    world.tap("language");
    // A name of its own lets tap() reach the second row.
    languages.list->object().child(1).name = "second";
    world.tap("second");
    EXPECT_EQ(languages.chosen()->data, "zh");
    EXPECT_EQ(world.text("language/label"), "繁體中文");
    EXPECT_EQ(changes, 1);
    world.tap("language");
    area(panel.object(), "elsewhere", {0, 600}, {100, 100});
    // A touch outside closes the open list.
    world.tap("elsewhere");
    EXPECT_FALSE(languages.isOpen());
}

TEST_F(TouchTest, ARingOfCellsNeverEnds) {
    Object& list = panel.object().addChild("list");
    auto& view = list.add<ScrollView>();
    view.panel().setClipArea({0, 0}, {100, 100});
    Object& cells = list.addChild("cells");
    for (int i = 0; i < 4; ++i) cells.addChild("cell").setPosition({i * 50, 0, 0});
    auto& ring = cells.add<EndlessWrap>(); // of cells 100 wide
    view.moveBy({-350, 0});
    std::multiset<float> places;
    for (auto& cell : cells.children()) places.insert(cell->position().x + list.position().x);
    // With the list at -350 the cells stand at 200, 300, 400 and 500 inside it, so those that left
    // on one side have come back on the other.
    EXPECT_EQ(places, (std::multiset<float>{-150, -50, 50, 150}));
    ring.resort();
    EXPECT_EQ(cells.child(0).position().x, 400) << "what the view shows stays there";
    // Four cells of 100 make a round of 400, so 4000 is ten rounds and ends with the same sight.
    // The whole rounds are taken out again, which keeps the positions small.
    view.springTo({-350 - 4000, 0, 0}, 30);
    world.run(2);
    EXPECT_EQ(list.position().x, -350) << "it goes round, not away";
    EXPECT_EQ(cells.child(0).position().x, 400);
    cells.child(0).destroy();
    ring.resort();
    // Holding the view to its panel would give the ring an end, so this must still be off after
    // resort() with three cells.
    EXPECT_FALSE(view.restrictsToPanel);
}
