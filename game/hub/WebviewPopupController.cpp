#include "game/hub/WebviewPopupController.h"

#include "engine/base/Log.h"
#include "engine/device/WebPage.h"
#include "engine/draw/Camera.h"
#include "engine/scene/World.h"
#include "game/hub/LobbySceneController.h"
#include "game/hub/MissionRoad.h"

#include <charconv>

COMPONENT(WebviewPopupController)

namespace {
int freeAbove() { // for the close button
    return World::current().service<Screen>().height * 8 / 100;
}
} // namespace

void WebviewPopupController::onCreated() {
    PopupBaseControllerV2::onCreated();
    auto& page = WebPage::GetInstance();
    page.loaded.add(this, [this](bool success) {
        if (!isActive()) return;
        stopRoutine("close button");
        if (success)
            WebPage::GetInstance().show(freeAbove());
        else
            logError("the web page couldn't be loaded: {}", url);
        btnClose->setActive(true);
    });
    page.message.add(this, [this](const std::string& command, const WebPage::Message& arguments) {
        if (isActive()) obey(command, arguments);
    });
    page.wantsToClose.add(this, [this] {
        if (isActive()) close(true);
    });
}

void WebviewPopupController::showPopUp() {
    btnClose->setActive(false);
    start(showBtnClose(), "close button");
    auto& page = WebPage::GetInstance();
    if (!url.empty()) page.load(url);
    page.show(freeAbove());
}
Routine WebviewPopupController::showBtnClose() { // however long the page takes
    co_await seconds(3);
    btnClose->setActive(true);
}
void WebviewPopupController::closePopUp() {
    stopRoutine("close button");
    WebPage::GetInstance().hide();
}
void WebviewPopupController::onBackBtnClick() {
    WebPage::GetInstance().hide();
    PopupBaseControllerV2::onBackBtnClick();
}

void WebviewPopupController::leaveFor(std::function<void()> next) {
    if (!leads) return close(true);
    // After what its opener does then, which is to give it back
    onPopupDidClose = [done = std::move(onPopupDidClose), next = std::move(next)] {
        auto go = next;
        if (done) done();
        go();
    };
    close(true);
}

void WebviewPopupController::obey(const std::string& command, const WebPage::Message& arguments) {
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
        if (screen == screens.end()) return close(true);
        return leaveFor([name = screen->second] { LobbySceneController::GetInstance().open(name); });
    }
    if (command == "theme") {
        auto* id = argument("id");
        int theme = 0;
        if (!id || std::from_chars(id->data(), id->data() + id->size(), theme).ptr != id->data() + id->size() ||
            id->empty())
            return close(true);
        leaveFor([theme] { MissionRoad::openTheme(MissionThemeType::None, theme); });
    }
}
