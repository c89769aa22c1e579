#pragma once
#include "engine/ui/InputField.h"
#include "engine/ui/Label.h"
#include "game/features/constellation/ConstellationController2.h"
#include "game/ui/PopupBaseControllerV2.h"

// Where on the sky to look, in whole degrees
class CoordinatePopupController : public PopupBaseControllerV2 {
public:
    void init() override;
    void onRightBtnClick() override; // only with two numbers
    Signal<SkyPlace> chosen;

    Ref<InputField> xInput, yInput;
    Ref<Label> titelLabel, okBtnLabel, cancelBtnLabel;
    FIELDS(CoordinatePopupController, PopupBaseControllerV2, xInput, yInput, titelLabel, okBtnLabel, cancelBtnLabel)

private:
    std::optional<SkyPlace> place() const;
};
