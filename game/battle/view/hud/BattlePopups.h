#pragma once
#include "engine/ui/Sprite.h"
#include "game/battle/flow/EndGameTempData.h"
#include "game/ui/GeneralImagePopupController.h"

// Gives the mission up? With what is at stake; without anything it is a small window.
class GameQuitPopupController : public GeneralImagePopupController {
public:
    void init() override;

    Ref<Widget> popupBgFrame;
    Ref<Object> well, ribbon;
    FIELDS(GameQuitPopupController, GeneralImagePopupController, popupBgFrame, well, ribbon)

protected:
    void showPopUp() override;
};

// What helps after a defeat. The player may pick where the lobby opens.
class EndGameOptionPopupController : public PopupBaseControllerV2 {
public:
    LoseAdviceChoice choice = LoseAdviceChoice::None;
    void showPicture(std::string_view gameOverAssetKey); // of the stage

    void OnHeroUpgradeBtnClick() { choose(LoseAdviceChoice::Upgrade); }
    void OnHeroInventoryBtnClick() { choose(LoseAdviceChoice::Inventory); }
    void OnHeroBtnClick() { choose(LoseAdviceChoice::Team); }
    void OnSummonBtnClick() { choose(LoseAdviceChoice::Summon); }
    OPERATIONS(EndGameOptionPopupController, PopupBaseControllerV2, OnHeroUpgradeBtnClick, OnHeroInventoryBtnClick,
               OnHeroBtnClick, OnSummonBtnClick)

    Ref<Sprite> promotionTexture;
    FIELDS(EndGameOptionPopupController, PopupBaseControllerV2, promotionTexture)

private:
    void choose(LoseAdviceChoice picked) {
        choice = picked;
        press(PopupButton::CENTER);
    }
};
