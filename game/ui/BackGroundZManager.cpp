/*
 * Swaps the background object under the camera and slides it within the room that its cover has
 * beyond the visible canvas. Following a view and scrollBG both end in shift, which clamps the
 * offset and moves the object to _place plus that offset.
 */
#include "game/ui/BackGroundZManager.h"

#include "engine/anim/Tween.h"
#include "engine/base/Log.h"
#include "engine/template/Templates.h"
#include "engine/ui/CoverScreen.h"
#include "engine/ui/ScrollView.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/UIRoot.h"

void BackGroundZManager::heroDetailBg(BGTag tag) {
    if (!_camera) _camera = World::current().service<Cameras>().drawing(static_cast<int>(RenderLayer::Default));
    if (!_camera) return logError("Main Camera not found");
    // CurrentBGTag gives None once the object is gone, so the same tag can then be spawned again
    // although _tag still holds it.
    if (tag == CurrentBGTag()) return;
    std::string name = "Background_" + std::string(enumName(tag));
    // Checked before the despawn, so that a tag without a template leaves the present background
    // standing.
    if (tag != BGTag::None && !World::current().service<Templates>().has(name)) return;
    PoolHelper::QuickDespawn(PoolType::UI3D, _background);
    _tag = tag;
    _background = tag == BGTag::None ? nullptr : PoolHelper::QuickSpawn(PoolType::UI3D, name, &_camera->object());
    _offset = {0, 0};
    if (_background) _place = _background->position();
}

void BackGroundZManager::setObserverForScrollingBg(ScrollView& view) {
    _following.stop();
    _following = World::current().start(follow(&view));
}

Routine BackGroundZManager::follow(Ref<ScrollView> view) {
    constexpr float share = 1 / 20.f;
    float start = view->panel().object().position().x, followed = 0;
    for (; view; co_await nextFrame()) {
        // A panel 200 units left of its start gives -200 / 20 = -10. An inactive view gives 0,
        // which brings the background back.
        float way = view->active() ? (view->panel().object().position().x - start) * share : 0;
        // Moves on a change alone, or a resting view would restart the tween in each frame and
        // undo what scrollBG did.
        if (way != std::exchange(followed, way)) shift({way, 0});
    }
    shift({0, 0});
}

void BackGroundZManager::scrollBG(float dx, float dy) {
    shift(_offset + glm::vec2(dx, dy));
}

void BackGroundZManager::shift(glm::vec2 offset) {
    auto* cover = _background ? _background->component<CoverScreen>() : nullptr;
    if (!cover) return;
    auto& world = World::current();
    // Room on each side: a cover 1400 wide over a canvas of 1280 may go 60 either way. A smaller
    // cover gives a negative number, raised to 0 below so that the clamp's bounds stay in order.
    auto spare = (cover->size * glm::vec2(_background->scale()) - visibleCanvas(world.service<Screen>()).size()) / 2.f;
    spare = glm::max(spare, 0.f);
    _offset = glm::clamp(offset, -spare, spare);
    world.service<Tweens>().stop(this);
    moveTo(*_background, _place + glm::vec3(_offset, 0), 0.1f).id(this);
}
