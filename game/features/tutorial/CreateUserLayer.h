#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Grid.h"
#include "engine/ui/InputField.h"
#include "game/ui/Layer.h"

// A new player's name and star sign, and the code of whoever brought him
class CreateUserLayer : public Layer {
public:
    void init(const LayerInfo&) override;
    void onBackKey() override {}
    void onNameInputChange();
    void OnConfirmClick();

    Ref<InputField> inputName, codeInput;
    Ref<Object> codeFrame;
    Ref<Grid> horoscropeGrid;
    Ref<Button> confirmBtn;
    FIELDS(CreateUserLayer, Layer, inputName, codeInput, codeFrame, horoscropeGrid, confirmBtn)
    OPERATIONS(CreateUserLayer, Layer, OnConfirmClick)

private:
    int horoscope() const; // from 1; 0: none is chosen
    Routine create();
};
