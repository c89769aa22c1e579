/*
 * Converts between the world, the viewport and the screen's pixels, and keeps the list of enabled
 * cameras. A point passes through the view matrix, the plain projection and then the lens.
 * viewportToWorld() undoes these steps by hand in reverse, so a change to the lens or the
 * projection must be made in both directions. The ray for a touch is built on that way back.
 */
#include "engine/draw/Camera.h"

#include "engine/scene/World.h"

#include <glm/gtc/matrix_transform.hpp>

#include <algorithm>

COMPONENT(Camera)

Rect visibleCanvas(const Screen& screen) {
    float wanted = canvasSize.x / canvasSize.y;
    // One side keeps the canvas's size and the other grows. A screen of 1080 by 2400 sees 1080 by
    // 2400 units, a square one 1920 by 1920.
    glm::vec2 size = screen.aspect() > wanted ? glm::vec2(canvasSize.y * screen.aspect(), canvasSize.y)
                                              : glm::vec2(canvasSize.x, canvasSize.x / screen.aspect());
    return Rect::around({0, 0}, size);
}

float unitsPerPixel(const Screen& screen) {
    return visibleCanvas(screen).size().x / static_cast<float>(screen.width);
}

std::optional<glm::vec3> Ray::onPlaneY(float y) const {
    float way = (y - origin.y) / direction.y;
    // Written as a negation so that NaN is refused as well: a ray that lies in the plane gives 0 /
    // 0. Negative ways, behind the origin, fail too.
    if (!(way >= 0 && way < 1e6f)) return {}; // parallel ones too
    return origin + direction * way;
}

void Camera::onEnabled() {
    world().service<Cameras>().all.push_back(this);
}
void Camera::onDisabled() {
    std::erase(world().service<Cameras>().all, this);
}

const Screen& Camera::screen() const {
    return world().service<Screen>();
}

float Camera::aspect() const {
    if (!target) return screen().aspect();
    auto pixels = target->size();
    return pixels.x / pixels.y;
}

glm::mat4 Camera::viewMatrix() const {
    return glm::inverse(glm::translate(glm::mat4(1), object().worldPosition()) *
                        glm::mat4_cast(object().worldRotation()));
}

glm::vec2 Camera::lensOffset() const {
    // As a share of half the visible canvas, which is how clip space counts: x 270 on a canvas
    // 1080 wide gives 0.5.
    return lensCentre / (visibleCanvas(screen()).size() / 2.f);
}

glm::mat4 Camera::projectionMatrix() const {
    glm::mat4 lens(1);
    lens[0][0] = lens[1][1] = lensZoom;
    // The shift is multiplied by w along with the point, so after the division x becomes (x -
    // offset) * zoom, also in perspective. With offset 0.5 and zoom 2, 0.5 goes to 0 and 1 to 1.
    lens[3] = glm::vec4(-lensOffset() * lensZoom, 0, 1);
    return lens * plainProjection();
}

glm::mat4 Camera::plainProjection() const {
    if (!orthographic)
        return glm::perspectiveLH(glm::radians(fieldOfView), aspect(), std::max(nearPlane, 0.01f), farPlane);
    float half = size;
    // On a screen narrower than the canvas the view grows in height so the width still fits:
    // 0.5625 / 0.45 = 1.25 turns 960 into 1200.
    if (fitsCanvas) half *= std::max(1.f, canvasSize.x / canvasSize.y / aspect());
    return glm::orthoLH(-half * aspect(), half * aspect(), -half, half, nearPlane, farPlane);
}

glm::vec3 Camera::worldToViewport(const glm::vec3& world) const {
    glm::vec4 seen = viewMatrix() * glm::vec4(world, 1);
    glm::vec4 shown = projectionMatrix() * seen;
    // z is the distance in the view, not the projected depth, so that viewportToWorld() can take
    // the result back.
    return {shown.x / shown.w * 0.5f + 0.5f, shown.y / shown.w * 0.5f + 0.5f, seen.z};
}

glm::vec3 Camera::viewportToWorld(const glm::vec3& viewport) const {
    glm::mat4 projection = plainProjection();
    // In perspective w equals the distance, so multiplying by it undoes the division in
    // worldToViewport().
    float w = orthographic ? 1 : viewport.z;
    glm::vec2 point = (glm::vec2(viewport) * 2.f - 1.f) / lensZoom + lensOffset();
    glm::vec4 seen(point.x * w / projection[0][0], point.y * w / projection[1][1], viewport.z, 1);
    return glm::vec3(glm::inverse(viewMatrix()) * seen);
}

glm::vec3 Camera::worldToScreen(const glm::vec3& world) const {
    return worldToViewport(world) * glm::vec3(screen().width, screen().height, 1);
}
glm::vec3 Camera::screenToWorld(const glm::vec3& pixels) const {
    return viewportToWorld(pixels / glm::vec3(screen().width, screen().height, 1));
}

Ray Camera::ray(glm::vec2 pixels) const {
    glm::vec3 from = screenToWorld({pixels, orthographic ? nearPlane : 0.1f});
    glm::vec3 to = screenToWorld({pixels, orthographic ? farPlane : 10.f});
    return {from, glm::normalize(to - from)};
}

std::vector<Camera*> Cameras::inOrder() const {
    auto order = all;
    // Stable, so cameras of equal depth keep the order in which they were enabled.
    std::ranges::stable_sort(order, {}, &Camera::depth);
    return order;
}

Camera* Cameras::drawing(int layer) const {
    Camera* found = nullptr;
    for (auto* camera : inOrder())
        if (camera->draws(layer)) found = camera;
    return found;
}
