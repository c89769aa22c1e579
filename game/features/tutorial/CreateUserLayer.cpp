/*
 * Takes a new player's name, star sign and referral code, and registers him with the server.
 * Confirming checks the entries and starts a routine that waits for the reply, stores the reward,
 * moves the tutorial on and loads the map scene. If no reward comes back, none of that happens and
 * the player stays here.
 */
#include "game/features/tutorial/CreateUserLayer.h"

#include "engine/text/TextStore.h"
#include "engine/text/Utf8.h"
#include "engine/ui/Toggle.h"
#include "game/core/InfoController.h"
#include "game/core/UserDefaultZManager.h"
#include "game/model/LocalSettingData.h"
#include "game/model/ProfileRequests.h"
#include "game/model/TrackingHelper.h"
#include "game/model/Tuto_Data.h"
#include "game/net/ServerConnection.h"
#include "game/purchases/SpecialOfferZManager.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/Loading.h"

COMPONENT(CreateUserLayer)

void CreateUserLayer::init(const LayerInfo&) {
    auto settings = LocalSettingData::current();
    codeFrame->setActive(settings->toggleReferral == 1);
    inputName->changed.add(this, [this] { onNameInputChange(); });
    inputName->setLimit(settings->maxUserNameLength);
    inputName->setText(localised("[[common_default_user_name]]"));
    inputName->focusChanged.add(this, [this](bool typing) { // his own name doesn't follow the one given beforehand
        std::string given = localised("[[common_default_user_name]]");
        // On focus the default name is cleared, and on leaving an empty field it returns. A name
        // such as "Anna" matches neither case and stays.
        if (inputName->text() == (typing ? given : "")) inputName->setText(typing ? "" : given);
    });
}

void CreateUserLayer::onNameInputChange() {
    // Covers the name alone; the sign is checked on confirmation.
    confirmBtn->setTouchable(!isBlank(inputName->text()));
}

int CreateUserLayer::horoscope() const { // the signs stand in the order of their codes
    int code = 0;
    // Counts the toggles until one is on: the third gives 3. The order of the toggles in the grid
    // thus decides which code is sent.
    for (auto* sign : horoscropeGrid->object().componentsBelow<Toggle>()) {
        ++code;
        if (sign->value()) return code;
    }
    return 0;
}

void CreateUserLayer::OnConfirmClick() {
    if (isBlank(inputName->text()) || horoscope() == 0)
        GeneralPopupController::Tell("[[popup_fill_userInfo]]");
    else if (!runsRoutine("create"))
        start(create(), "create");
}

Routine CreateUserLayer::create() {
    Profile profile{.name = inputName->text(), .zodiac = horoscope(), .referralCode = codeInput->text()};
    auto reward = co_await ServerConnection::GetInstance().ask(ActionCompleteTutorial(profile));
    // The routine ends here without a trace, so he can confirm again.
    if (!reward) co_return;
    TrackingHelper::checkUserPlayProgress(UserStep::Create_User);
    // Copied only after the wait, since a copy from before it would undo what the reply brought.
    Tuto_Data tutorial = *Tuto_Data::current(); // the reply has brought a new one
    tutorial.completeTutoReward = std::move(*reward);
    InfoController::GetInstance().setInstanceInfo(std::move(tutorial));
    // Has to follow the storing of the copy, which still holds the earlier phase and would
    // overwrite this one.
    Tuto_Data::setPhase(Tuto_Phase::FirstHeroes);
    UserDefaultZManager::GetInstance().Save("", "asset_ver", FileType::UserDefault); // all pictures from now on
    SpecialOfferZManager::GetInstance().updateSpecialOffers();
    // The scene changes last, once the reward and the phase are in place for it.
    Loading::LoadScene("Tuto_MapScene");
}
