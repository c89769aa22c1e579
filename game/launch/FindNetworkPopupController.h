#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "game/ui/PopupBaseControllerV2.h"

// The connection is lost. Its button tries again: at once the first time, later after a count-down, so that a crowd of
// players doesn't keep a struggling server down.
class FindNetworkPopupController : public PopupBaseControllerV2 {
public:
    bool enableRetry = true;
    void setDescription(std::string_view text);

    void init() override;
    void onCenterBtnClick() override;
    void onBackBtnClick() override {}

    Ref<Label> textDesc, centerButtonText;
    Ref<Button> centerBtn;
    FIELDS(FindNetworkPopupController, PopupBaseControllerV2, textDesc, centerButtonText, centerBtn)
    OPERATIONS(FindNetworkPopupController, PopupBaseControllerV2, onCenterBtnClick)

    static constexpr int DELAY_TIME = 30; // seconds

protected:
    void showPopUp() override;

private:
    Routine countDown();
    void allowRetry();
};
