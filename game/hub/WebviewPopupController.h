#pragma once
#include "engine/ui/Label.h"
#include "game/hub/PageView.h"
#include "game/ui/PopupBaseControllerV2.h"

// A web page inside the game. The page may close itself and lead on to a screen or a theme.
class WebviewPopupController : public PopupBaseControllerV2 {
public:
    std::string url;
    bool leads = false; // to screens; else such a link only closes it

    Ref<Object> btnClose;
    Ref<Label> words; // in place of a page
    Ref<PageView> page;
    Ref<Widget> sheet;
    FIELDS(WebviewPopupController, PopupBaseControllerV2, btnClose, words, page, sheet)

protected:
    void onCreated() override;
    void showPopUp() override;
    Routine showWithAnimation() override;
    void closePopUp() override;

private:
    void fitSheet(); // as long as its page, where the screen has room for it
    Routine showWait();
    void obey(const std::string& command, const std::map<std::string, std::string>& arguments);
    void leaveFor(std::function<void()> next);
};
