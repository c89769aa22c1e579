/*
 * Thanks the player with pictures of the reward, or in words alone if nothing in it has a picture.
 */
#include "game/purchases/Thanks.h"

#include "game/ui/GeneralImagePopupController.h"
#include "game/ui/RewardPicture.h"

PopupAnswer thankFor(const Reward& bought, std::string_view product) {
    constexpr std::string_view thanks = "[[popup_buy_success]]";
    if (picturesOf(bought, giftKinds).empty()) return GeneralPopupController::Tell(thanks, product);
    return GeneralImagePopupController::Show(bought, product, thanks);
}
