#pragma once
#include "engine/base/Signal.h"
#include "engine/scene/World.h"
#include "game/ui/DialogData.h"

#include <limits>

class DialogPopupController;

// A story dialog: speakers slide in, and each tap brings the next sentence.
struct DialogPopup {
    std::vector<DialogData> dialogDataList;
    bool enableSkipBtn = true;
    std::function<void()> onDialogClose; // at its end, also when skipped; not when another dialog takes its place

    static void ShowDialog(std::vector<DialogData> turns, bool enableSkipBtn = true,
                           std::function<void()> onDialogClose = {});
    static void CloseDialog(); // at once, and tells nobody
    // Shows the dialog and waits until it is gone, whatever ended it; after so many seconds it closes by itself.
    static Routine PlayDialog(std::vector<DialogData> turns, bool enableSkipBtn = true,
                              double longest = std::numeric_limits<double>::infinity());
};

// Shows story dialogs, one at a time.
class PopupQueueController {
public:
    static PopupQueueController& GetInstance() { return World::current().service<PopupQueueController>(); }
    PopupQueueController();

    DialogPopupController* addPopupNow(DialogPopup popup); // in place of the current one
    void closePopup();
    DialogPopupController* getCurrentPopup() const { return _current; }

    Signal<int> skipped; // with the id of the turn: the mission then plays no more dialogs
    bool ENABLE_POPUP = true;

private:
    Ref<DialogPopupController> _current;
};
