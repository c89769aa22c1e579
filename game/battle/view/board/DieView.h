#pragma once
#include "engine/draw/Mesh.h"
#include "engine/scene/Object.h"
#include "game/battle/board/Dice.h"

#include <deque>

// One die as the player sees it. It follows the rules' die: steps wait in a queue and are rolled one by one, so that it
// tips over every edge that the real one did.
class DieView : public Component {
public:
    void init(const Dice& dice);    // stands on its cell at once
    void setLook(const Dice& dice); // its faces
    void roll(Direction direction);
    bool resting() const { return _steps.empty(); }
    void setMarked(bool marked);                // then it hops, and pulses
    void setDim(float dim) { _dim = dim; }      // 0 to 1: sinks and greys
    Routine openLid(bool open, float duration); // of a chest

    Mesh& mesh() const { return *_mesh; }
    IntVector2 cell() const { return _cell; }
    float height = 0; // above its cell
    float size = 1;
    float pulse = 0; // from -1 to 1, the same for all dice

protected:
    void onCreated() override;
    void onFrame() override;

private:
    void place();
    void showGoal();

    Ref<Mesh> _mesh, _goal;
    Ref<Object> _hinge;
    IntVector2 _cell;
    DiceOrientation _orientation; // shown, without the step that is under way
    std::deque<Direction> _steps;
    float _rolled = 0; // of the first step, 0 to 1
    bool _marked = false;
    float _hopped = 0; // 0 to 1, since it was marked
    float _lift = 0;   // by that hop
    float _dim = 0;
};

glm::quat rotationOf(const DiceOrientation& orientation);
