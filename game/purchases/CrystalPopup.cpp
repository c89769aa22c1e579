/*
 * Offers crystals in a popup that knows how many the player needs. sellCrystals sets needed and
 * reason before showing it, as showPopUp fills the labels from them; the watch on the user then
 * renews the texts and may press the right button.
 */
#include "game/purchases/CrystalPopup.h"

#include "engine/text/TextStore.h"
#include "engine/ui/Label.h"
#include "game/core/InfoWatch.h"
#include "game/core/NumberText.h"
#include "game/core/Texts.h"
#include "game/model/User.h"
#include "game/purchases/CrystalList.h"
#include "game/ui/PopupZManager.h"

// It closes by itself as soon as the player has enough, also from an earlier purchase that is credited only now.
class BuyZephraAndroidPopupController : public PopupBaseControllerV2 {
public:
    // With 0 there is no amount to reach: the popup stays open until something is bought, since
    // the handler of bought checks without asking for needed > 0.
    int needed = 0;
    std::string reason;

    Ref<CrystalList> list;
    Ref<Label> reasonLabel, creditLabel;
    FIELDS(BuyZephraAndroidPopupController, PopupBaseControllerV2, list, reasonLabel, creditLabel)

protected:
    void showPopUp() override {
        list->bought.add(this, [this] { closeWhenEnough(); });
        InfoController::GetInstance().watch<User>(this, [this](const User& user) {
            creditLabel->setText(grouped(user.credit));
            // 500 needed with 320 in hand says 180; with more than enough it says 0, not a
            // negative number.
            reasonLabel->setText(filled(localised(reason), {grouped(std::max(0, needed - user.credit))}));
            if (needed > 0) closeWhenEnough();
        });
    }
    void showComplete() override {
        if (needed > 0) closeWhenEnough();
    }

private:
    void closeWhenEnough() {
        if (User::current()->credit >= needed) press(PopupButton::RIGHT);
    }
};
COMPONENT(BuyZephraAndroidPopupController)

PopupAnswer sellCrystals(int needed, std::string_view reason) {
    auto& popup = PopupZManager::Create<BuyZephraAndroidPopupController>("BuyZephraAndroidPopup");
    popup.popupName = PopupName::POPUP_BUY_ZEPHRA_ANDROID;
    popup.needed = needed;
    popup.reason = reason.empty() ? "[[shop_missing]]" : reason;
    return PopupZManager::ShowOnce(popup);
}
