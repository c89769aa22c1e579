/*
 * A popup with one scroll view, which is put back to its start each time the popup is shown.
 */
#pragma once
#include "engine/ui/ScrollView.h"
#include "game/ui/PopupBaseControllerV2.h"

// Who made the game
class CreditPagePopupController : public PopupBaseControllerV2 {
public:
    Ref<ScrollView> scrollView;
    FIELDS(CreditPagePopupController, PopupBaseControllerV2, scrollView)

protected:
    void showPopUp() override { scrollView->toStart(); }
};
