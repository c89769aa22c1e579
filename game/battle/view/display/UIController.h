#pragma once
#include "engine/anim/Tween.h"
#include "engine/draw/Camera.h"
#include "engine/ui/Panel.h"
#include "game/ui/FXLManager.h"

// In which order the field is drawn. Units keep theirs by their places; whoever strikes comes to the front.
enum FieldOrder {
    fieldDim = 5,
    fieldBehind = 10,
    fieldUnits = 100,
    fieldInfo = 150,
    fieldEffects = 200,
    fieldNumbers = 300
};

// The cameras of a battle: the board's, and that of the field where the units stand. Both look through one lens, so
// that close-ups take everything along. The field measures in canvas units, like the widgets in front of it.
class UIController : public Component {
public:
    void init(Camera& boardCamera);
    Object& field() const { return *_field; }

    // --- Close-ups. `scale` is the share of the screen that fills it then: 0.5 shows everything twice as large.
    void cameraZoomTo(float scale, float duration);
    void moveCameraTo(glm::vec2 point, float duration);
    void mainCameraFollowTarget(Object& target, glm::vec2 offset, float duration);
    void resetCamera(float duration) { moveCameraTo({0, 0}, duration), cameraZoomTo(1, duration); }
    Tween shakeCamera(float duration = 0.3f);
    bool isCameraAtCentre() const { return !_target && _point == glm::vec2(0); }

    // --- Full-screen effects
    void setColorLayerEnabled(bool enabled, float duration); // darkens everything behind the units
    Tween showWhiteColorEffect();
    // A line across the screen, with an effect behind it
    static constexpr float betweenFighters = 400, aboveHeroes = 560; // over no face
    Routine showBanner(std::string text, std::string_view sound, std::string_view effect = {}, double hold = 0.9,
                       float height = betweenFighters);

    // --- Places
    glm::vec3 fromFieldToUI(glm::vec3 point) const;
    glm::vec3 fromBoardToUI(glm::vec3 point) const;

protected:
    void onAfterFrame() override;

private:
    glm::vec3 between(const Camera& from, const Camera& to, glm::vec3 point) const;
    glm::vec2 goal() const;

    Ref<Camera> _boardCamera, _fieldCamera;
    Ref<Object> _field, _shaking, _target;
    Ref<Panel> _colorLayer;
    glm::vec2 _point{0}; // where the camera goes, or how it stands to its target
    glm::vec2 _from{0}, _centre{0};
    float _zoom = 1, _way = 1;
};
