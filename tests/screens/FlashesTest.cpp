/*
 * Watches which layer is visible after each frame while a test walks from one screen to the next,
 * and fails if a layer came to light for less than 0.3 seconds in between. Visibility is worked
 * out from the lobby's covers, the summon stage and the popups lying above the layers. The test
 * clears what was found before each way, so that only the way itself counts, and checks afterwards
 * that it arrived.
 */
#include "game/hub/MissionRoad.h"
#include "game/rewards/SummonStage.h"
#include "game/ui/LoadingPopupController.h"
#include "game/ui/UIRoot.h"
#include "tests/screens/AllScreens.h"

#include <gmock/gmock.h>

namespace {
// Notes screens that come to light for a moment only, on the way from a popup or a screen to the next one.
class Flashes {
public:
    std::vector<std::string> found;

    // Acts only when the visible layer changes, and judges the one that just went: lit at 1.0 and
    // gone at 1.1, it is noted. Darkness counts as no layer, so a short dark spell is never noted
    // itself.
    void look() { // each frame
        Layer* seen = light() < 0.5f ? nullptr : active();
        if (seen == _seen) return;
        double now = World::current().clock.unscaled();
        constexpr double moment = 0.3;
        if (_seen && now - _since < moment) found.push_back(_seen->object().name);
        _seen = seen;
        _since = now;
    }

private:
    // Takes the first active layer in the controller's order and passes over those whose panel is
    // wholly transparent.
    static Layer* active() {
        for (auto& layer : LayerController::GetInstance().layers)
            if (layer && layer->active() && !(layer->mPanel && layer->mPanel->alpha() == 0)) return layer;
        return nullptr;
    }
    static bool aside() { return UIRoot::GetInstance().canvas().x != 0; } // looks at a hero's page
    // The strongest cover counts; they aren't added up.
    static float cover() { // how much the lobby's covers and the summon's own hide
        float dark = 0;
        for (auto* name : {"LobbyFade", "LobbyDarkness"})
            if (auto* panel = UIRoot::GetInstance().scene().find(name); panel && panel->active())
                dark = std::max(dark, panel->component<Panel>()->alpha());
        if (auto* stage = UIRoot::GetInstance().scene().componentBelow<SummonStage>(); stage && stage->active())
            dark = std::max(dark, stage->screenSprite->alpha());
        return dark;
    }
    // Each open popup takes its share of what the ones before it let through: two that hide half
    // leave 0.25, which look() takes for dark.
    static float light() { // how much is seen of what lies below covers and popups
        if (aside()) return 0;
        float light = 1 - cover();
        for (auto& popup : PopupZManager::GetInstance().popupControllers) {
            if (!popup || !popup->isActive()) continue;
            if (auto* wait = dynamic_cast<LoadingPopupController*>(popup.get()))
                light *= 1 - wait->bgSprite->alpha() * wait->basePanel()->alpha();
            else
                light *= 1 - popup->darkness() * (popup->popupPanel ? popup->popupPanel->alpha() : 1);
        }
        return light;
    }

    Ref<Layer> _seen;
    double _since = 0;
};
} // namespace

TEST_F(AllScreens, NoneFlashesOnTheWayToTheNext) {
    ownEverything();
    Loading::LoadScene("LobbyScene");
    ASSERT_TRUE(world.runUntil([] { return isThere("LobbyLayer"); }, 30));
    for (int saying = 0; saying < 4; ++saying) world.run(2), closeAll(world);
    Flashes flashes;
    // Runs after every frame, so a layer that shows for a single one is seen too.
    world.at(World::Stage::AfterFrame).add([&] { flashes.look(); });
    struct Way {
        const char* from;
        std::vector<const char*> taps;
        const char* to;
    };
    for (auto& [from, taps, to] :
         {Way{"LobbyLayer", {"optionBtn", "tipsBtn"}, "TipsLayer"},
          {"HeroInventoryLayer", {"heroGrid/UI_HeroIconNode", "skillUpgradeButton"}, "HeroUpgradeLayer"},
          {"HeroUpgradeLayer", {"back key"}, "HeroInventoryLayer"},
          {"HeroSummonLayer",
           {"heroSummonController/summonOneTimeBtn", "gachaButton", "gachaButton", "gaChaButton"},
           "GachaLayer"},
          {"ItemInventoryLayer",
           {"UI_ChipIconNode", "chipSummonBtn", "GeneralPopup/rightButton", "", "", "", "", "", "touchPanel", ""},
           "ItemInventoryLayer"}}) {
        SCOPED_TRACE(to);
        if (!isThere(from)) hub().push(from), world.run(3);
        closeAll(world);
        // Forgets what flashed while the starting screen was brought up.
        flashes.found.clear();
        for (std::string tap : taps) {
            if (tap == "back key")
                world.press(Key::Back);
            else if (!tap.empty()) // else it only takes its time
                EXPECT_TRUE(world.tap(tap)) << tap;
            world.run(2);
        }
        EXPECT_TRUE(isThere(to));
        EXPECT_THAT(flashes.found, testing::IsEmpty());
    }
    for (auto [type, land] : {std::pair(MissionThemeType::Normal, 1), {MissionThemeType::Tower, -1}}) {
        SCOPED_TRACE(land);
        closeAll(world);
        // Both lands are entered from the lobby, so the second doesn't start from the stages of
        // the first.
        hub().open("LobbyLayer");
        world.run(2);
        flashes.found.clear();
        MissionRoad::openTheme(type, land);
        world.run(3);
        EXPECT_TRUE(isThere("StageLayer"));
        EXPECT_THAT(flashes.found, testing::IsEmpty());
    }
}
