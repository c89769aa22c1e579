#pragma once
#include "game/ui/PopupBaseControllerV2.h"

class UI_GameHints;

// Explains something: the tips with these numbers, to leaf through.
class TipsPopupController : public PopupBaseControllerV2 {
public:
    std::vector<int> showSpecifiedTipsIdList; // none: all
    // Shown at once, and given back by itself. A button's tips are counted under its name.
    static PopupAnswer Show(std::vector<int> tips, const std::string& button = {});

    Ref<UI_GameHints> gameHints;
    FIELDS(TipsPopupController, PopupBaseControllerV2, gameHints)

protected:
    void showPopUp() override;
};
