#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/ui/PopupBaseControllerV2.h"

// Where to find what a hero needs to grow
class ItemTipsPopupController : public PopupBaseControllerV2 {
public:
    enum class itemTipsType { Coin = 1, SkillMaterial, Material };
    static PopupAnswer Show(itemTipsType type);

    Ref<Sprite> sign;
    Ref<Label> tipsLabel;
    FIELDS(ItemTipsPopupController, PopupBaseControllerV2, sign, tipsLabel)
};
