#include "game/features/lobby/AccountPopups.h"

#include "engine/device/SocialLogin.h"
#include "engine/device/System.h"
#include "game/model/LocalSettingData.h"
#include "game/ui/GeneralPopupController.h"

COMPONENT(LoginOptionPopupController)
COMPONENT(CreateAccountPopupController)
COMPONENT(AccountLoginPopupController)

void showFAQs() {
    if (auto address = LocalSettingData::current()->helpShiftURL; !address.empty())
        System::GetInstance().openPage(address);
}

// --- How to play

void LoginOptionPopupController::showPopUp() {
    *wish = {};
    supportBtn->setActive(!LocalSettingData::current()->helpShiftURL.empty());
}
void LoginOptionPopupController::ShowCS() {
    showFAQs();
}

void LoginOptionPopupController::choose(AccountWish::Deed deed, BindAccountType with) {
    if (popStatus() != PopupState::NORMAL || wish->with != BindAccountType::None) return;
    *wish = {deed, with, {}};
    if (with == BindAccountType::FacebookAccount)
        start(logInAtNetwork(deed == AccountWish::Deed::LogIn));
    else
        press(PopupButton::LEFT);
}

Routine LoginOptionPopupController::logInAtNetwork(bool anew) {
    auto& network = SocialLogin::GetInstance();
    if (anew && network.loggedIn()) { // perhaps as somebody else
        network.logOut();
        co_await until([&network] { return !network.loggedIn(); });
    }
    bool success = network.loggedIn();
    if (!success) co_await network.logIn(success);
    if (success && network.loggedIn()) {
        wish->credentials = {network.userId(), network.token(), "", ""};
        press(PopupButton::LEFT);
    } else {
        *wish = {};
    }
}

// --- Name and password

void CreateAccountPopupController::showPopUp() {
    auto settings = LocalSettingData::current();
    *wish = {};
    accountIDInput->setLimit(settings->maxLoginNameLength);
    for (auto& input : {passwordInput, confirmPasswordInput}) input->setLimit(settings->maxPasswordLength);
    checkbox->set(settings->togglePrivacy);
    privacyBtn->setActive(!settings->tncURL.empty());
}

std::string CreateAccountPopupController::Validate() const {
    if (accountIDInput->text().empty() || passwordInput->text().empty() || confirmPasswordInput->text().empty())
        return "[[popup_fill_all_info]]";
    if (passwordInput->text() != confirmPasswordInput->text()) return "[[popup_pwd_not_same]]";
    return checkbox->value() ? "" : "[[popup_accept_policy]]";
}

void CreateAccountPopupController::onRightBtnClick() {
    if (popStatus() != PopupState::NORMAL) return;
    if (auto problem = Validate(); !problem.empty()) { // what he has typed stays
        GeneralPopupController::Tell(problem);
        return;
    }
    *wish = {AccountWish::Deed::Create,
             BindAccountType::GameAccount,
             {"", "", accountIDInput->text(), passwordInput->text()}};
    press(PopupButton::RIGHT);
}
void CreateAccountPopupController::ShowPrivacy() {
    System::GetInstance().openPage(LocalSettingData::current()->tncURL);
}

void AccountLoginPopupController::showPopUp() {
    auto settings = LocalSettingData::current();
    *wish = {};
    accountIDInput->setLimit(settings->maxLoginNameLength);
    passwordInput->setLimit(settings->maxPasswordLength);
}
void AccountLoginPopupController::onRightBtnClick() {
    if (popStatus() != PopupState::NORMAL) return;
    if (accountIDInput->text().empty() || passwordInput->text().empty()) {
        GeneralPopupController::Tell("[[popup_fill_all_info]]");
        return;
    }
    *wish = {AccountWish::Deed::LogIn,
             BindAccountType::GameAccount,
             {"", "", accountIDInput->text(), passwordInput->text()}};
    press(PopupButton::RIGHT);
}
