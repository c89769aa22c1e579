/*
 * Fills the options popup from the stored account and settings, and carries out what the player
 * changes there. Account changes are routines that ask the server first and alter the local User
 * only after it agrees. Settings wait in their controls until the confirm button saves them;
 * volumes can be heard at once but are put back to the stored ones on closing. A new language or
 * picture quality needs a restart, which reloadWith() prepares.
 */
#include "game/features/lobby/OptionPopupController.h"

#include "engine/device/Reporting.h"
#include "engine/device/SocialLogin.h"
#include "engine/device/System.h"
#include "engine/text/TextStore.h"
#include "engine/text/Utf8.h"
#include "game/core/InfoController.h"
#include "game/core/Texts.h"
#include "game/core/UserDefaultZManager.h"
#include "game/features/lobby/AccountChanges.h"
#include "game/features/lobby/AccountPopups.h"
#include "game/features/lobby/WebAddresses.h"
#include "game/heroes/HeroChanges.h"
#include "game/hub/LobbySceneController.h"
#include "game/launch/Launch.h"
#include "game/model/LocalSettingData.h"
#include "game/model/User.h"
#include "game/net/AssetBundleManager.h"
#include "game/net/ServerConnection.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/SoundZManager.h"

#include <fmt/format.h>

COMPONENT(OptionPopupController)

namespace {
// In the order in which the list shows them
constexpr std::pair<ReceiveTimeRange, std::string_view> timeRanges[] = {
    {ReceiveTimeRange::AnyTime, "[[common_notifi_option_anytime]]"},
    {ReceiveTimeRange::DayTime_8_am_12_pm, "[[common_notice_option_time]]"},
    {ReceiveTimeRange::None, "[[common_notice_option_off]]"}};

UserDefaultZManager& files() {
    return UserDefaultZManager::GetInstance();
}
// A volume that was never stored counts as 1.
float volume(std::string_view key) {
    return files().Load(key, FileType::UserDefault, 1.f);
}
std::string storedLanguage() {
    return files().Load<std::string>("language", FileType::GlobalDefault);
}
} // namespace

void OptionPopupController::showPopUp() {
    showAccount();
    showSettings();
    tabs[1]->set(true);
    scrollView->toStart();
}

// --- The account

void OptionPopupController::showAccount() {
    auto user = User::current();
    // 30 of 120 points give 0.25, shown as 25.0%. If level_up_exp is 0 the bar is full, which also
    // avoids dividing by zero.
    float progress = user->level_up_exp > 0
                         ? std::clamp(static_cast<float>(user->exp) / static_cast<float>(user->level_up_exp), 0.f, 1.f)
                         : 1;
    lvLabel->setText(levelText(user->level));
    expBar->setValue(progress);
    lvPercentageLabel->setText(fmt::format("{:.1f}%", progress * 100));
    inputName->setLimit(LocalSettingData::current()->maxUserNameLength);
    inputName->setText(user->name);
    userAccountIdLabel->setText(std::to_string(user->account_id));
    // Values other than 1 and 2 give null, and the label stays empty.
    auto gender = user->gender == 1 ? "[[common_male]]" : user->gender == 2 ? "[[common_female]]" : nullptr;
    genderLabel->setText(gender ? fmt::format("{} {}", localised("[[common_gender]]"), localised(gender)) : "");
    horoscropeSprite->setSprite(user->horoscrope.getHoroscropeSpriteName());
    // Hidden altogether where there is no social login, but only made untouchable once the account
    // is bound.
    fbBindBtn->object().setActive(SocialLogin::GetInstance().exists());
    fbBindBtn->setTouchable(!user->IsBindedWithFacebook());
    createAccountBtn->setTouchable(!user->IsBindedWithPassword());
}

// Account changes and the reload share one name, so a second press does nothing while the first
// still waits for the server or for an answer.
void OptionPopupController::begin(Routine deed) {
    if (!runsRoutine("deed")) start(std::move(deed), "deed");
}

Routine OptionPopupController::changeName() {
    std::string name = inputName->text();
    // An unchanged name costs no request and shows no message.
    if (name == User::current()->name) co_return;
    if (isBlank(name)) {
        GeneralPopupController::Tell("[[common_input_name_remind]]");
        co_return;
    }
    if (!co_await ServerConnection::GetInstance().ask(ActionUpdateName(name))) co_return;
    // The copy is taken after the wait, so whatever changed in the User meanwhile is kept. The
    // stored object isn't edited in place: the whole copy goes back through setInstanceInfo().
    User changed = *User::current();
    changed.name = name;
    InfoController::GetInstance().setInstanceInfo(std::move(changed));
    co_await GeneralPopupController::Tell("[[common_name_changed]]");
}

Routine OptionPopupController::bindNetwork() {
    auto& network = SocialLogin::GetInstance();
    // Logs in only if the player isn't logged in to the network yet. Giving up there ends the
    // routine before the server is asked anything.
    if (!network.loggedIn() && !co_await network.logIn()) co_return;
    std::string id = network.userId();
    if (!co_await ServerConnection::GetInstance().ask(ActionBindingFB(id, network.token()))) co_return;
    User changed = *User::current();
    changed.facebook_id = id;
    InfoController::GetInstance().setInstanceInfo(std::move(changed));
    fbBindBtn->setTouchable(false);
    co_await GeneralPopupController::Tell("[[popup_bind_fb_success]]");
}

Routine OptionPopupController::bindPassword() {
    // Created once, outside the loop, so that each new form after a refusal shares the same
    // entries.
    auto wish = std::make_shared<AccountWish>();
    for (;;) {
        auto& form = PopupZManager::Create<CreateAccountPopupController>("CreateAccountPopup");
        form.wish = wish;
        // Any answer but the right button leaves the loop and the account as it was.
        if (co_await PopupZManager::ShowOnce(form) != PopupButton::RIGHT) co_return;
        auto& given = wish->credentials;
        if (co_await ServerConnection::GetInstance().ask(ActionBindingPassword(given.loginName, given.password))) break;
    } // refused, perhaps because the name is taken: he tries another one
    User changed = *User::current();
    // Just a mark that there is one; the password itself isn't put into the User.
    changed.password = 1;
    InfoController::GetInstance().setInstanceInfo(std::move(changed));
    createAccountBtn->setTouchable(false);
    co_await GeneralPopupController::Tell("[[popup_create_acc_success]]");
}

Routine OptionPopupController::logOut() {
    auto user = User::current();
    // Either kind of binding is enough for the first question; a guest gets the other one.
    bool hasLogin = user->IsBindedWithPassword() || user->IsBindedWithFacebook();
    auto* question = hasLogin ? "[[popup_logout_with_login]]" : "[[popup_logout_confirm]]";
    if (co_await GeneralPopupController::Ask(question) != PopupButton::RIGHT) co_return;
    // Has to be finished before the logout below, while the changes still belong to the account
    // that is logged in.
    co_await HeroChanges::GetInstance().settle();
    if (auto& network = SocialLogin::GetInstance(); network.loggedIn()) network.logOut();
    logOutAndRestart();
}

// --- The settings

std::vector<std::pair<Toggle*, ReceiveType>> OptionPopupController::notificationSwitches() const {
    // Used in both directions, by showSettings() to set the switches and by
    // onConfirmBackBtnClick() to read them, so a new switch has to be added only here.
    return {{staSwitch, ReceiveType::STA_Full},
            {specialMissionSwitch, ReceiveType::Special_Mission},
            {starSwitch, ReceiveType::Constellation}};
}

void OptionPopupController::showSettings() {
    musicSlider->setValue(volume("music"), false);
    soundSlider->setValue(volume("sound"), false);
    for (auto& slider : {musicSlider, soundSlider})
        slider->changed.set([this](float) {
            SoundZManager::GetInstance().UpdateVolume(soundSlider->value(), musicSlider->value());
            SoundZManager::Play("#sfx_001"); // so loud
        });

    auto& notifications = NotificationZManager::GetInstance();
    for (auto [toggle, type] : notificationSwitches())
        toggle->set(std::ranges::count(notifications.receiveTypeList, type) > 0, false);
    notiRecevieTimePopupList->clear();
    for (auto& [range, text] : timeRanges) notiRecevieTimePopupList->add(localised(text));
    // The place in the list equals the place in timeRanges, so None is chosen as 2. Confirming
    // relies on the same order when it turns the index back into a range.
    for (int i = 0; i < static_cast<int>(std::size(timeRanges)); ++i)
        if (timeRanges[i].first == notifications.timeRange) notiRecevieTimePopupList->choose(i);

    quarityPopupList->clear();
    for (auto text : {"[[common_low_quarity]]", "[[common_high_quarity]]"}) quarityPopupList->add(localised(text));
    // The index is the stored value itself: 0 is low, 1 is high. Clamping keeps an odd stored
    // value within the two entries, so 5 would choose 1.
    quarityPopupList->choose(std::clamp(files().Load("qualityLevel", FileType::GlobalDefault, 1), 0, 1));

    languagePopupList->clear();
    for (auto& [code, name] : LocalSettingData::current()->availableLanguageDict) {
        // The code travels with the entry as its data, so confirming doesn't depend on the order
        // of the dictionary.
        languagePopupList->add(name, Value(code));
        if (code == storedLanguage())
            languagePopupList->choose(static_cast<int>(languagePopupList->items().size()) - 1);
    }
    versionLabel->setText(fmt::format("{} {}", localised("[[common_version]]"), ServerConnection::appVersion));

    auto settings = LocalSettingData::current();
    // A button whose address is empty has nowhere to lead and is hidden.
    boardBtn->setActive(!settings->bulletinURL.empty());
    fbPageBtn->setActive(!settings->fbPageURL.empty());
    forumBtn->setActive(!settings->forumGamerURL.empty());
    customerServiceBtn->setActive(!settings->helpShiftURL.empty());
}

void OptionPopupController::onConfirmBackBtnClick() {
    files().Save(musicSlider->value(), "music", FileType::UserDefault);
    files().Save(soundSlider->value(), "sound", FileType::UserDefault);

    auto& notifications = NotificationZManager::GetInstance();
    // Starts from the present list, so types without a switch here survive. Each type with a
    // switch is erased first and added again only if it is on, which rules out duplicates.
    auto wanted = notifications.receiveTypeList;
    for (auto [toggle, type] : notificationSwitches()) {
        std::erase(wanted, type);
        if (toggle->value()) wanted.push_back(type);
    }
    // Without a choice the index may be negative, which would lie outside timeRanges; 0 stands for
    // any time.
    int range = std::max(0, notiRecevieTimePopupList->index());
    notifications.updateNotificationSetting(true, std::move(wanted), timeRanges[range].first);

    bool newQuality = quarityPopupList->index() != files().Load("qualityLevel", FileType::GlobalDefault, -1);
    if (newQuality) files().Save(quarityPopupList->index(), "qualityLevel", FileType::GlobalDefault);
    auto* language = languagePopupList->chosen();
    // If no language is chosen the stored one is taken, which then counts as no change.
    std::string code = language ? std::string(language->data.as_string()) : storedLanguage();
    if (newQuality || code != storedLanguage())
        begin(reloadWith(code, newQuality));
    else
        onBackBtnClick();
}

// Takes the code by value, since the routine goes on after the caller's own string is gone.
Routine OptionPopupController::reloadWith(std::string newLanguage, bool newQuality) {
    co_await HeroChanges::GetInstance().settle();
    if (std::string old = storedLanguage(); newLanguage != old) {
        files().Save(newLanguage, "language", FileType::GlobalDefault); // the request already speaks it
        if (co_await ServerConnection::GetInstance().ask(ActionSwitchLanguage(newLanguage))) {
            files().Save("", "text_ver", FileType::UserDefault); // the next launch asks where its texts lie now
        } else {
            // Refused: the old language is put back, so that setting and server agree again. The
            // restart still follows if the quality changed, as that is already saved.
            files().Save(old, "language", FileType::GlobalDefault);
            if (!newQuality) co_return;
        }
    }
    co_await GeneralPopupController::Tell("[[popup_force_reload_setting]]");
    AssetBundleManager::GetInstance().ClearCache();
    restartGame();
}

// After a confirmation the sliders' values are already stored, so this keeps the new volumes;
// otherwise it brings the old ones back.
void OptionPopupController::closePopUp() { // what he tried but didn't confirm
    SoundZManager::GetInstance().useStoredVolumes();
}

// --- Ways out

void OptionPopupController::onFacebookPageClick() {
    System::GetInstance().openPage(LocalSettingData::current()->fbPageURL);
}
void OptionPopupController::onForumGamerBtnClick() {
    System::GetInstance().openPage(LocalSettingData::current()->forumGamerURL);
}
void OptionPopupController::onCustomerServiceClick() {
    showFAQs();
}
void OptionPopupController::onBoardClick() {
    LobbySceneController::GetInstance().showWebView(bulletinAddress());
}
void OptionPopupController::onTipsBtnClick() {
    Reporting::GetInstance().event("Tips", "Click", "Setting Layer Tips", 0);
    // Closes the options before the other layer opens, so they don't stay on top of it.
    onBackBtnClick();
    LobbySceneController::GetInstance().open("TipsLayer");
}
void OptionPopupController::onCreditPageBtnClick() {
    PopupZManager::ShowOnce(PopupZManager::Create<PopupBaseControllerV2>("CreditPagePopup"));
}
