#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/hub/LobbyScreen.h"
#include "game/model/DailyRecords.h"
#include "game/net/Request.h"

// A die with six gifts that is thrown once or more a day. No screen leads here yet.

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
    struct DrawDailyRewardLayerInfo : LayerInfo {};
    void init(const LayerInfo&) override {}
    void OnShowDone() override;

    void onDrawBtnClick() { start(draw(), "draw"); }
    void onEventDoneBtnClick() { updateUI(); }

    std::vector<Ref<Sprite>> diceFaceSprites;
    Ref<Button> drawButton, doneButton;
    Ref<Label> priceLabel;
    Ref<Sprite> rewardSprite, bonusSprite;
    FIELDS(DrawDailyRewardLayer, LobbyScreen, diceFaceSprites, drawButton, doneButton, priceLabel, rewardSprite,
           bonusSprite)
    OPERATIONS(DrawDailyRewardLayer, LobbyScreen, onDrawBtnClick, onEventDoneBtnClick)

private:
    void updateUI();
    Routine draw();
    Routine roll(LuckyDraw drawn);
    std::vector<std::size_t> _faces; // of the rewards, in a new order each time
};

// The streak of days with a draw: a mark for each, and the bonuses of the third and the seventh day
class UI_DailyRewardDrawer : public Component {
public:
    void onDrawerBtnClick();
    void showInfo(bool shown);
    void onRewardInfoShowBtnClick() { showInfo(true); }
    void onRewardInfoCloseBtnClick() { showInfo(false); }

    std::vector<Ref<Widget>> marks;
    Ref<Sprite> die, bonusDay3, bonusDay7;
    Ref<Button> drawerButton;
    Ref<Panel> infoPanel;
    FIELDS(UI_DailyRewardDrawer, NoFields, marks, die, bonusDay3, bonusDay7, drawerButton, infoPanel)
    OPERATIONS(UI_DailyRewardDrawer, NoOperations, onDrawerBtnClick, onRewardInfoShowBtnClick,
               onRewardInfoCloseBtnClick)

protected:
    void onEnabled() override;

private:
    Routine showNewMark(std::size_t day);
};
