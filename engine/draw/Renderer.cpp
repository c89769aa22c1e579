/*
 * Draws the world's cameras in order, and only when the picture would differ from the last. look()
 * writes what decides the picture into a string of bytes, which drawChanges() compares with that
 * of the last drawn frame. draw() clears the window, then runs the solid and the flat pass for
 * each camera. Both passes share one set of textures, which is tidied after the last camera.
 */
#include "engine/draw/Renderer.h"

#include "engine/assets/PictureReader.h"
#include "engine/draw/Camera.h"
#include "engine/draw/DrawQuality.h"
#include "engine/draw/Drawable.h"
#include "engine/draw/FlatPass.h"
#include "engine/draw/SolidPass.h"
#include "engine/scene/World.h"
#include "engine/text/Fonts.h"

#include <glm/gtc/matrix_transform.hpp>

#include <algorithm>
#include <type_traits>
#include <utility>

namespace {
constexpr Colour border{0.078f, 0.047f, 0.173f}; // as what covers a screen
}

struct Renderer::Gl {
    GlTextures textures;
    SolidPass solid;
    FlatPass flat;
};

Renderer::Renderer(World& world) : _world(world), _gl(std::make_unique<Gl>()) {
    world.service<Screen>().copy = [this] {
        draw();         // the last picture is gone once it was handed to the window
        _drawn.clear(); // which may lack what was only read for this one
        return capture();
    };
}
Renderer::~Renderer() {
    // The callback holds `this`, so it mustn't outlive the renderer.
    _world.service<Screen>().copy = nullptr;
}

bool Renderer::look() {
    _seen.clear();
    bool waits = !_world.service<PictureReader>().complete();
    // Raw bytes stand for a value only if the type holds it directly, hence the assertion. A
    // string, for example, would add its address and not its text.
    auto add = [this](const auto& value) {
        static_assert(std::is_trivially_copyable_v<std::remove_cvref_t<decltype(value)>>);
        _seen.append(reinterpret_cast<const char*>(&value), sizeof value);
    };
    // The address doesn't tell that pixels changed, so rows still to be uploaded ask for another
    // frame.
    auto addTexture = [&](const std::shared_ptr<Texture>& texture) {
        add(texture.get());
        if (texture && texture->changedFrom < texture->changedTo) waits = true;
    };
    auto& screen = _world.service<Screen>();
    add(screen.width), add(screen.height), add(screen.left), add(_world.service<DrawQuality>().level);
    for (auto* camera : _world.service<Cameras>().inOrder()) {
        add(camera->projectionMatrix()), add(camera->viewMatrix());
        // The alpha of -1 tells a camera without background from one with a clear black one.
        add(camera->target.get()), add(camera->background.value_or(Colour{0, 0, 0, -1}));
        for (auto* mesh : _world.service<Meshes>().all) {
            // The same test as in SolidPass::draw(), so changes to meshes that aren't drawn cause
            // no frame.
            if (!camera->draws(mesh->object().layer) || !mesh->shape || mesh->tint.a <= 0) continue;
            add(mesh->shape.get()), add(mesh->object().worldMatrix()), add(mesh->tint), add(mesh->glow);
            add(mesh->ground.value_or(-1e9f)), add(mesh->materials);
            addTexture(mesh->texture);
        }
        for (auto* drawable : _world.service<Drawables>().all) {
            float alpha = drawable->drawAlpha();
            if (!camera->draws(drawable->drawLayer()) || alpha <= 0) continue;
            auto& geometry = drawable->geometry();
            auto* clip = drawable->drawClip();
            if (geometry.batches.empty() || (clip && clip->area.empty())) continue;
            add(drawable->drawOrder()), add(drawable->geometryVersion()), add(alpha);
            if (clip) add(clip->area), add(clip->softness);
            for (auto& batch : geometry.batches) addTexture(batch.texture);
        }
    }
    // Batches of text don't name the font texture, so it is added here.
    addTexture(_world.service<Fonts>().texture());
    return waits || _seen != _drawn;
}

bool Renderer::drawChanges(bool exposed) {
    // look() has to run even when the window was exposed, since it fills what is swapped in below.
    if (!look() && !exposed) return false;
    _drawn.swap(_seen);
    draw();
    return true;
}

void Renderer::draw() {
    auto& [textures, solid, flat] = *_gl;
    _counts = {};
    textures.uploads = flat.uploads = 0;
    auto& screen = _world.service<Screen>();
    // The viewport doesn't limit glClear; the scissor does, so a camera's background stays within
    // the screen.
    auto drawOnScreen = [&] {
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        glViewport(screen.left, 0, screen.width, screen.height);
        glScissor(screen.left, 0, screen.width, screen.height);
        glEnable(GL_SCISSOR_TEST);
    };
    glEnable(GL_BLEND);
    // Expects colours that are already multiplied by their alpha, as the shader of the solid pass
    // gives them.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    drawOnScreen();
    // The first clear covers the whole window, with the strips beside the screen.
    glDisable(GL_SCISSOR_TEST);
    Colour behind = screen.left > 0 ? border : Colour{0, 0, 0};
    glClearColor(behind.r, behind.g, behind.b, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    for (auto* camera : _world.service<Cameras>().inOrder()) {
        if (camera->target) {
            // The scissor has the screen's measures and would cut off parts of the target.
            glDisable(GL_SCISSOR_TEST);
            textures.drawInto(camera->target);
        } else {
            drawOnScreen();
        }
        if (auto& colour = camera->background) {
            // Multiplied to suit the blending: red at alpha 0.5 is cleared as (0.5, 0, 0, 0.5).
            glClearColor(colour->r * colour->a, colour->g * colour->a, colour->b * colour->a, colour->a);
            glClear(GL_COLOR_BUFFER_BIT);
        }
        // Each camera starts anew, so its shapes cover those of earlier cameras, and the shadows
        // find a stencil of 0.
        glClear(GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
        glm::mat4 viewProjection = camera->projectionMatrix() * camera->viewMatrix();
        if (camera->target) viewProjection = glm::scale(glm::mat4(1), {1, -1, 1}) * viewProjection; // rows from the top
        // Turning the picture over also reverses how triangles wind. Without this, culling would
        // remove the outer sides in targets.
        glFrontFace(camera->target ? GL_CW : GL_CCW);
        _counts.drawCalls += solid.draw(_world.service<Meshes>().all, *camera, viewProjection, textures);
        _counts.drawCalls += flat.draw(_world, *camera, viewProjection, textures);
    }
    _counts.uploads = textures.uploads + flat.uploads;
    textures.forgetUnused();
    flat.forgetUnused();
}

Picture Renderer::capture() const {
    auto& screen = _world.service<Screen>();
    Picture picture(screen.width, screen.height), upright(screen.width, screen.height);
    // The last camera may have left its target bound.
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glReadPixels(screen.left, 0, screen.width, screen.height, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
    for (int y = 0; y < screen.height; ++y) {
        // GL hands out the lowest row first: at a height of 720, row 0 of the result is row 719 of
        // what was read.
        auto* row = picture.at(0, screen.height - 1 - y);
        std::copy(row, row + screen.width * 4, upright.at(0, y));
        // The window's alpha is left over from blending, and the copy is to be opaque.
        for (int x = 0; x < screen.width; ++x) upright.at(x, y)[3] = 255;
    }
    return upright;
}
