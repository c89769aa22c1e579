/*
 * Checks text layout, distance fields and the placing of widgets by the numbers they yield,
 * without comparing pictures. Most tests hang labels or sprites below one panel of a World, change
 * something, and read sizes and positions, either at once or after a single step, which shows what
 * must hold without waiting for a frame. The distance field is measured against a disc whose
 * outline is known by formula.
 */
#include "engine/draw/Camera.h"
#include "engine/scene/World.h"
#include "engine/text/DistanceField.h"
#include "engine/text/SystemFonts.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Sprite.h"

#include <gtest/gtest.h>

namespace {
struct WidgetTest : testing::Test {
    // The members are complete before this body runs, and the fonts are in place before a test
    // lays out its first text.
    WidgetTest() { addSystemFonts(world.service<Fonts>()); }
    // Stands before the panel because members are made in the order of their declaration, and the
    // panel is created in this world.
    World world;
    Panel& panel = world.root().addChild("screen").add<Panel>();
    Label& label(const std::string& text, glm::vec2 size, Overflow overflow = Overflow::Shrink) {
        auto& label = panel.object().addChild("label").add<Label>();
        label.setSize(size);
        label.setOverflow(overflow);
        label.setText(text);
        return label;
    }
};
constexpr auto chinese = "勇者們，快來擲骰子吧！火、水、木、雷四種屬性的英雄等你召喚。";
} // namespace

TEST_F(WidgetTest, TextsWrapInBothLanguages) {
    auto& fonts = world.service<Fonts>();
    TextStyle style{"text", 40};
    auto latin = layOutText(fonts, "The dice roll over the board", style, 200);
    ASSERT_GT(latin.lineWidths.size(), 2u);
    EXPECT_LE(latin.size.x, 200);
    auto east = layOutText(fonts, chinese, style, 200);
    ASSERT_GT(east.lineWidths.size(), 4u);
    EXPECT_LE(east.size.x, 200);
    EXPECT_GT(east.lineWidths[0], 150) << "characters need no blanks to part";

    float line = layOutText(fonts, "x", style).size.y;
    // The empty line between the two breaks counts in full, so this makes three lines. An empty
    // text still has the height of one.
    EXPECT_EQ(layOutText(fonts, "a\n\nb", style, 200).size.y, 3 * line);
    EXPECT_EQ(layOutText(fonts, "", style, 200).size.y, line);
    EXPECT_GT(layOutText(fonts, "Donaudampfschifffahrt", style, 200).lineWidths.size(), 1u) << "too long a word parts";

    style.alignment = Alignment::Justified;
    for (std::string text : {std::string("The dice roll over the board"), std::string(chinese)}) {
        auto block = layOutText(fonts, text, style, 220);
        // Justified lines are stretched to exactly the given width, except the last one, which
        // keeps its natural width.
        EXPECT_EQ(block.lineWidths.front(), 220) << text;
        EXPECT_LT(block.lineWidths.back(), 220) << text;
    }
}

TEST_F(WidgetTest, ChineseLinesPartWhereOnePauses) {
    struct Case {
        int characters; // that fit into a line
        const char *text, *lastLine;
    };
    auto widthOf = [&](const char* text) { return layOutText(world.service<Fonts>(), text, {"text", 40}).size.x; };
    for (auto& [characters, text, lastLine] :
         {Case{19, "把最後一顆推過去，六顆一起就是全體出擊！", "六顆一起就是全體出擊！"},
          {16, "鎖定了！滾動骰子，大家都會瞄準他。", "大家都會瞄準他。"},
          {16, "好，大家可以一顆接一顆移動所有骰子", "骰子"}, // not after the first word
          {16, "毒菇、火坑、焦油……有人不歡迎客人。", "有人不歡迎客人。"},
          {14, "這份禮物裡有月兔露娜的碎片5個喔", "5個喔"},
          {15, "真勇敢！星光之門每天免費開啟一次。看看誰會走出來。", "一次。看看誰會走出來。"}}) {
        // Room for so many full-width characters, and 1 more against rounding. The first text has
        // 20 characters and 19 fit, yet it must part after the comma, its ninth, which leaves 11
        // for the last line.
        float width = widthOf("一") * static_cast<float>(characters) + 1;
        auto layout = layOutText(world.service<Fonts>(), text, {"text", 40}, width);
        ASSERT_EQ(layout.lineWidths.size(), 2u) << text;
        // The layout tells widths, not words, so the place of the break is checked by measuring
        // the expected last line alone.
        EXPECT_NEAR(layout.lineWidths.back(), widthOf(lastLine), 1) << text;
    }
}

TEST(DistanceFields, TellHowFarTheOutlineIs) {
    constexpr int size = 30, spread = 8, fine = 8;
    // Positive inside, zero on the outline, negative outside. The centre lies off the pixel grid,
    // so the edge pixels are covered to many different degrees.
    auto depth = [](float x, float y) { return 11.3f - std::hypot(x - 14.7f, y - 15.2f); }; // of a disc
    Picture disc(size, size, 1);
    // Each pixel is sampled at the centres of 8 x 8 parts, and the share inside becomes its grey:
    // 32 of 64 give 255 * 32 / 64 = 127.
    for (int place = 0; place < size * size; ++place) {
        int covered = 0;
        for (int part = 0; part < fine * fine; ++part)
            covered +=
                depth(place % size + (part % fine + 0.5f) / fine, place / size + (part / fine + 0.5f) / fine) > 0;
        disc.pixels[place] = static_cast<std::uint8_t>(255 * covered / (fine * fine));
    }
    Picture field = distanceField(disc, spread);
    ASSERT_EQ(field.width, size + 2 * spread);
    for (int y = 0; y < field.height; ++y)
        for (int x = 0; x < field.width; ++x) {
            // The field has a border of 8 on each side, hence x - spread, and 0.5 more for the
            // pixel's centre. The outline lies at 128 and each pixel of distance makes 16: 4
            // inside give 192, 8 outside give 0, and 8 inside give 256, cut to 255.
            float expected = 128 + 128 * depth(x - spread + 0.5f, y - spread + 0.5f) / spread;
            EXPECT_NEAR(*field.at(x, y), std::clamp(expected, 0.f, 255.f), 4) << x << ", " << y;
        }
}

TEST_F(WidgetTest, MarkUpColoursAndCountsForNothing) {
    auto& fonts = world.service<Fonts>();
    TextStyle style{"text", 40};
    auto marked = layOutText(fonts, "a[FF0000]b[00ff0080]c[-]d[-][b]e[/b] [not]", style);
    // Known tags leave no glyph, while "[not]" is no tag and stays, which makes 11. Colours nest:
    // the first [-] goes back from green to red, the second to none.
    ASSERT_EQ(marked.glyphs.size(), std::string("abcde [not]").size());
    EXPECT_FALSE(marked.glyphs[0].colour);
    EXPECT_EQ(marked.glyphs[1].colour, (Colour{1, 0, 0, 1}));
    EXPECT_EQ(marked.glyphs[2].colour->g, 1);
    EXPECT_EQ(marked.glyphs[3].colour, (Colour{1, 0, 0, 1}));
    EXPECT_TRUE(marked.glyphs[4].bold && !marked.glyphs[4].colour && !marked.glyphs[5].bold);
    EXPECT_EQ(withoutMarkUp("[b]Gold[/b] [ffcc00]5[-]"), "Gold 5");
}

TEST_F(WidgetTest, LabelsHaveTheirSizeAtOnce) {
    auto& grows = label(chinese, {300, 10}, Overflow::Grow);
    // The height given was 10; it is read without a frame in between, so the label must have grown
    // within the calls that set it up.
    float height = grows.size().y;
    EXPECT_GT(height, 150);
    grows.setSize({600, 0});
    EXPECT_LT(grows.size().y, height);
    auto& free = label("Level 7", {10, 10}, Overflow::Free);
    float width = free.size().x;
    free.setText("Level 77");
    EXPECT_GT(free.size().x, width);
    auto& shrinks = label("A very long title for so small a place", {200, 40});
    EXPECT_LE(shrinks.textSize().x, 201);
    EXPECT_LE(shrinks.textSize().y, 41);

    auto& line = label("", {100, 40});
    std::string text = "12345678901234567890";
    // Counts the characters to drop from the front until the rest fits into the label. With that
    // many gone the text is at most 100 wide; with one fewer it is wider.
    int dropped = line.offsetToFit(text);
    EXPECT_GT(dropped, 5);
    line.setOverflow(Overflow::Free);
    line.setText(text.substr(dropped));
    EXPECT_LE(line.size().x, 100);
    line.setText(text.substr(dropped - 1));
    EXPECT_GT(line.size().x, 100) << "no more than needed";
}

TEST_F(WidgetTest, AnchorsHoldInTheFrameThatMovedTheirTarget) {
    auto add = [&](const char* name) -> Widget& { return panel.object().addChild(name).add<Sprite>(); };
    // Added in reverse: the children that depend on others come before their targets, so updating
    // them simply in child order would leave them a frame behind.
    Widget &last = add("last"), &middle = add("middle"), &first = add("first");
    // Each right beside the one before, the last as wide as the first.
    last.setAnchors({.left = {&middle.object(), 1, 10}, .right = {&first.object(), 1, 0}});
    middle.setAnchors({.left = {&first.object(), 1, 10}});
    EXPECT_EQ(middle.object().position().x, 110);
    first.object().setPosition({1000, 0, 0});
    world.step();
    // The first sprite's right edge is at 1050, 10 more is the middle one's left edge, and its
    // centre lies 50 further. The last then begins at 1160 + 10.
    EXPECT_EQ(middle.object().position().x, 1110);
    EXPECT_EQ(last.area().min.x + last.object().position().x, 1170);
    middle.clearAnchors();
    first.object().setPosition({0, 0, 0});
    world.step();
    EXPECT_EQ(middle.object().position().x, 1110) << "stays where it was";

    Panel& screen = world.root().addChild("screen").add<Panel>();
    world.service<Screen>() = {1080, 2400};
    auto& background = screen.object().addChild("background").add<Sprite>();
    background.setAnchors({{&screen.object(), 0}, {&screen.object(), 1}, {&screen.object(), 0}, {&screen.object(), 1}});
    EXPECT_EQ(background.size(), glm::vec2(1080, 2400)) << "a taller screen is filled too";
}

TEST_F(WidgetTest, GridsCloseUpAndTablesStackWhatTheyMeasure) {
    auto& grid = panel.object().addChild("grid").add<Grid>();
    grid.cellSize = {100, 50};
    grid.perLine = 2;
    for (int i = 0; i < 4; ++i) grid.object().addChild("cell").add<Sprite>();
    grid.object().child(1).setActive(false);
    grid.reposition();
    // The inactive child takes no cell, so child 2 moves up into the second column and child 3
    // opens the next line, 50 lower.
    EXPECT_EQ(grid.object().child(2).position(), glm::vec3(100, 0, 0));
    EXPECT_EQ(grid.object().child(3).position(), glm::vec3(0, -50, 0));

    auto& table = panel.object().addChild("table").add<Table>();
    table.padding = 10;
    for (float height : {40.f, 100.f, 60.f}) table.object().addChild("row").add<Sprite>().setSize({300, height});
    table.reposition();
    // Rows are placed by their centres: 40 for the row above, 10 of padding and half of this row's
    // 100.
    EXPECT_EQ(table.object().child(1).position().y, -40 - 10 - 50);
    EXPECT_EQ(table.object().child(2).position().y, -40 - 10 - 100 - 10 - 30);
    EXPECT_EQ(areaBelow(table.object(), table.object())->size(), glm::vec2(300, 220));
}

TEST_F(WidgetTest, AnUnchangedPanelKeepsItsPicture) {
    auto& label = this->label("5", {100, 50});
    // Passes a frame and fetches the geometry before reading the version, so that a change made
    // just before has been worked in.
    auto version = [&] {
        world.step();
        panel.geometry();
        return panel.geometryVersion();
    };
    auto before = version();
    EXPECT_EQ(version(), before);
    std::function<void()> changes[] = {[&] { label.setText("6"); }, [&] { label.setColour({1, 0, 0, 1}); },
                                       [&] { label.object().setPosition({5, 0, 0}); },
                                       [&] { panel.object().addChild("more").add<Sprite>(); },
                                       [&] { label.object().setActive(false); }};
    for (auto& change : changes) {
        change();
        auto after = version();
        // Compares with the version after the previous change, not with the first one, so each
        // change must count by itself. The pointer difference names the one that failed.
        EXPECT_NE(after, before) << &change - changes;
        before = after;
    }
    EXPECT_EQ(version(), before);
}
