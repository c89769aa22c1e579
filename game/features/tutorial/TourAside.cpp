/*
 * Smaller hints beside the main tour, each a routine that checks for itself whether it applies.
 * Two of them find a node or an island on the current layer and point at it through the LobbyTour
 * they are given, one shows a hint until the next tap, and two lead back to an earlier screen
 * after a short pause.
 */
#include "game/features/tutorial/TourAside.h"

#include "engine/anim/Tween.h"
#include "game/core/ObjectExtensions.h"
#include "game/core/UserDefaultZManager.h"
#include "game/features/constellation/ConstellationLayer.h"
#include "game/features/missions/LockedMissionLayer.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/LocalSettingData.h"
#include "game/model/User.h"
#include "game/ui/LayerController.h"
#include "game/ui/widgets/WidgetEventZManager.h"

namespace {
template <class Screen> Screen* current() {
    return dynamic_cast<Screen*>(LayerController::GetInstance().getCurrentLayer());
}
// Zero when the name has no entry.
int lessonId(std::string_view name) {
    auto* id = LocalSettingData::current()->tutorialIDInfoDict.if_contains(name);
    return id ? ObjectExtensions::ToInt(*id) : 0;
}
} // namespace

Routine TourAside::chooseFirstStage(LobbyTour& tour, int theme_id) {
    auto* islands = current<MainMissionLayer>();
    if (!islands || theme_id != lessonId("theme_1")) co_return;
    int stage = lessonId("stage_1");
    auto bonuses = StageBonuses::of(stage);
    // Only the first bonus is asked: once it is claimed, the hint has served.
    if (bonuses.empty() || bonuses.front()->claimed) co_return;
    for (auto* node : islands->mapScrollView->componentsBelow<UI_MapNode>()) {
        if (node->map()->map_id != stage) continue;
        // Saved before pointing, because the tap may lead away and end the routine.
        UserDefaultZManager::GetInstance().Save("7.4", "tuto_stage_progress", FileType::UserDefault);
        co_return co_await tour.point(GuideMark{.tag = "7.4", .finger = {GuideMark::placeOf(node->object())}});
    }
}

Routine TourAside::chooseOwnLand(LobbyTour& tour) {
    auto* islands = current<LockedMissionLayer>();
    if (!islands) co_return;
    int sign = static_cast<int>(User::current()->horoscrope.type);
    for (auto& [theme_id, ofSign] : LocalSettingData::current()->lockedMissionHoroscopeDict) {
        // Signs without an island on this layer are passed over, and the first match ends the
        // loop.
        auto* island = ObjectExtensions::ToInt(ofSign) == sign
                           ? islands->islandOf(ObjectExtensions::ToInt(Value(theme_id)))
                           : nullptr;
        if (!island) continue;
        Ref view(islands->scrollView.get());
        // Decides where the view scrolls: from 0, an island at 300 takes it to -300, while one at
        // -200 leaves it at 0.
        float place = island->object().position().x, now = view->object().position().x;
        // moveBy takes a distance, so each new position is turned into the difference from the
        // present one.
        co_await change<float>([=] { return view->object().position().x; },
                               [=](float x) { view->moveBy({x - view->object().position().x, 0}); },
                               now > place ? 0 : -place, 0.07f)
            .ease(Ease::InQuint)
            .target(view->object());
        co_return co_await tour.point(GuideMark{.tag = "14.2", .finger = {GuideMark::placeOf(island->object())}});
    }
}

Routine TourAside::hintAtStage() {
    co_await seconds(1.5);
    // Shared with the listener, so that the flag outlives the routine if that ends during the
    // wait.
    auto tapped = std::make_shared<bool>(false);
    auto& taps = WidgetEventZManager::GetInstance().onClick;
    auto listener = taps.add([tapped](Object&) { *tapped = true; });
    Guide guide(GuideMark{.tag = "7.6.3", .finger = {{0, 0}}, .cover = false});
    co_await until([tapped] { return *tapped; });
    taps.remove(listener);
}

Routine TourAside::backToConstellations() {
    co_await seconds(0.5);
    auto& layers = LayerController::GetInstance();
    auto* constellations = layers.GetLayer<ConstellationLayer>();
    // Goes back only if the constellations lie directly beneath; otherwise another screen would
    // appear.
    if (constellations && constellations == layers.previousLayer.get()) layers.removeLayer();
}

Routine TourAside::backToMissions() {
    co_await seconds(1);
    LobbySceneController::GetInstance().open("MainMissionLayerV2");
}
