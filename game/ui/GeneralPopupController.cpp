/*
 * Builds message and question popups and shows the buttons that fit their kind. The static
 * functions end in showOnce, which creates the popup, sets kind and texts, and returns the answer
 * to wait for. When it is shown, showPopUp picks the panel by popupName and fitWindow draws the
 * window in around the description, so both have to be set before.
 */
#include "game/ui/GeneralPopupController.h"

#include "engine/text/TextStore.h"
#include "game/ui/PopupZManager.h"

COMPONENT(GeneralPopupController)
COMPONENT(GeneralCheckBoxPopupController)

PopupAnswer GeneralPopupController::showOnce(PopupName kind, std::string_view description, std::string_view title,
                                             std::string_view button, std::string_view otherButton) {
    auto& popup = PopupZManager::Create<GeneralPopupController>("GeneralPopup");
    popup.popupName = kind;
    popup.setTitle(title);
    popup.setDescription(description);
    popup.leftButtonText->setText(localised(otherButton));
    // OK and confirm have separate labels for the accepting button; both get the text, whichever
    // panel is shown later.
    for (auto& label : {popup.centerButtonText, popup.rightButtonText}) label->setText(localised(button));
    return PopupZManager::ShowOnce(popup);
}
PopupAnswer GeneralPopupController::Ask(std::string_view description, std::string_view title) {
    return showOnce(PopupName::POPUP_GENERAL_CONFIRM, description, title);
}
PopupAnswer GeneralPopupController::Tell(std::string_view description, std::string_view title,
                                         std::string_view button) {
    return showOnce(PopupName::POPUP_GENERAL_OK, description, title, button);
}
PopupAnswer GeneralPopupController::AskAgain(std::string_view problem) {
    // Trying again is the right button, so RIGHT is the answer that means yes, as with Ask.
    return Choose(problem, "[[common_cancel_button]]", "[[common_try_again]]");
}
PopupAnswer GeneralPopupController::Choose(std::string_view description, std::string_view left,
                                           std::string_view right) {
    // showOnce takes the accepting button first, so right goes before left here.
    return showOnce(PopupName::POPUP_GENERAL_CONFIRM, description, "[[popup_title]]", right, left);
}

void GeneralPopupController::init() {
    centerButtonText->setText(localised("[[common_ok_button]]"));
    rightButtonText->setText(localised("[[common_ok_button]]"));
    leftButtonText->setText(localised("[[common_cancel_button]]"));
}
void GeneralPopupController::setTitle(std::string_view text) {
    popupTitle->setText(localised(text));
}
void GeneralPopupController::setDescription(std::string_view text) {
    textDesc->setText(localised(text));
}

void GeneralPopupController::showPopUp() {
    bool confirm = popupName == PopupName::POPUP_GENERAL_CONFIRM;
    // A kind in neither group hides both panels and so has no buttons from here.
    bool ok = popupName == PopupName::POPUP_GENERAL_OK || popupName == PopupName::POPUP_DOWNLOAD_FAIL ||
              popupName == PopupName::POPUP_INVALID_ACCESS_TOKEN || popupName == PopupName::POPUP_FORCE_UPDATE;
    confirmPanel->setActive(confirm);
    okPanel->setActive(ok);
    // Subclasses with more below the text, such as the one with pictures, turn this off and keep
    // the authored size.
    if (endsAroundText()) fitWindow();
}

// What the text leaves free goes: the window's edges, and all that lies between them and the text, move nearer.
void GeneralPopupController::fitWindow() {
    constexpr float least = 120;
    auto& text = textDesc->object();
    // A label 300 high with 180 of text has 120 to spare. Text below 120 counts as 120, and text
    // that overflows leaves 0. The label must be at least 120 high, or the clamp's bounds would
    // cross.
    float spare = textDesc->size().y - std::clamp(textDesc->textSize().y, least, textDesc->size().y);
    // The difference from last time, so that showing again doesn't shrink twice: first 0 - 120 =
    // -120, and later, with a spare of 50, 120 - 50 = 70, which lets the window grow again.
    float nearer = std::exchange(_spared, spare) - spare;
    auto& window = *text.parent()->component<Widget>();
    window.setSize(window.size() + glm::vec2(0, nearer));
    for (auto& part : text.parent()->children())
        if (float above = part->position().y - text.position().y)
            part->setPosition(part->position() + glm::vec3(0, above > 0 ? nearer / 2 : -nearer / 2, 0));
}

void GeneralCheckBoxPopupController::setCheckBoxLabel(std::string_view text) {
    checkBoxText->setText(localised(text));
}
