#pragma once
#include "engine/draw/Camera.h"
#include "engine/draw/Drawable.h"
#include "engine/scene/ComponentType.h"
#include "engine/ui/Sprite.h"
#include "game/features/constellation/ConstellationController2.h"

// The far sky, all around: its colours, its mist and thousands of small lights. It never changes, so it costs nothing.
class SkyDome : public Component, public Drawable {
public:
    void setSeed(int seed); // each constellation has a sky of its own
    int drawLayer() const override { return object().layer; }
    DrawOrder drawOrder() const override { return {0, -10}; }
    const Geometry& geometry() override;
    FIELDS(SkyDome, NoFields)

protected:
    void onEnabled() override;
    void onDisabled() override;

private:
    int _seed = 0;
    Geometry _geometry;
};

// A constellation's sky in the round behind a screen, with the camera in its middle.
class SkyView : public Component {
public:
    static SkyView* open(int constellation); // close it with PoolHelper::QuickDespawn(PoolType::UI3D, …)
    // Upright for whoever looks there, and as large as on the canvas
    Object* put(std::string_view templateName, SkyPlace place, float distance = starDistance);
    void look(const glm::quat& rotation, float fieldOfView = 60);

    static constexpr float starDistance = 10;

    Ref<Camera> starCamera;
    Ref<SkyDome> skyBox;
    Ref<Object> figurePlace, stars;
    Ref<Sprite> figure;
    FIELDS(SkyView, NoFields, starCamera, skyBox, figurePlace, stars, figure)

protected:
    void onCreated() override;
};
