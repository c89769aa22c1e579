#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/rewards/SummonPrice.h"
#include "game/ui/PopupBaseControllerV2.h"

// The question before credit or tickets go: RIGHT summons. It also says what is left afterwards.
class HeroSummonPopupController : public PopupBaseControllerV2 {
public:
    static PopupAnswer Ask(const SummonPrice& price, bool eleven);

    Ref<Label> popupTitle, requireDesc, requireLabel, leftButtonText, rightButtonText;
    Ref<Sprite> sign;
    FIELDS(HeroSummonPopupController, PopupBaseControllerV2, popupTitle, requireDesc, requireLabel, leftButtonText,
           rightButtonText, sign)
};
