#pragma once
#include "engine/ui/Grid.h"
#include "game/model/Reward.h"
#include "game/model/UserHero.h"
#include "game/ui/GeneralPopupController.h"

// The general popup with pictures of a reward, or of heroes, below its message. Whoever shows a kept one again calls
// `reset` first.
class GeneralImagePopupController : public GeneralPopupController {
public:
    // What the player has just got. Shown at once, given back by itself.
    static PopupAnswer Show(const Reward& reward, std::string_view title = "[[common_claimed_reward]]",
                            std::string_view description = {});

    std::optional<Reward> gainedReward;
    std::vector<UserHeroPtr> userHeroList; // shown if there is no reward
    void reset();

    Ref<Grid> uiGrid;
    int maxItem = 10; // items and heroes
    FIELDS(GeneralImagePopupController, GeneralPopupController, uiGrid, maxItem)

protected:
    void showPopUp() override;
    bool endsAroundText() const override { return false; }
    bool fades() const override { return true; }
};
