#pragma once
#include "engine/input/Input.h"
#include "engine/ui/Label.h"
#include "engine/ui/Panel.h"
#include "game/ui/DialogPopup.h"
#include "game/ui/SpineLoader.h"

// The window of a story dialog. DialogPopup shows it.
class DialogPopupController : public Component {
public:
    void play(DialogPopup popup);
    void onDialogClick() { _tapped = true; } // the next sentence, the next speaker, or the end
    void onSkipBtnClick();

    Ref<Panel> popupPanel;
    Ref<Widget> dimBG;
    Ref<Object> heightContainer, dialogContainer, spineContainer, skipBtnContainer, downArrowSprite;
    Ref<Label> displayNameLabel, contentLabel;
    Ref<SpineLoader> characterLoader;
    Ref<SkeletonAnimation> emotionBubble;
    FIELDS(DialogPopupController, NoFields, popupPanel, dimBG, heightContainer, dialogContainer, spineContainer,
           skipBtnContainer, downArrowSprite, displayNameLabel, contentLabel, characterLoader, emotionBubble)
    OPERATIONS(DialogPopupController, NoOperations, onDialogClick, onSkipBtnClick)

protected:
    void onDespawned() override;

private:
    Routine run();
    void arrange(const DialogData* before); // the speaker and the box come to their places
    void enterSpeaker();
    void idle();
    Routine stir(float delay); // the sentence's sound and emotion
    Routine leave();
    const DialogData& turn() const { return _popup.dialogDataList[_turn]; }

    DialogPopup _popup;
    std::optional<InputLock> _answerable;
    std::size_t _turn = 0, _sentence = 0;
    bool _tapped = false, _skipped = false;
};
