#pragma once
#include "engine/ui/InputField.h"
#include "engine/ui/Label.h"
#include "engine/ui/Toggle.h"
#include "game/model/AccountRequests.h"
#include "game/ui/PopupBaseControllerV2.h"

// What the player wants to do about his account: the popups below write it, and whoever asked reads it when they have
// closed.
enum class BindAccountType { None, FacebookAccount, GameAccount, Direct };
struct AccountWish {
    enum class Deed { Nothing, Create, LogIn } deed = Deed::Nothing;
    BindAccountType with = BindAccountType::None;
    Credentials credentials; // empty where another popup has to ask for them
};
using AccountWishPtr = std::shared_ptr<AccountWish>;

// Asks how to play. The first choice of a showing counts; a login at the social network that fails frees it again.
class LoginOptionPopupController : public PopupBaseControllerV2 {
public:
    AccountWishPtr wish = std::make_shared<AccountWish>();

    void onLoginWithFB() { choose(AccountWish::Deed::LogIn, BindAccountType::FacebookAccount); }
    void onLoginWithAccount() { choose(AccountWish::Deed::LogIn, BindAccountType::GameAccount); }
    void FBLogin() { choose(AccountWish::Deed::Create, BindAccountType::FacebookAccount); }
    void GameLogin() { choose(AccountWish::Deed::Create, BindAccountType::GameAccount); }
    void DirectPlay() { choose(AccountWish::Deed::Create, BindAccountType::Direct); }
    void ShowCS();

    Ref<Object> supportBtn, fbBtn, fbLoginBtn;
    bool offersHelp = true;
    FIELDS(LoginOptionPopupController, PopupBaseControllerV2, supportBtn, fbBtn, fbLoginBtn, offersHelp)
    OPERATIONS(LoginOptionPopupController, PopupBaseControllerV2, onLoginWithFB, onLoginWithAccount, FBLogin, GameLogin,
               DirectPlay, ShowCS)

protected:
    void showPopUp() override;

private:
    void choose(AccountWish::Deed deed, BindAccountType with);
    Routine logInAtNetwork();
};

// Begins with the name and the password that its wish has, and leaves there what was typed.
class AccountForm : public PopupBaseControllerV2 {
public:
    AccountWishPtr wish = std::make_shared<AccountWish>();
    Ref<InputField> accountIDInput, passwordInput;
    FIELDS(AccountForm, PopupBaseControllerV2, accountIDInput, passwordInput)

protected:
    void showPopUp() override;
    void closePopUp() override;
    Routine useSocialAccount(AccountWish::Deed deed); // in place of what is typed
};

// A name and a password, twice, and the terms. The title makes an account of them, the settings bind them.
class CreateAccountPopupController : public AccountForm {
public:
    bool newUser = false; // may take a social account instead
    void onRightBtnClick() override;
    void FBLogin();
    void ShowPrivacy();
    std::string Validate() const; // the first thing that is wrong, as a text key

    Ref<InputField> confirmPasswordInput;
    Ref<Toggle> checkbox;
    Ref<Object> privacyBtn, popupAnchor, hideFaceBookGO;
    Ref<Widget> popupBg;
    FIELDS(CreateAccountPopupController, AccountForm, confirmPasswordInput, checkbox, privacyBtn, popupAnchor,
           hideFaceBookGO, popupBg)
    OPERATIONS(CreateAccountPopupController, PopupBaseControllerV2, FBLogin, ShowPrivacy)

protected:
    void showPopUp() override;
};

class AccountLoginPopupController : public AccountForm {
public:
    void onRightBtnClick() override;
    void onFBLogin();

    Ref<Object> fbBtn;
    FIELDS(AccountLoginPopupController, AccountForm, fbBtn)
    OPERATIONS(AccountLoginPopupController, PopupBaseControllerV2, onFBLogin)

protected:
    void showPopUp() override;
};

void showFAQs(); // the help site, if there is one
