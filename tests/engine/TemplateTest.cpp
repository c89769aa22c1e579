/*
 * Feeds JSON templates to Templates, creates objects from them and checks the result: texts,
 * styles, bound fields, and operations called by taps. Adding only registers a template under its
 * name; create() then builds the tree below a given parent, and TestPopup shows how a component is
 * tied to it. The last test goes through mistakes and the messages that name their file and node.
 */
#include "engine/draw/Camera.h"
#include "engine/scene/World.h"
#include "engine/template/Templates.h"
#include "engine/text/TextStore.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Toggle.h"

#include <gtest/gtest.h>

// A component filled from a template. _title binds to the node "title", without the underscore,
// and rows takes rows[0] and rows[1] in order. A Ref without its node is an error, while an
// OptionalRef such as hint may stay empty. Plain values such as price come from the "testPopup"
// entry.
struct TestPopup : Component {
    Ref<Label> _title;
    Ref<Object> okPanel;
    std::vector<Ref<Label>> rows;
    OptionalRef<Object> hint;
    int price = 0;
    std::string answer;
    void ok() { answer = "ok"; }
    // The argument comes from "with" in the template's click.
    void choose(int which) { answer = "choice " + std::to_string(which); }
    FIELDS(TestPopup, NoFields, _title, okPanel, rows, hint, price)
    OPERATIONS(TestPopup, NoOperations, ok, choose)
};
COMPONENT(TestPopup)

namespace {
// The two buttons reuse the Button template; "set" changes the caption inside one of them. The
// cover has a size and a click but nothing to draw, which the last tap relies on.
constexpr auto popup = R"({
    "name": "Popup", "component": "TestPopup", "testPopup": {"price": 30}, "panel": {"depth": 4}, "children": [
        {"name": "title", "label": {"style": "big", "text": "[[common_title]]"}, "at": [0, 180], "size": [600, 60]},
        {"name": "okPanel", "children": [
            {"use": "Button", "name": "okButton", "at": [0, -180], "click": "ok", "set": {"caption": {"label": {"text": "OK"}}}},
            {"use": "Button", "name": "second", "at": [300, -180], "click": {"call": "choose", "with": 2}}]},
        {"name": "cover", "at": [0, 400], "size": [900, 100], "click": {"call": "choose", "with": 3}},
        {"name": "rows[0]", "label": {"text": "a"}}, {"name": "rows[1]", "label": {"text": "b"}}]})";
constexpr auto button = R"({"name": "Button", "size": [200, 80], "sprite": {"depth": 1},
    "children": [{"name": "caption", "label": {"text": "?", "depth": 2}}]})";

struct TemplateTest : testing::Test {
    TemplateTest() {
        world.root().addChild("camera").add<Camera>();
        templates.add(R"({"label": {"big": {"fontSize": 60}}})", "styles.json");
        templates.add(button, "button.json");
        templates.add(popup, "popup.json");
        world.service<TextStore>().set("en", "[[common_title]]", "Shop");
    }
    // Must stand before templates and input, whose initialisers ask it for their services.
    World world;
    Templates& templates = world.service<Templates>();
    Input& input = world.service<Input>();
    void tap(glm::vec2 canvas) {
        // Canvas places count from the middle of a 1080 by 1920 screen, touches from its corner:
        // (10, -170) becomes (550, 790).
        input.touchDown(1, canvas + glm::vec2(540, 960));
        // A step between down and up lets the press be seen in a frame of its own.
        world.step();
        input.touchUp(1, canvas + glm::vec2(540, 960));
        world.step();
    }
};
} // namespace

TEST_F(TemplateTest, BuildsBindsAndAnswersTaps) {
    Object& root = templates.create("Popup", world.root());
    auto& made = *root.component<TestPopup>();
    EXPECT_EQ(made._title->text(), "Shop");
    EXPECT_EQ(made._title->fontSize(), 60);
    EXPECT_EQ(made.price, 30);
    ASSERT_EQ(made.rows.size(), 2u);
    EXPECT_EQ(made.rows[1]->text(), "b");
    EXPECT_EQ(root.find("okButton/caption")->component<Label>()->text(), "OK");
    // The button of 200 by 80 at (0, -180) covers y from -220 to -140, so this lies off its centre
    // but inside.
    tap({10, -170});
    EXPECT_EQ(made.answer, "ok");
    tap({300, -180});
    EXPECT_EQ(made.answer, "choice 2");
    // Above the cover, which ends at y 450, so the answer stays as it was.
    tap({0, 600});
    EXPECT_EQ(made.answer, "choice 2");
    tap({-400, 430});
    EXPECT_EQ(made.answer, "choice 3") << "an invisible cover takes touches on its whole size";
}

TEST_F(TemplateTest, APathLeadsBelowTheNodeOrElseBesideIt) {
    templates.add(R"({"name": "Tabs", "children": [
        {"name": "tab", "toggle": {"panel": "pages/second"}},
        {"name": "pages", "children": [{"name": "first"}, {"name": "second"}]}]})",
                  "tabs.json");
    Object& root = templates.create("Tabs", world.root());
    // The tab has no children, so "pages/second" is looked up from its parent. root.find("second")
    // reaches the same node by its name alone, two levels down.
    EXPECT_EQ(root.find("tab")->component<Toggle>()->panel, root.find("second"));
}

TEST_F(TemplateTest, MistakesFailWithFileAndPlace) {
    // Each pair is a template text and a part of the message it must give. These mistakes show up
    // in create(), not in add().
    std::pair<std::string, std::string> mistakes[] = {
        {R"({"name": "x", "children": [{"name": "y", "component": "Nobody"}]})", "m.json: x/y: no component"},
        {R"({"name": "x", "label": {"colourful": 1}})", "m.json: x: no member colourful"},
        {R"({"name": "x", "label": {"fontSize": "big"}})", "m.json: x: fontSize can't be"},
        {R"({"name": "x", "component": "TestPopup"})", "m.json: x: nothing is called title"},
        {R"({"name": "x", "click": "explode"})", "m.json: x: no operation explode"},
        {R"({"name": "x", "use": "nothing"})", "m.json: x: there is no template nothing"},
        {R"({"name": "x", "use": "x"})", "uses itself"},
        {R"({"name": "x", "children": [{"name": "y", "use": "x"}]})", "uses itself"},
        {R"([{"name": "used"}, {"name": "x", "use": "used", "set": {"captoin": {}}}])",
         "m.json: x: sets something on captoin"},
        {R"({"name": "x", "component": "TestPopup", "children": [{"name": "title", "label": {}}, {"name": "title", "label": {}}]})",
         "x/title: another node of this name"},
        {R"({"name": "x", "component": "TestPopup", "children": [{"name": "rows[1]", "label": {}}, {"name": "rows[0]", "label": {}}]})",
         "x/rows[0]: stands after a later one"},
        {R"({"name": "x", "surprise": 1})", "\"surprise\""}};
    for (auto& [text, expected] : mistakes) {
        // The same file name again replaces the earlier templates, so x may be defined anew in
        // each round.
        templates.add(text, "m.json");
        try {
            templates.create("x", world.root());
            ADD_FAILURE() << text;
        } catch (const TemplateError& error) {
            EXPECT_NE(std::string(error.what()).find(expected), std::string::npos) << error.what();
        }
        // A failed create() must leave no half-built node behind.
        EXPECT_EQ(world.root().find("x"), nullptr);
    }
    // These two already fail in add(): text that is no JSON, and one name twice in a file.
    for (auto* text : {"{", R"([{"name": "twin"}, {"name": "twin"}])"})
        EXPECT_THROW(templates.add(text, "m.json"), TemplateError) << text;
    // The name x belongs to m.json, and a second file can't define it too.
    EXPECT_THROW(templates.add(R"({"name": "x"})", "other.json"), TemplateError);
}
