/*
 * Shows a web page in a popup whose sheet follows the page's length. Opening hides the sheet,
 * starts a timed wait and loads the page; whichever comes first, the loaded signal or the wait's
 * first step, calls fitSheet(), and the opening animation holds until that has made the sheet
 * visible. Commands from the page go through obey(), which closes the popup or, by leaveFor(),
 * puts off a screen or theme until it has closed.
 */
#include "game/hub/WebviewPopupController.h"

#include "engine/base/Log.h"
#include "engine/text/TextStore.h"
#include "engine/ui/FitScreen.h"
#include "game/hub/LobbySceneController.h"
#include "game/hub/MissionRoad.h"

#include <charconv>

COMPONENT(WebviewPopupController)

void WebviewPopupController::onCreated() {
    PopupBaseControllerV2::onCreated();
    page->loaded.add(this, [this](bool success) {
        if (!success) logError("the web page couldn't be loaded: {}", url);
        words->setText(success ? "" : localised("[[popup_try_again_later]]"));
        // Otherwise the wait would go on and write its loading text over a page that is already
        // there.
        stopRoutine("wait");
        fitSheet();
        btnClose->setActive(true);
    });
    page->message.add(this, [this](const std::string& command, const PageView::Message& arguments) {
        if (isActive()) obey(command, arguments);
    });
    world().pauseChanged.add(this, [this](bool paused) {
        if (paused && isActive()) close(true);
    });
}

void WebviewPopupController::showPopUp() {
    btnClose->setActive(false);
    sheet->object().setActive(false);
    words->setText("");
    start(showWait(), "wait");
    page->load(url);
}
Routine WebviewPopupController::showWithAnimation() {
    popupPanel->setAlpha(hardly);
    co_await until([this] { return sheet->object().activeSelf(); }); // it comes with its page
    co_await PopupBaseControllerV2::showWithAnimation();
}
void WebviewPopupController::fitSheet() {
    constexpr float shortest = 300, longest = 1600, margin = 50;
    auto& window = page->view->panel();
    auto text = areaBelow(page->blocks->object(), page->object(), false);
    // Without a text area the height is 300. A text 1000 high gives a window of 1000 and a sheet
    // of 1100, and the close button goes 550 above the sheet's position.
    float height = std::clamp(text ? text->size().y : 0, shortest, longest + 2 * FitScreen::spare(world()));
    window.setSize({window.size().x, height});
    page->view->toStart();
    sheet->object().setActive(true);
    sheet->setSize({sheet->size().x, height + 2 * margin});
    btnClose->setPosition({btnClose->position().x, sheet->object().position().y + sheet->size().y / 2, 0});
}
Routine WebviewPopupController::showWait() { // most pages are there at once
    co_await seconds(0.3);
    fitSheet();
    words->setText(localised("[[common_loading]]"));
    co_await seconds(2.7); // then he may leave
    btnClose->setActive(true);
}
void WebviewPopupController::closePopUp() {
    stopRoutine("wait");
}

void WebviewPopupController::leaveFor(std::function<void()> next) {
    if (!leads) return close(true);
    // After what its opener does then, which is to give it back
    onPopupDidClose = [done = std::move(onPopupDidClose), next = std::move(next)] {
        // done() may destroy the handler that holds this function, and next with it, so a copy on
        // the stack is run afterwards.
        auto go = next;
        if (done) done();
        go();
    };
    close(true);
}

void WebviewPopupController::obey(const std::string& command, const PageView::Message& arguments) {
    if (command == "close") return close(true);
    auto argument = [&](const char* name) {
        auto found = arguments.find(name);
        return found == arguments.end() ? nullptr : &found->second;
    };
    if (command == "move") {
        auto* place = argument("l");
        if (!place) return;
        static const std::map<std::string, std::string_view> screens{{"shop", "Shop2Layer"},
                                                                     {"summon", "HeroSummonLayer"},
                                                                     {"credit", "BuyZephraAnLayer"},
                                                                     {"package", "BuyGiftPackLayer"},
                                                                     {"mail", "NotificationLayer"}};
        auto screen = screens.find(*place);
        // A move without a place is ignored, while one to a place that isn't in the table closes
        // the popup.
        if (screen == screens.end()) return close(true);
        return leaveFor([name = screen->second] { LobbySceneController::GetInstance().open(name); });
    }
    if (command == "theme") {
        auto* id = argument("id");
        int theme = 0;
        // The number must end where the text ends: "12" gives 12, "12a" stops at the a and closes
        // the popup. An empty text would pass that test, so it is checked by itself.
        if (!id || std::from_chars(id->data(), id->data() + id->size(), theme).ptr != id->data() + id->size() ||
            id->empty())
            return close(true);
        leaveFor([theme] { MissionRoad::openTheme(MissionThemeType::None, theme); });
    }
}
