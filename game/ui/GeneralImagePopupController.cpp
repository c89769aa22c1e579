/*
 * Adds a grid of pictures to the general popup, taken from a reward or else from a list of heroes.
 * Show fills a fresh popup and hands it to PopupZManager; showPopUp then spawns the pictures into
 * the grid and scales it to their number. The pictures stay in the grid until reset returns them
 * to the pool, so showing again without it would add to them.
 */
#include "game/ui/GeneralImagePopupController.h"

#include "game/ui/PoolHelper.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/UI_ItemInfo.h"

COMPONENT(GeneralImagePopupController)

PopupAnswer GeneralImagePopupController::Show(const Reward& reward, std::string_view title,
                                              std::string_view description) {
    auto& popup = PopupZManager::Create<GeneralImagePopupController>("GeneralImagePopup");
    // This kind makes the base class show the panel with the single OK button.
    popup.popupName = PopupName::POPUP_GENERAL_OK;
    popup.gainedReward = reward;
    popup.setTitle(title);
    popup.setDescription(description);
    return PopupZManager::ShowOnce(popup);
}

void GeneralImagePopupController::showPopUp() {
    GeneralPopupController::showPopUp();
    std::vector<RewardPicture> pictures;
    if (gainedReward)
        pictures = picturesOf(*gainedReward, giftKinds);
    else
        for (auto& hero : userHeroList)
            if (hero->heroData) pictures.push_back(pictureOf(hero->heroData));
    int shown = 0; // items and heroes; amounts don't count
    for (auto& picture : pictures) {
        // With maxItem at 10 the eleventh item or hero is left out, but the loop goes on, so
        // amounts after it still appear.
        if ((picture.item || picture.hero) && ++shown > maxItem) continue;
        PoolHelper::Spawn<UI_ItemInfo>(PoolType::UI, "ItemInfo", &uiGrid->object()).show(picture);
    }
    uiGrid->reposition();
    constexpr float widest = 760, largest = 1.6f; // few gifts are seen from close by
    // At least 1, so that an empty grid doesn't divide by zero.
    auto count = static_cast<float>(std::max<std::size_t>(1, uiGrid->object().children().size()));
    // With cells 150 wide, three pictures give 760 / 450 = 1.69, cut to 1.6; four give 1.27; six
    // give 0.84, raised to 1.
    uiGrid->object().setScale(std::clamp(widest / (count * uiGrid->cellSize.x), 1.f, largest));
}

void GeneralImagePopupController::reset() {
    PoolHelper::DespawnChildren(PoolType::UI, uiGrid->object());
    setTitle({});
    setDescription({});
    userHeroList.clear();
    gainedReward.reset();
}
