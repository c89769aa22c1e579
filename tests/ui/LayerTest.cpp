/*
 * Tests the controller that keeps screens in a stack and lets one hide before the next one shows.
 * The test layers have no real animation: hiding and showing each wait 0.2 seconds, so a change
 * takes about 0.4 and the checks can fall into a chosen phase of it. While a change runs, further
 * ones are refused, and several tests make sure that this lock opens again after an error, a
 * stopped routine, a refusal to leave or the loss of the whole scene.
 */
#include "engine/template/Templates.h"
#include "game/ui/LayerController.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/UIRoot.h"

#include <gmock/gmock.h>

namespace {
struct PlainLayer : Layer {
    struct Info : LayerInfo {
        int tab = 0;
    };
    void init(const LayerInfo& info) override { tab = valuesOf<Info>(info).tab; }
    // Differs from the 0 in Info, so a layer that init never reached can be told from one opened
    // with the default.
    int tab = -1;
    float takes = 0.2f;
    bool fails = false;
    Routine showing() override { return move(); }
    Routine hiding() override { return move(); }
    Routine move() {
        // As move is a coroutine, the exception ends up in its routine and is not thrown at
        // whoever called showing or hiding.
        if (fails) throw std::runtime_error("no such picture");
        co_await seconds(takes);
    }
};
// The layers need classes of their own because GetLayer looks for the exact class. Object,
// template and class share one name, which lets the tests compare names alone.
struct HomeLayer : PlainLayer {};
struct ShopLayer : PlainLayer {};
struct StageLayer : PlainLayer {};
COMPONENT(HomeLayer)
COMPONENT(ShopLayer)
COMPONENT(StageLayer)

struct Layers : testing::Test {
    World world;
    LayerController& controller = LayerController::GetInstance();
    PlainLayer::Info info;
    Layers() {
        for (std::string name : {"HomeLayer", "ShopLayer", "StageLayer"})
            world.service<Templates>().add(
                R"({"name": ")" + name + R"(", "component": ")" + name + R"(", "panel": {}})", name);
    }
    // One second is longer than hiding and showing together, so the change is over when this
    // returns.
    Layer* open(const char* name) {
        Layer* layer = controller.addLayer(name, info);
        world.run(1);
        return layer;
    }
    std::vector<std::string> stack() {
        std::vector<std::string> names;
        for (auto& layer : controller.layers) names.push_back(layer->object().name);
        return names;
    }
    // Joins the names of all active layers. If two were visible at once the result would be both
    // names in a row, so comparing with one name also proves that the others are hidden.
    std::string shown() {
        std::string names;
        for (auto& layer : controller.layers)
            if (layer->object().active()) names += layer->object().name;
        return names;
    }
};
using testing::ElementsAre;
} // namespace

TEST_F(Layers, OneHidesBeforeTheNextShows) {
    open("HomeLayer");
    info.tab = 2;
    auto* shop = controller.addLayer("ShopLayer", info);
    EXPECT_EQ(shown(), "HomeLayer");
    EXPECT_EQ(controller.addLayer("StageLayer", info), nullptr) << "a second tap during the change opens nothing";
    // At 0.25 seconds the home layer's 0.2 are over and the shop is in the middle of its own.
    // After another 0.25 both have ended.
    world.run(0.25);
    EXPECT_EQ(shown(), "ShopLayer");
    EXPECT_EQ(shop->getLayerState(), Layer::LayerState::SHOWING);
    world.run(0.25);
    EXPECT_TRUE(controller.isAllLayerStaticOrHidden());
    EXPECT_EQ(controller.GetLayer<ShopLayer>()->tab, 2);
    EXPECT_EQ(controller.GetLayer<PlainLayer>(), nullptr) << "only exactly this class";
}

TEST_F(Layers, GoingBackAndStartingAnew) {
    open("HomeLayer");
    open("ShopLayer");
    open("StageLayer");
    EXPECT_THAT(stack(), ElementsAre("HomeLayer", "ShopLayer", "StageLayer"));
    controller.removeLayer();
    world.run(1);
    EXPECT_EQ(shown(), "ShopLayer");
    EXPECT_EQ(controller.previousLayer, controller.GetLayer<HomeLayer>());
    // Replacing changes the top entry and leaves the one below, so the stack keeps two entries
    // however often it is done.
    for (auto* next : {"StageLayer", "ShopLayer"}) {
        controller.replaceLayer(next, info);
        world.run(1);
        EXPECT_EQ(shown(), next);
        EXPECT_THAT(stack(), ElementsAre("HomeLayer", next));
    }

    open("StageLayer");
    // The stack is Home, Shop, Stage at this point. Bringing the shop to the top drops the layer
    // below it as well as the one above.
    controller.ShowLayerOnTop(controller.GetLayer<ShopLayer>());
    world.run(1);
    EXPECT_THAT(stack(), ElementsAre("ShopLayer"));
    controller.removeLayer(); // nothing to go back to
    world.run(1);
    EXPECT_EQ(shown(), "ShopLayer");

    auto& home = controller.CreateLayer("HomeLayer", info);
    // A layer that still shows is not taken into the stack, and its index stays -1. After Hide has
    // run its time the same call works, and removeLayer then goes back to it.
    controller.InsertHiddenLayerAt(0, home); // not hidden yet
    EXPECT_EQ(controller.GetLayerIndex(home), -1);
    home.Hide();
    world.run(1);
    controller.InsertHiddenLayerAt(0, home);
    controller.removeLayer();
    world.run(1);
    EXPECT_THAT(stack(), ElementsAre("HomeLayer"));
}

TEST_F(Layers, AScreenThatIsNotReadyYetStaysCovered) {
    auto& cover = world.root().addChild("cover").add<Panel>();
    cover.object().setActive(false);
    open("HomeLayer");
    // The cover must outlast the whole change: at 0.3 seconds the shop is active but still
    // showing, and at 0.6 it is done and the cover is gone.
    controller.addLayer("ShopLayer", info)->AssignTransition(cover);
    world.run(0.3); // the one has gone, the other asks the server
    EXPECT_EQ(shown(), "ShopLayer");
    EXPECT_TRUE(cover.active());
    world.run(0.3);
    EXPECT_FALSE(cover.active());
}

TEST_F(Layers, NothingKeepsTheStackLocked) {
    static_cast<PlainLayer*>(open("HomeLayer"))->fails = true;
    Layer* shop = controller.addLayer("ShopLayer", info); // the home layer's animation fails
    EXPECT_EQ(shown(), "ShopLayer");
    // Showing is cut off halfway. The layer must still end up STATIC, or the controller would wait
    // for it forever and refuse every later change.
    shop->stopRoutines();
    EXPECT_EQ(shop->getLayerState(), Layer::LayerState::STATIC);

    std::string order;
    controller.addLayer("StageLayer", info);
    // The first callback starts a new change, so the second has to wait for that one too. It then
    // sees the shop; had both run in the same idle moment, it would still have seen the stage.
    controller.whenIdle([&] {
        order += "a";
        controller.removeLayer();
    });
    controller.whenIdle([&] { order += controller.currentLayer->object().name; });
    EXPECT_EQ(order, "");
    world.run(2);
    EXPECT_EQ(order, "aShopLayer");
}

TEST_F(Layers, AScreenSavesBeforeItIsLeftOrStays) {
    struct TeamLayer : PlainLayer {
        bool refused = true;
        int* saves = nullptr;
        Returning<bool> leaving() override {
            ++*saves;
            co_await seconds(1);
            // True means that the layer stays and false lets it go. The count is kept in the
            // test's own variable, so it can be read after the layer has been removed.
            co_return refused;
        }
    };
    open("HomeLayer");
    auto& team = UIRoot::GetInstance().scene().addChild("Team").add<TeamLayer>();
    int saves = 0;
    team.saves = &saves;
    controller.switchLayer(team);
    world.run(1);

    // A Ref becomes empty when its layer is destroyed, which a plain pointer could not tell.
    // Saving takes a second: at 0.5 the stack is locked, and at 1.5 the refusal has come and the
    // new shop is destroyed.
    Ref<Layer> shop = controller.addLayer("ShopLayer", info);
    world.run(0.5);
    EXPECT_EQ(controller.addLayer("StageLayer", info), nullptr) << "while it saves";
    world.run(1);
    EXPECT_EQ(controller.currentLayer, &team);
    EXPECT_FALSE(shop) << "nobody will ever open it";

    team.refused = false;
    controller.removeLayer();
    world.run(2);
    EXPECT_EQ(shown(), "HomeLayer");
    EXPECT_EQ(saves, 2);
}

TEST_F(Layers, ASceneTakesItsLayersAlong) {
    Ref<Layer> home = open("HomeLayer");
    auto& list = home->object().addChild("List");
    list.addChild("Row");
    UIRoot::GetInstance().scene().destroy();
    EXPECT_FALSE(home || controller.currentLayer);
    PoolHelper::DespawnChildren(PoolType::UI, list); // a page that ends clears its list: it must come to an end
    controller.init();
    controller.addLayer("ShopLayer", info);
    EXPECT_EQ(shown(), "ShopLayer") << "at once: nothing has to hide";
}
