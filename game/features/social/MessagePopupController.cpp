/*
 * Shows one letter in a popup and returns the player's answer. fill() sets the texts and picks the
 * buttons by type and by whether a gift can still be taken. If there is a reward, showGifts() lays
 * out its pictures and shortens the text window to end above them.
 */
#include "game/features/social/MessagePopupController.h"

#include "engine/text/TextStore.h"
#include "game/model/TagsConversionHelper.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/RewardPicture.h"
#include "game/ui/UI_ItemInfo.h"
#include "game/ui/widgets/GridRows.h"

COMPONENT(MessagePopupController)

PopupAnswer MessagePopupController::Show(const MessageData& letter) {
    auto& popup = PopupZManager::Create<MessagePopupController>("MessagePopup");
    popup.popupName = PopupName::POPUP_READ_MESSAGE;
    popup.fill(letter);
    return PopupZManager::ShowOnce(popup);
}

void MessagePopupController::fill(const MessageData& letter) {
    using enum MessageData::MessageType;
    uiTitle->setText(TagsConversionHelper::ConvertMessageTags(letter.title));
    uiDesc->setText(localised(TagsConversionHelper::ConvertMessageTags(letter.content)));

    // A gift that was taken leaves nothing but to throw the letter away.
    buttonStyle1->setActive(letter.type == General || (letter.type == Gift && !letter.canBeTaken()));
    // canBeTaken() splits the gifts between the first two styles, so they never show together. A
    // letter of type None gets no buttons.
    buttonStyle2->setActive(letter.type == Gift && letter.canBeTaken());
    buttonStyle3->setActive(letter.type == Constellation);

    if (letter.reward) showGifts(*letter.reward);
    // Measured after showGifts(), which may change the window's height; the scroll range would
    // otherwise belong to the old size.
    msgScrollView->measure();
    msgScrollView->toStart();
}

// They lie at the lower end of the paper, and the text scrolls above them.
void MessagePopupController::showGifts(const Reward& reward) {
    constexpr std::string_view kinds[] = {Reward::kCoin,      Reward::kCredit,      Reward::kEnergy, Reward::kPower,
                                          Reward::kHeroLimit, Reward::kFriendLimit, Reward::kItem,   Reward::kHero};
    fillRows<UI_ItemInfo>(*uiGrid, "ItemSlot", picturesOf(reward, kinds),
                          [](auto& cell, auto& picture) { cell.show(picture); });
    auto gifts = areaBelow(uiGrid->object(), object());
    if (!gifts) return;
    auto& window = msgScrollView->panel();
    auto place = msgScrollView->object().position();
    // The top edge stays and the bottom moves to 10 above the gifts. A window 400 high at y 50 has
    // its top at 250; with gifts up to -100 the bottom is -90, which makes it 340 high around y
    // 80.
    float top = place.y + window.size().y / 2, bottom = gifts->max.y + 10;
    window.setSize({window.size().x, top - bottom});
    msgScrollView->object().setPosition({place.x, (top + bottom) / 2, place.z});
    // Uses the new height, so it has to follow setSize(): the text starts 10 below the upper edge.
    uiDesc->object().setPosition({uiDesc->object().position().x, window.size().y / 2 - 10, 0});
}
