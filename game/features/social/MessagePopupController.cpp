#include "game/features/social/MessagePopupController.h"

#include "engine/text/TextStore.h"
#include "game/model/TagsConversionHelper.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/RewardPicture.h"
#include "game/ui/UI_ItemInfo.h"

COMPONENT(MessagePopupController)

PopupAnswer MessagePopupController::Show(const MessageData& letter) {
    auto* popup = PopupZManager::Create<MessagePopupController>("MessagePopup");
    if (!popup) return PopupAnswer::none();
    popup->popupName = PopupName::POPUP_READ_MESSAGE;
    popup->fill(letter);
    return PopupZManager::ShowOnce(*popup);
}

void MessagePopupController::fill(const MessageData& letter) {
    using enum MessageData::MessageType;
    uiTitle->setText(TagsConversionHelper::ConvertMessageTags(letter.title));
    std::string text = localised(TagsConversionHelper::ConvertMessageTags(letter.content));
    (letter.reward ? uiDesc : noItemMsgLabel)->setText(text);
    uiTable->setActive(letter.reward.has_value());
    msgScrollView->object().setActive(!letter.reward);

    // A gift that was taken leaves nothing but to throw the letter away.
    buttonStyle1->setActive(letter.type == General || (letter.type == Gift && !letter.canBeTaken()));
    buttonStyle2->setActive(letter.type == Gift && letter.canBeTaken());
    buttonStyle3->setActive(letter.type == Constellation);

    if (!letter.reward) return msgScrollView->toStart();
    constexpr std::string_view kinds[] = {Reward::kCoin,      Reward::kCredit,      Reward::kEnergy, Reward::kPower,
                                          Reward::kHeroLimit, Reward::kFriendLimit, Reward::kItem,   Reward::kHero};
    for (auto& picture : picturesOf(*letter.reward, kinds))
        if (auto* cell = PoolHelper::Spawn<UI_ItemInfo>(PoolType::UI, "ItemSlot", &uiGrid->object()))
            cell->show(picture);
    uiGrid->reposition();
}
