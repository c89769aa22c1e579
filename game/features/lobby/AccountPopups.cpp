/*
 * Popups that gather what the player wants to do about his account. Each empties the shared wish
 * when it shows, a choice fills it, and the popup then closes for the opener to read it. Choices
 * of the social network run a login first and survive only if it succeeds, while typed names and
 * passwords are checked here and copied into the wish on closing.
 */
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

namespace {
// Fills in the wish, or forgets it if the login fails. Whoever has an account there may want another one than the last.
Routine logInAtNetwork(AccountWishPtr wish) {
    auto& network = SocialLogin::GetInstance();
    if (wish->deed == AccountWish::Deed::LogIn && network.loggedIn()) {
        network.logOut();
        // The old session has to be gone before going on: while it lasts, the next condition would
        // skip logIn and return the last account's id and token.
        co_await until([&network] { return !network.loggedIn(); });
    }
    // When an account is to be created, a session that is already open is used without another
    // login.
    if ((network.loggedIn() || co_await network.logIn()) && network.loggedIn())
        wish->credentials = {network.userId(), network.token(), "", ""};
    else
        *wish = {};
}
} // namespace

// --- How to play

void LoginOptionPopupController::showPopUp() {
    *wish = {};
    for (auto& button : {fbBtn, fbLoginBtn}) button->setActive(SocialLogin::GetInstance().exists());
    supportBtn->setActive(offersHelp && !LocalSettingData::current()->helpShiftURL.empty());
}
void LoginOptionPopupController::ShowCS() {
    showFAQs();
}

void LoginOptionPopupController::choose(AccountWish::Deed deed, BindAccountType with) {
    // The wish doubles as the lock: with stays set while the login runs, so further taps do
    // nothing, and a failure sets it back to None.
    if (popStatus() != PopupState::NORMAL || wish->with != BindAccountType::None) return;
    *wish = {deed, with, {}};
    if (with == BindAccountType::FacebookAccount)
        start(logInAtNetwork());
    else
        press(PopupButton::LEFT);
}

Routine LoginOptionPopupController::logInAtNetwork() {
    co_await ::logInAtNetwork(wish);
    // After a failed login the deed is Nothing and the popup stays open for another choice.
    if (wish->deed != AccountWish::Deed::Nothing) press(PopupButton::LEFT);
}

// --- Name and password

void AccountForm::showPopUp() {
    auto settings = LocalSettingData::current();
    accountIDInput->setLimit(settings->maxLoginNameLength);
    passwordInput->setLimit(settings->maxPasswordLength);
    // Both fields have to be filled before the wish is emptied below, or the name and password it
    // brought would be lost.
    accountIDInput->setText(wish->credentials.loginName);
    passwordInput->setText(wish->credentials.password);
    *wish = {};
}
void AccountForm::closePopUp() {
    // A social login has already put its id and token there, and the typed text would overwrite
    // them. In the other cases the text is kept even without a deed, so the next showing can begin
    // with it.
    if (wish->with != BindAccountType::FacebookAccount)
        wish->credentials = {"", "", accountIDInput->text(), passwordInput->text()};
}
Routine AccountForm::useSocialAccount(AccountWish::Deed deed) {
    // One login at a time: a second tap ends here until the first has failed and emptied the wish.
    if (wish->with != BindAccountType::None) co_return;
    *wish = {deed, BindAccountType::FacebookAccount, {}};
    co_await logInAtNetwork(wish);
    if (wish->deed != AccountWish::Deed::Nothing) close(true);
}

void CreateAccountPopupController::showPopUp() {
    AccountForm::showPopUp();
    auto settings = LocalSettingData::current();
    confirmPasswordInput->setLimit(settings->maxPasswordLength);
    checkbox->set(settings->togglePrivacy);
    privacyBtn->setActive(!settings->tncURL.empty());
    // Only a new user gets the network's part, and the background grows from 884 to 1162 high to
    // hold it. Both layouts are set in full, so the popup can be shown again in the other one.
    bool offersNetwork = newUser && SocialLogin::GetInstance().exists();
    hideFaceBookGO->setActive(offersNetwork);
    popupAnchor->setPosition({0, offersNetwork ? 224 : 0, 0});
    popupBg->object().setPosition({0, offersNetwork ? -146 : -8, 0});
    popupBg->setSize({popupBg->size().x, offersNetwork ? 1162.f : 884.f});
}

std::string CreateAccountPopupController::Validate() const {
    // Empty fields are reported before differing passwords, and the terms come last, so he is told
    // one problem at a time.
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
    *wish = {AccountWish::Deed::Create, BindAccountType::GameAccount, {}};
    // The wish has no credentials yet; closePopUp adds what was typed.
    press(PopupButton::RIGHT);
}

void CreateAccountPopupController::FBLogin() {
    start(useSocialAccount(AccountWish::Deed::Create));
}
void AccountLoginPopupController::onFBLogin() {
    start(useSocialAccount(AccountWish::Deed::LogIn));
}
void CreateAccountPopupController::ShowPrivacy() {
    System::GetInstance().openPage(LocalSettingData::current()->tncURL);
}

void AccountLoginPopupController::showPopUp() {
    AccountForm::showPopUp();
    fbBtn->setActive(SocialLogin::GetInstance().exists());
}
// Checks only that both fields are filled; whether name and password belong together isn't decided
// here.
void AccountLoginPopupController::onRightBtnClick() {
    if (popStatus() != PopupState::NORMAL) return;
    if (accountIDInput->text().empty() || passwordInput->text().empty()) {
        GeneralPopupController::Tell("[[popup_fill_all_info]]");
        return;
    }
    *wish = {AccountWish::Deed::LogIn, BindAccountType::GameAccount, {}};
    press(PopupButton::RIGHT);
}
