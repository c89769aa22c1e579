#pragma once
#include "engine/ui/Panel.h"
#include "game/ui/SpineLoader.h"

// A figure with a row of stars at its feet.
class UI_SpineNode : public Component {
public:
    void init(std::string_view spineName, int starCount);
    void SetStars(int count);
    SkeletonAnimation* GetSkeletonAnimation() const { return spinLoader->Spine(); }
    void reset();

    Ref<SpineLoader> spinLoader;
    Ref<Object> starPanel;
    FIELDS(UI_SpineNode, NoFields, spinLoader, starPanel)

protected:
    void onDespawned() override { reset(); }
};
