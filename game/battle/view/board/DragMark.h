#pragma once
#include "engine/anim/ParticleSystem.h"
#include "game/battle/board/Dice.h"

// The ring under the finger. A die that is dragged leaves a trail in its element's colour, white if it has several.
class DragMark : public Component {
public:
    void show(const Dice* held); // none: there is no die under the finger yet
    void hide();                 // the trail goes by itself

    Ref<Object> full, faint;                // rings, while a die is held and while none is
    std::vector<Ref<ParticleSystem>> tails; // by element; the last is for several
    FIELDS(DragMark, NoFields, full, faint, tails)

protected:
    void onSpawned() override { hide(); }

private:
    glm::vec3 _place{0};
    double _moved = 0; // when it did so last
};
