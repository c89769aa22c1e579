#pragma once
#include "engine/ui/Label.h"
#include "game/ui/PopupBaseControllerV2.h"

// No place for another hero: LEFT buys places, CENTER opens the player's heroes, RIGHT leaves.
//
//     if (HeroLimitPopupController::isFull()) co_await HeroLimitPopupController::Ask();
class HeroLimitPopupController : public PopupBaseControllerV2 {
public:
    static bool isFull(int newHeroes = 1); // would so many more be too many?
    static std::string question();         // with how many there are: eleven may have come into the last place
    // Does by itself what LEFT and CENTER promise, and asks again if the player finds the price of places too high. The
    // last answer; LEFT as well if there is room. The text is the last button's.
    static Returning<PopupButton> Ask(std::string_view leave = "[[common_cancel_button]]");

    Ref<Label> popupTitle, popupDesc, leftButtonText, centerButtonText, rightButtonText;
    FIELDS(HeroLimitPopupController, PopupBaseControllerV2, popupTitle, popupDesc, leftButtonText, centerButtonText,
           rightButtonText)
};
