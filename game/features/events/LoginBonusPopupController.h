#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/features/events/LoginBonus.h"
#include "game/ui/PopupBaseControllerV2.h"
#include "game/ui/RewardPicture.h"

// A day of the calendar
class UI_LoginBonusRewardBox : public Component {
public:
    void show(const LoginBonusDay& day);
    void setColor(const Colour& colour);

    Ref<Sprite> bgSprite, rewardSprite, frameSprite, heroTypeSprite, getSprite;
    Ref<Label> intervalLabel, qtyLabel;
    Ref<Object> starContainer, nextSprite;
    FIELDS(UI_LoginBonusRewardBox, NoFields, bgSprite, rewardSprite, frameSprite, heroTypeSprite, getSprite,
           intervalLabel, qtyLabel, starContainer, nextSprite)

protected:
    void onCreated() override { _room = rewardSprite->size(); }

private:
    glm::vec2 _room{0};
};

// All days of the login bonus, six weeks: those taken have a stamp, and the current week is bright.
class LoginBonusPopupController : public PopupBaseControllerV2 {
public:
    // A day that has just been taken gets its stamp before the player's eyes.
    static PopupAnswer Show(bool playGetAnimation);
    void onBackBtnClick() override;

    std::vector<Ref<Object>> weekContainerList;
    std::vector<Ref<UI_LoginBonusRewardBox>> rewardBoxList;
    FIELDS(LoginBonusPopupController, PopupBaseControllerV2, weekContainerList, rewardBoxList)

protected:
    void showPopUp() override;
    void showComplete() override;

private:
    void updateRewardList(int last_claim_id);
    void brightenWeek(std::size_t week);
    Routine stamp(std::size_t day);
    Routine startAnew();
    bool _playGetAnimation = false, _stamping = false;
    int _last_claim_id = 0;
};
