/*
 * Steers the board and field cameras as one and plays full-screen effects. The zoom and move
 * methods change only stored values, mostly through tweens; onAfterFrame then combines them with
 * the shake and writes the result to both lenses. init has to come first, since it builds the
 * field, its camera, the shaken object and the dark layer that the other methods use. Flash and
 * banner live in the UI scene and come from the pool.
 */
#include "game/battle/view/display/UIController.h"

#include "engine/anim/Tween.h"
#include "engine/scene/World.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/SoundZManager.h"
#include "game/ui/UIRoot.h"

#include <glm/common.hpp>

COMPONENT(UIController)

void UIController::init(Camera& boardCamera) {
    _boardCamera = &boardCamera;
    _field = &object().addChild("Field");
    _field->setLayer(static_cast<int>(RenderLayer::Hero));
    _field->add<Panel>();
    _fieldCamera = &_field->addChild("Field Camera").add<Camera>();
    _fieldCamera->depth = 10; // over the board, under the widgets
    _fieldCamera->layers = 1u << static_cast<int>(RenderLayer::Hero);
    // Draws nothing: the shake moves this object, and onAfterFrame adds its position to the lens
    // centre.
    _shaking = &_field->addChild("Shaking");

    Object& dim = _field->addChild("Color Layer");
    _colorLayer = &dim.add<Panel>();
    _colorLayer->setSortingOrder(fieldDim);
    auto& shade = dim.add<Sprite>();
    shade.setSprite("plain");
    shade.setColour({0.05f, 0.03f, 0.16f, 0.62f});
    shade.setSize(canvasSize * 6.f);
    dim.setActive(false);
    callAfterEachFrame();
}

// --- The camera

void UIController::cameraZoomTo(float scale, float duration) {
    auto& tweens = world().service<Tweens>();
    tweens.stop(&_zoom);
    // The lens wants a magnification, so a share of 0.5 becomes a zoom of 2. The scale must not be
    // zero.
    change<float>([this] { return _zoom; }, [this](float zoom) { _zoom = zoom; }, 1 / scale, duration)
        .id(&_zoom)
        .target(object());
}

void UIController::moveCameraTo(glm::vec2 point, float duration) {
    _target = nullptr;
    _point = point;
    // Starts from the centre last shown, so a move that interrupts another does not jump.
    _from = _centre;
    world().service<Tweens>().stop(&_way);
    _way = 0;
    change<float>([] { return 0.f; }, [this](float way) { _way = way; }, 1, duration).id(&_way).target(object());
}

void UIController::mainCameraFollowTarget(Object& target, glm::vec2 offset, float duration) {
    moveCameraTo(offset, duration);
    // Set after moveCameraTo, which clears the target. From here on _point counts as the offset
    // from it.
    _target = &target;
}

Tween UIController::shakeCamera(float duration) {
    world().service<Tweens>().complete(_shaking.get()); // else the camera would stay where two at once have left it
    return shake(*_shaking, {16, 24, 0}, duration, 50, 130);
}

glm::vec2 UIController::goal() const {
    return _target ? glm::vec2(_target->position()) + _point : _point;
}

void UIController::onAfterFrame() {
    // The goal is worked out anew each frame, so the camera stays with a target that walks. From 0
    // to a goal of 300, a _way of 0.5 gives 150; at 1 the centre is the goal itself.
    _centre = glm::mix(_from, goal(), _way);
    for (auto& camera : {_boardCamera, _fieldCamera}) {
        if (!camera) continue;
        camera->lensCentre = _centre + glm::vec2(_shaking->position());
        camera->lensZoom = _zoom;
    }
}

// --- Full-screen effects

void UIController::setColorLayerEnabled(bool enabled, float duration) {
    Object& layer = _colorLayer->object();
    if (!enabled && !layer.activeSelf()) return;
    // Only a layer that was off starts transparent; one that is still fading out turns back from
    // its present shade.
    if (enabled && !layer.activeSelf()) _colorLayer->setAlpha(0);
    layer.setActive(true);
    // A fade still under way would pull against the new one.
    world().service<Tweens>().stop(_colorLayer.get());
    auto fade = fadeTo(*_colorLayer, enabled ? 1 : 0, duration).id(_colorLayer.get());
    // Switched off when the fade has ended, since doing it now would cut the fade short.
    if (!enabled) fade.onEnd([&layer] { layer.setActive(false); });
}

Tween UIController::showWhiteColorEffect() {
    Object* flash = PoolHelper::QuickSpawn(PoolType::UI, "WhiteFlash", &UIRoot::GetInstance().scene());
    auto* panel = flash->component<Panel>();
    panel->setAlpha(0.9f);
    return fadeTo(*panel, 0, 0.5f).onEnd([flash] { PoolHelper::QuickDespawn(PoolType::UI, flash); });
}

Routine UIController::showBanner(std::string text, std::string_view sound, std::string_view effect, double hold,
                                 float height) {
    // Held as a Ref, because the banner may be gone after one of the waits; the last line checks
    // for that.
    Ref<Object> banner = PoolHelper::QuickSpawn(PoolType::UI, "BattleBanner", &UIRoot::GetInstance().scene());
    banner->componentBelow<Label>()->setText(std::move(text));
    SoundZManager::Play(sound);
    if (!effect.empty())
        if (auto* shown = FXLManager::playGFX(effect, &UIRoot::GetInstance().scene()))
            shown->object().setPosition({0, height, 0});
    constexpr float half = 560; // of the banner
    // Half the visible width plus half the banner: at a width of 1080 this is 540 + 560 = 1100,
    // just out of sight.
    float outside = visibleCanvas(world().service<Screen>()).size().x / 2 + half;
    banner->setPosition({-outside, height, 0});
    co_await moveTo(*banner, {0, height, 0}, 0.3f).ease(Ease::OutBack);
    co_await seconds(hold);
    co_await moveTo(*banner, {outside, height, 0}, 0.2f).ease(Ease::InCubic);
    if (banner) PoolHelper::QuickDespawn(PoolType::UI, banner);
}

// --- Places

glm::vec3 UIController::between(const Camera& from, const Camera& to, glm::vec3 point) const {
    auto seen = from.worldToViewport(point);
    // Takes x and y from where the first camera sees the point, and the depth from where the
    // second sees the origin, as depths of two cameras do not compare.
    return to.viewportToWorld({seen.x, seen.y, to.worldToViewport({0, 0, 0}).z});
}
glm::vec3 UIController::fromFieldToUI(glm::vec3 point) const {
    return between(*_fieldCamera, UIRoot::GetInstance().camera(), point);
}
glm::vec3 UIController::fromBoardToUI(glm::vec3 point) const {
    return between(*_boardCamera, UIRoot::GetInstance().camera(), point);
}
