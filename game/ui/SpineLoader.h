#pragma once
#include "engine/anim/SkeletonAnimation.h"
#include "engine/ui/TouchArea.h"
#include "game/ui/PoolHelper.h"

// Shows one figure by its asset key ("#hero_21-spine"), or the unknown hero if nobody has drawn it.
class SpineLoader : public Component {
public:
    SkeletonAnimation* Load(std::string_view spineName, Object* container = nullptr, PoolType pool = PoolType::UI);
    void reset(); // gives the figure back

    SkeletonAnimation* Spine() const { return _spine; }
    const std::string& SpineName() const { return _spineName; }
    bool success() const { return _success; } // the wanted figure was found

    glm::vec3 InitialScale() const { return _initialScale; }
    void Bright() { tint({}); }
    void Dim() { tint({50 / 255.f, 50 / 255.f, 50 / 255.f}); }

    FIELDS(SpineLoader, NoFields, _spineName, _initialScale)

protected:
    void onCreated() override;
    void onDespawned() override { reset(); }

private:
    void tint(const Colour& colour) {
        if (_spine) _spine->setColour(colour);
    }
    std::string _spineName;
    glm::vec3 _initialScale{1};
    Ref<SkeletonAnimation> _spine;
    PoolType _pool = PoolType::UI;
    bool _success = false;
};

// Makes an area take touches wherever the figure stands, as tall and wide as it was drawn.
void fitToFigure(TouchArea& area, const SkeletonAnimation& figure);
