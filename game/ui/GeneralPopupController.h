#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/Toggle.h"
#include "game/ui/PopupBaseControllerV2.h"

// A message with an OK button (CENTER), or a question with Cancel (LEFT) and OK (RIGHT), by its popupName. The back key
// answers BACK. The button texts may be replaced; they last as long as the popup.
//
//     if (co_await GeneralPopupController::Ask("[[popup_quit_game]]") == PopupButton::RIGHT) quit();
class GeneralPopupController : public PopupBaseControllerV2 {
public:
    // Shown at once, given back by itself. Texts may be keys.
    static PopupAnswer Ask(std::string_view description, std::string_view title = "[[popup_title]]");
    static PopupAnswer Tell(std::string_view description, std::string_view title = "[[popup_title]]",
                            std::string_view button = "[[common_ok_button]]");
    static PopupAnswer AskAgain(std::string_view problem); // whether to try once more
    // A question whose buttons say what follows
    static PopupAnswer Choose(std::string_view description, std::string_view left, std::string_view right);

    void init() override;
    void setTitle(std::string_view text);
    void setDescription(std::string_view text);

    Ref<Object> okPanel, confirmPanel;
    Ref<Label> popupTitle, textDesc, leftButtonText, centerButtonText, rightButtonText;
    FIELDS(GeneralPopupController, PopupBaseControllerV2, okPanel, confirmPanel, popupTitle, textDesc, leftButtonText,
           centerButtonText, rightButtonText)

protected:
    void showPopUp() override;
    virtual bool endsAroundText() const { return true; }
    bool fades() const override { return false; }

private:
    void fitWindow();
    float _spared = 0; // of the window's height
    static PopupAnswer showOnce(PopupName kind, std::string_view description, std::string_view title,
                                std::string_view button = "[[common_ok_button]]",
                                std::string_view otherButton = "[[common_cancel_button]]");
};

// The same with a box to tick: `isChecked()` when a button is reported.
class GeneralCheckBoxPopupController : public GeneralPopupController {
public:
    void setCheckBoxLabel(std::string_view text);
    bool isChecked() const { return checkBox->value(); }
    Ref<Toggle> checkBox;
    Ref<Label> checkBoxText;
    FIELDS(GeneralCheckBoxPopupController, GeneralPopupController, checkBox, checkBoxText)
};
