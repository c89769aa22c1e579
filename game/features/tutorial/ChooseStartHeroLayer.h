#pragma once
#include "engine/ui/Button.h"
#include "game/features/talents/HeroPortrait.h"
#include "game/heroes/UI_TeamHeroNode.h"
#include "game/ui/Layer.h"
#include "game/ui/guide/Guide.h"

// A new player meets his first hero, before he tells who he is himself. The story gives its heroes away without it.
class ChooseStartHeroLayer : public Layer {
public:
    void init(const LayerInfo&) override;
    void Show() override;
    void onBackKey() override {}
    void onHeroClick(); // shows him from close by
    void onConfirmBtnClick();
    void showArrow(); // a finger that goes from hero to hero until he has tapped one

    Ref<UI_TeamHeroNode> hero;
    Ref<HeroPortrait> heroLoader;
    Ref<SkeletonAnimation> zoneCursor; // under whom he has chosen
    Ref<Sprite> elementIcon;
    Ref<Label> nameLabel;
    FIELDS(ChooseStartHeroLayer, Layer, hero, heroLoader, zoneCursor, elementIcon, nameLabel)
    OPERATIONS(ChooseStartHeroLayer, Layer, onHeroClick, onConfirmBtnClick)

private:
    std::optional<Guide> _arrow;
    HeroDataPtr _hero;
};
