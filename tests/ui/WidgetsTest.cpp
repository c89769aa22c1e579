/*
 * Checks grids, scrolling lists, page views, buttons, labels and counters against places and
 * counts worked out by hand. A test takes its widget from the small templates or builds it on the
 * spot, fills it, sends taps, drags or holds through the TestWorld and lets time pass before it
 * looks. The waits matter: springs, folds and counts need several frames, and some expectations
 * look on purpose before these are done.
 */
#include "engine/draw/Camera.h"
#include "engine/input/TestWorld.h"
#include "engine/template/Templates.h"
#include "engine/ui/EndlessWrap.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Spring.h"
#include "engine/ui/Sprite.h"
#include "game/core/DateTimeHelper.h"
#include "game/ui/BackGroundZManager.h"
#include "game/ui/WidgetHelper.h"
#include "game/ui/widgets/CountDown.h"
#include "game/ui/widgets/GridRows.h"
#include "game/ui/widgets/UIBetterCenterOnChild.h"
#include "game/ui/widgets/UIBetterGrid.h"
#include "game/ui/widgets/UI_DebugConsole.h"
#include "game/ui/widgets/UI_DropUpButton.h"
#include "game/ui/widgets/UI_KeepPressingButton.h"
#include "game/ui/widgets/UI_PageControl.h"
#include "game/ui/widgets/WidgetEventZManager.h"

#include <gtest/gtest.h>

namespace {
// Lists of cells 100 wide and high, whose windows show three of them.
constexpr auto templates = R"([
    {"name": "Column", "scrollView": {"movement": "Vertical"}, "panel": {"clips": true}, "size": [100, 300], "children": [
        {"name": "grid", "uIBetterGrid": {"cellWidth": 100, "cellHeight": 100, "maxPerLine": 1}, "at": [0, 100]}]},
    {"name": "Pages", "scrollView": {"movement": "Horizontal"}, "panel": {"clips": true}, "size": [300, 100], "children": [
        {"name": "grid", "component": "UIBetterCenterOnChild", "uIBetterGrid": {"cellWidth": 100, "cellHeight": 100}}]},
    {"name": "PageDot", "sprite": {}, "size": [10, 10], "toggle": {}},
    {"name": "Dots", "uI_PageControl": {"hidesForSinglePage": true}},
    {"name": "Menu", "panel": {}, "uI_DropUpButton": {}, "children": [
        {"name": "startAnchor", "sprite": {}, "size": [100, 100], "click": "toggle"},
        {"name": "panel", "panel": {"depth": 1}, "active": false, "children": [
            {"name": "childButtonList[0]", "at": [-100, 50]}, {"name": "childButtonList[1]", "at": [100, 50]}]}]}])";

struct WidgetsTest : testing::Test {
    WidgetsTest() {
        world.root().addChild("camera").add<Camera>();
        world.service<Templates>().add(templates, "widgets.json");
    }
    TestWorld world;
    // The component may sit below the object that the template makes: for "Column" this returns
    // the grid inside the list, and the tests climb back to the ScrollView with componentAbove.
    // The template must contain a T, as the result is dereferenced unchecked.
    template <class T> T& make(const char* name) {
        return *world.service<Templates>().create(name, world.root()).componentBelow<T>();
    }
    static void fill(UIBetterGrid& grid, int count) {
        for (int i = 0; i < count; ++i) {
            Object& cell = grid.object().addChild("cell" + std::to_string(i));
            cell.add<Sprite>();
            cell.add<TouchArea>();
        }
        // Laid out once at the end, when all cells are there. Their names end in their index,
        // which the page test reads back with name.back().
        grid.Reposition();
    }
    // One sign for each cell in grid order, x for switched on and a dot for off, so a whole list
    // compares as one string.
    static std::string shown(const UIBetterGrid& grid) {
        std::string cells;
        for (auto* cell : grid.GetChildList()) cells += cell->activeSelf() ? 'x' : '.';
        return cells;
    }
};
} // namespace

TEST_F(WidgetsTest, GridsPlaceTheirCells) {
    auto& grid = world.root().addChild("grid").add<UIBetterGrid>();
    grid.cellWidth = 100, grid.cellHeight = 50, grid.maxPerLine = 3;
    fill(grid, 7);
    auto at = [&](int i) { return glm::vec2(grid.GetChild(i)->position()); };
    EXPECT_EQ(at(2), glm::vec2(200, 0));
    EXPECT_EQ(at(6), glm::vec2(0, -100));
    grid.pivot = {0.5f, 0.5f};
    grid.Reposition();
    // Seven cells make three columns and three lines, so the first and last places are 200 by 100
    // apart; with the pivot in the middle the first cell lies half of that to the left and up.
    EXPECT_EQ(at(0), glm::vec2(-100, 50));
    grid.pivot = {0, 1};
    grid.arrangement = UIBetterGrid::Arrangement::Vertical;
    grid.Reposition();
    // Lines are columns now: 4 is the second cell of the second column.
    EXPECT_EQ(at(4), glm::vec2(100, -50));

    Object& third = *grid.GetChild(2);
    grid.sorting = UIBetterGrid::Sorting::Custom;
    grid.onCustomSort = [](const Object& a, const Object& b) { return a.name > b.name; };
    grid.RepositionNextFrame();
    world.step();
    // Sorted by falling name the order is cell6, cell5, cell4, cell3, cell2, so the former third
    // has index 4. The new order holds only after the step, as the layout was put off to the next
    // frame.
    EXPECT_EQ(grid.GetIndex(&third), 4);
    // The others are laid out as if this cell were gone, but it stays under the grid and keeps its
    // index. So the cell that moved to the origin is number 1, and the next Reposition counts the
    // removed one again.
    EXPECT_TRUE(grid.RemoveChild(*grid.GetChild(0)));
    EXPECT_FALSE(grid.RemoveChild(world.root()));
    EXPECT_EQ(grid.GetChild(1)->position(), glm::vec3(0)) << "the gap closed";
    EXPECT_EQ(grid.GetChild(7), nullptr);
    EXPECT_EQ(grid.GetIndex(&world.root()), -1);

    grid.animateSmoothly = true;
    grid.maxPerLine = 1;
    grid.Reposition();
    EXPECT_EQ(third.position().x, 100) << "still on its way";
    world.run(2);
    // One cell to a column puts index 4 at 4 * 100. It would be 300 if the removed cell no longer
    // counted.
    EXPECT_EQ(third.position().x, 400);
}

TEST_F(WidgetsTest, ListsFillGridsAnew) {
    auto& grid = world.root().addChild("grid").add<Grid>();
    // The second list is shorter on purpose: a row left over from the first would show in the
    // count below.
    for (auto& widths : {std::vector{10, 20, 30}, std::vector{40, 50}})
        fillRows<Sprite>(grid, "PageDot", widths, [](auto& dot, int width) { dot.setSize({width, 10}); });
    auto& cells = grid.object().children();
    ASSERT_EQ(cells.size(), 2u);
    EXPECT_EQ(cells[1]->component<Sprite>()->size().x, 50);
    EXPECT_EQ(cells[1]->position().x - cells[0]->position().x, grid.cellSize.x);
    EXPECT_THROW(fillRows<Sprite>(grid, "NoSuchDot", std::vector{1}, [](auto&, int) {}), std::logic_error);
}

TEST_F(WidgetsTest, LongListsKeepOnlyWhatIsNearTheWindow) {
    auto& grid = make<UIBetterGrid>("Column");
    auto& view = *grid.object().componentAbove<ScrollView>();
    fill(grid, 9);
    // The window reaches from 150 down to -150 and cell 0 lies at 100, so cells 0 to 2 fill it.
    // Cell 3 reaches from -150 to -250 and just touches the edge, which is enough to stay on.
    EXPECT_EQ(shown(grid), "xxxx....x") << "the last one measures the list";
    EXPECT_TRUE(grid.isCellVisible(*grid.GetChild(3)));
    EXPECT_FALSE(grid.isCellVisible(*grid.GetChild(8)));
    view.moveBy({0, 400});
    // Moved up by 400, cells 4 to 6 fill the window, 3 and 7 touch its edges, and the first and
    // last stay on so that the length of the list can still be measured.
    EXPECT_EQ(shown(grid), "x..xxxxxx");
    EXPECT_EQ(grid.GetChild(1)->position().y, -100) << "switched-off cells keep their places";
    view.setProgress({0, 1});
    // Nine cells are 900 high and the window 300, so the end is reached at 600. The drag below
    // pulls past it, and the list has to spring back.
    EXPECT_EQ(view.object().position().y, 600);
    world.drag("cell8", {0, 150});
    world.run(3);
    EXPECT_NEAR(view.object().position().y, 600, 1);
}

TEST_F(WidgetsTest, AListFollowsTheFingerHoweverOftenThatTellsItsWay) {
    auto& grid = make<UIBetterGrid>("Column");
    auto& view = *grid.object().componentAbove<ScrollView>();
    fill(grid, 100);
    auto* camera = world.service<Cameras>().drawing(view.object().layer);
    auto& input = world.service<Input>();
    std::vector<float> speeds;
    // How often the finger reports in one frame. The way is 200 in ten frames each time, so
    // neither the distance nor the speed at release may depend on it; at 24 the same way comes in
    // 240 small moves.
    for (int times : {1, 2, 8, 24}) { // a frame
        view.toStart();
        world.run(0.1);
        float start = view.object().position().y;
        auto finger = [&](float way) { return glm::vec2(camera->worldToScreen({0, way - 120, 0})); };
        input.touchDown(0, finger(0));
        world.step();
        constexpr int frames = 10;
        for (int told = 1; told <= frames * times; ++told) {
            input.touchMove(0, finger(200.f * static_cast<float>(told) / static_cast<float>(frames * times)));
            if (told % times == 0) world.step();
        }
        EXPECT_NEAR(view.object().position().y - start, 200, 1) << times;
        input.touchUp(0, finger(200));
        world.step();
        speeds.push_back(view.momentum().y);
        // Otherwise the swing of this round would carry on into the next one.
        view.stopMoving();
    }
    EXPECT_GT(speeds[0], 0);
    for (float speed : speeds) EXPECT_NEAR(speed, speeds[0], 1);
}

TEST_F(WidgetsTest, PagesComeToRestInTheCentre) {
    auto& grid = make<UIBetterGrid>("Pages");
    auto& pages = *grid.object().component<UIBetterCenterOnChild>();
    auto& view = *grid.object().componentAbove<ScrollView>();
    fill(grid, 4);
    // The listeners are added only after this, so the first centring is not in `centred`.
    world.run(1); // centres once by itself
    std::string centred;
    int finished = 0;
    pages.onCenter.add([&](Object* cell) { centred += cell->name.back(); });
    pages.onFinished.add([&] { ++finished; });
    pages.CenterOn(grid.GetChild(1), false);
    EXPECT_EQ(view.object().position().x, -100);
    // The view moves left and its clipping moves right by the same amount, so the window itself
    // stays where it is.
    EXPECT_EQ(view.panel().clipOffset().x, 100);

    auto drag = [&](float way) {
        world.drag("Pages", {way, 0}, 0.5);
        world.run(3);
        return view.object().position().x;
    };
    EXPECT_NEAR(drag(-30), -100, 0.5) << "too short a way";
    pages.nextPageThreshold = 25;
    // The same 30 that sprang back before now exceeds the threshold of 25 and goes on to the next
    // page, although page 1 is still the nearest.
    EXPECT_NEAR(drag(-30), -200, 0.5) << "turns the page";
    EXPECT_NEAR(drag(30), -100, 0.5);
    EXPECT_NEAR(drag(100), 0, 0.5);
    EXPECT_NEAR(drag(40), 0, 0.5) << "no page before the first";
    // One sign from CenterOn and one from each of the five drags, with a page counted again when
    // the view springs back to it. CenterOn without animation reports no finish, hence five and
    // not six.
    EXPECT_EQ(centred, "112100");
    EXPECT_EQ(finished, 5);
    grid.object().add<EndlessWrap>();
    drag(40);
    EXPECT_EQ(centred.back(), '3') << "a ring goes round";
}

TEST_F(WidgetsTest, TheBackgroundGoesALittleOfTheWayAlong) {
    world.service<Templates>().add(R"([{"name": "Background_StageMap", "coverScreen": {"size": [1400, 2160]}}])",
                                   "background.json");
    auto& backgrounds = BackGroundZManager::GetInstance();
    backgrounds.heroDetailBg(BGTag::StageMap);
    auto& islands = make<UIBetterGrid>("Pages").object().componentAbove<ScrollView>()->panel().object();
    backgrounds.setObserverForScrollingBg(*islands.component<ScrollView>());
    auto shown = [&](float view) {
        islands.setPosition({view, 0, 0});
        world.run(0.3);
        return backgrounds.CurrentBackground()->position().x;
    };
    // The background goes a twentieth of the way: -400 gives -20. At -9000 that would be -450, so
    // the limit of 160 takes over.
    EXPECT_NEAR(shown(-400), -20, 0.01);
    EXPECT_NEAR(shown(-9000), -160, 0.01) << "its edge never shows";
    EXPECT_NEAR(shown(0), 0, 0.01);
    // Moves the background off its middle first, so that the return to 0 after the list is
    // destroyed means something.
    shown(200);
    islands.destroy();
    world.run(0.3);
    EXPECT_EQ(backgrounds.CurrentBackground()->position().x, 0);
}

TEST_F(WidgetsTest, DotsShowThePage) {
    auto& dots = make<UI_PageControl>("Dots");
    auto lit = [&] {
        std::string all;
        for (auto& dot : dots.object().children()) all += dot->component<Toggle>()->value() ? 'x' : '.';
        return all;
    };
    dots.SetCurrentPage(2);
    EXPECT_EQ(lit(), "");
    dots.setTotalPage(5);
    dots.SetCurrentPage(9);
    // A page beyond the last lights the last dot. Before any total was set there were no dots, and
    // choosing a page had to do no harm.
    EXPECT_EQ(lit(), "....x");
    dots.setTotalPage(3);
    dots.SetCurrentPage(1);
    EXPECT_EQ(lit(), ".x.");
    // The dots are 10 wide and stand 11 apart around the middle: -11, 0, 11. Their names count
    // from one.
    for (int i = 0; i < 3; ++i) EXPECT_EQ(dots.object().child(i).position().x, -11 + 11 * i);
    EXPECT_EQ(dots.object().child(2).name, "Dot_3");
    dots.setTotalPage(1);
    EXPECT_FALSE(dots.object().activeSelf());
}

TEST_F(WidgetsTest, ADropUpButtonUnfoldsAndFolds) {
    auto& menu = make<UI_DropUpButton>("Menu");
    std::string heard;
    menu.toggleShowCompleteCallBack.add([&](auto&) { heard += "open "; });
    menu.toggleHideCompleteCallBack.add([&](auto&) { heard += "folds "; });
    Object& button = *menu.childButtonList[1];
    world.tap("startAnchor");
    EXPECT_TRUE(menu.isShowing());
    world.tap("startAnchor"); // ignored on the way
    world.run(0.25);
    EXPECT_EQ(heard, "open ");
    EXPECT_EQ(menu.panel->object().position(), glm::vec3(0, 180, 0));
    // Unfolded, the button is back at the place that its template gives it.
    EXPECT_EQ(button.position(), glm::vec3(100, 50, 0));
    world.tap("startAnchor");
    EXPECT_TRUE(menu.isShowing());
    world.tap("startAnchor"); // folds anew, and the first folding must not close what opens later
    world.run(0.25);
    EXPECT_FALSE(menu.isShowing());
    // Each tap that folds is reported, also the one in the middle of a folding, so a listener can
    // hear this twice for one opening.
    EXPECT_EQ(heard, "open folds folds ");
}

TEST_F(WidgetsTest, HoldingAButtonRepeats) {
    Object& plus = world.root().addChild("plus");
    plus.add<Sprite>();
    auto& button = plus.add<UI_KeepPressingButton>();
    int ticks = 0;
    button.OnUpgradeTick.add([&] { ++ticks; });
    world.hold("plus", 0.4);
    // A short press must not repeat, or a simple tap would count several times.
    EXPECT_EQ(ticks, 0);
    world.hold("plus", 1);
    EXPECT_NEAR(ticks, 20, 2);
    int before = ticks;
    world.run(1);
    EXPECT_EQ(ticks, before);
    button.OnUpgradeTick.add([&] { button.stop(); }); // the level reached its limit
    world.hold("plus", 1);
    // The counting listener was added first and still hears the tick in which the second one stops
    // the button. No further tick may follow, though the finger stays down.
    EXPECT_EQ(ticks, before + 1);
    button.setTouchable(false);
    world.hold("plus", 1);
    EXPECT_EQ(ticks, before + 1);
}

TEST_F(WidgetsTest, LabelsCountToTheirNewValue) {
    auto& label = world.root().addChild("Label").add<Label>();
    // Only the first text holds a number to count from; the other two must reach the new value as
    // well.
    for (std::string shown : {"x4", "", "GO!"}) {
        label.setText(shown);
        world.start(WidgetHelper::updateLabelWithNewValue(&label, 9, 0.2f, "x"));
        world.run(0.3);
        EXPECT_EQ(label.text(), "x9") << "from \"" << shown << '"';
    }
}

TEST_F(WidgetsTest, TheConsoleKeepsItsLastLines) {
    UI_DebugConsole::updateConsoleWithString("nobody listens");
    Object& object = world.root().addChild("console");
    auto made = std::make_unique<UI_DebugConsole>();
    auto& label = object.add<Label>();
    made->consoleLabel = &label;
    // The pointer has to be taken before the move below, which leaves `made` empty while the
    // console itself stays at its address.
    UI_DebugConsole::regDebugConsole(made.get());
    object.add(std::move(made));
    UI_DebugConsole::updateConsoleWithString(std::string(15949, 'a'));
    UI_DebugConsole::updateConsoleWithString(std::string(100, 'b'));
    // With a line end each, the two texts come to 15950 + 101 = 16051 signs, so 50 have to go, and
    // they go from the front: the newest line stays.
    EXPECT_EQ(label.text().size(), 16001u);
    EXPECT_TRUE(label.text().ends_with("b\n"));
    object.destroy();
    // The registered console has died with its object, and writing now must not reach for its
    // label.
    UI_DebugConsole::updateConsoleWithString("gone");
}

TEST_F(WidgetsTest, TheHubTellsAllListenersOfEveryClick) {
    auto& hub = WidgetEventZManager::GetInstance();
    std::string heard;
    auto first = hub.onClick.add([&](Object& hit) { heard += hit.name + "1 "; });
    hub.onClick.add([&](Object& hit) { heard += hit.name + "2 "; });
    hub.onDragStart.add([&](Object& hit) { heard += hit.name + " dragged "; });
    auto& grid = world.root().addChild("grid").add<UIBetterGrid>();
    fill(grid, 1);
    world.tap("cell0");
    hub.onClick.remove(first);
    world.tap("cell0");
    // A drag is no click, so nothing but the drag is added to `heard`.
    world.drag("cell0", {90, 0});
    EXPECT_EQ(heard, "cell01 cell02 cell02 cell0 dragged ");
}

TEST_F(WidgetsTest, ACountDownMayBeginAnewAsSoonAsItIsOver) {
    auto& object = world.root().addChild("count");
    // Switched off until the label is set, so that the component does not become active without
    // one.
    object.setActive(false);
    auto& count = object.add<CountDown>();
    count.timeLabel = &object.add<Label>();
    object.setActive(true);
    auto end = DateTimeHelper::getCurrentTimeStamp();
    int over = 0;
    count.over.add([&] {
        // Asks again with a time that is already over, from within the report itself. The count
        // must take this up later and not call back at once, or the reports would nest; the third
        // report ends the chain.
        if (++over < 3) count.until(end);
    });
    count.until(end);
    EXPECT_EQ(over, 0) << "who asks is answered first";
    world.run(0.5);
    EXPECT_EQ(over, 3);
    // `until` ends when the given second begins, `through` when it has passed. So two frames later
    // nothing is heard, and after 1.1 seconds the fourth report has come.
    count.through(DateTimeHelper::getCurrentTimeStamp());
    world.step();
    world.step();
    EXPECT_EQ(over, 3) << "an offer's last second belongs to it";
    world.run(1.1);
    EXPECT_EQ(over, 4);
}
