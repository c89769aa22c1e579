#pragma once
#include "engine/draw/Camera.h"
#include "engine/ui/Sprite.h"

// Shows the solid shapes below its object as a flat picture, on the TextureWidget beside it, so popups cover them like
// anything else. They stand where the widget lies, and a unit is as large as on the canvas.
class SolidView : public Component {
public:
    FIELDS(SolidView, NoFields)

protected:
    void onCreated() override;
    void onEnabled() override;

private:
    std::shared_ptr<Texture> _target;
};
