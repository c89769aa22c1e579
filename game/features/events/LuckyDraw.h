#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/features/events/LuckyDie.h"
#include "game/hub/LobbyScreen.h"
#include "game/model/DailyRecords.h"
#include "game/net/Request.h"
#include "game/ui/FXLManager.h"

// A die with six gifts that is thrown once or more a day

struct LuckyDraw {
    int rewardIdx = 0; // of the six
    Reward gainedReward;
    std::string rewardAssetKey;
    int original_require_credit = 0; // what it cost
};
Request<LuckyDraw> ActionDailyLuckyDraw(const std::string& draw_date, int original_draw_count);

// Whether the day's new mark has been shown
enum class DrawerShowEventState { No_Event_To_Show, Ready_To_Show, Completed_Show };

class DrawDailyRewardLayer : public LobbyScreen {
public:
    void Show() override;
    void OnShowDone() override;

    void onDrawBtnClick() {
        if (!runsRoutine("draw")) start(draw(), "draw");
    }
    void onEventDoneBtnClick() { updateUI(); }

    Ref<LuckyDie> luckyDice;
    Ref<Object> diceView, hint, stage; // effects play on the stage
    Ref<TouchArea> touchDetector;
    Ref<Button> drawButton, doneButton;
    Ref<Label> priceLabel, rewardLabel;
    Ref<Sprite> rewardSprite, bonusSprite;
    FIELDS(DrawDailyRewardLayer, LobbyScreen, luckyDice, diceView, hint, stage, touchDetector, drawButton, doneButton,
           priceLabel, rewardLabel, rewardSprite, bonusSprite)
    OPERATIONS(DrawDailyRewardLayer, LobbyScreen, onDrawBtnClick, onEventDoneBtnClick)

protected:
    void onCreated() override;

private:
    void updateUI();
    void showDie();
    void showReward(const LuckyDraw& drawn);
    Routine moveHint();
    Routine draw();
    Routine roll(LuckyDraw drawn);
    Routine burst();
    std::vector<std::size_t> _faces; // of the rewards, in a new order each time
    glm::vec2 _way{0};               // of the finger that spins the die
    Ref<FXLManager> _glow;
};

// The streak of days with a draw: a mark for each, and the bonuses of the third and the seventh day
class UI_DailyRewardDrawer : public Component {
public:
    void onDrawerBtnClick();
    void showInfo(bool shown);
    void onRewardInfoShowBtnClick() { showInfo(true); }
    void onRewardInfoCloseBtnClick() { showInfo(false); }

    std::vector<Ref<Widget>> marks;
    Ref<LuckyDie> die;
    Ref<Object> sparkle;
    Ref<Sprite> bonusDay3, bonusDay7;
    Ref<Button> drawerButton;
    Ref<Panel> infoPanel;
    FIELDS(UI_DailyRewardDrawer, NoFields, marks, die, sparkle, bonusDay3, bonusDay7, drawerButton, infoPanel)
    OPERATIONS(UI_DailyRewardDrawer, NoOperations, onDrawerBtnClick, onRewardInfoShowBtnClick,
               onRewardInfoCloseBtnClick)

protected:
    void onCreated() override;
    void onEnabled() override;

private:
    Routine showNewMark(std::size_t day);
};
