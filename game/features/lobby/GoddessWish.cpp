/*
 * Keeps the goddess in step with the user and the server's notice: a change of either calls
 * show(), which works everything out afresh. A separate routine, started on enabling, fades the
 * reward in and out.
 */
#include "game/features/lobby/GoddessWish.h"

#include "engine/anim/Tween.h"
#include "engine/text/TextStore.h"
#include "game/core/InfoWatch.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/LocalSettingData.h"
#include "game/model/User.h"
#include "game/net/Notice.h"

COMPONENT(GoddessWish)

void GoddessWish::onCreated() {
    goddessGoLabel->setText(localised("[[common_go_button]]") + ">>");
    auto& info = InfoController::GetInstance();
    info.watch<User>(this, [this](const User&) { show(); });
    info.watch<Notice>(this, [this](const Notice&) { show(); });
}

void GoddessWish::show() {
    object().setActive(!User::current()->goddess_mission_complete);
    auto notice = InfoController::GetInstance().getInstanceInfo<Notice>();
    // Without a notice the wish counts as 0, which hides the dialog.
    int wish = notice ? notice->CurrentGoddessMissionId : 0;
    auto mission = LocalSettingData::current()->goddessMissionDataList.find(wish);
    goddessDialogLabel->setText(mission ? localised(mission->description) : "");
    goddessDialogContainer->setActive(wish != 0);
    goddessRewardContainer->setActive(notice && notice->goddessMissionAvailable == 1);
}

Routine GoddessWish::blinkReward() {
    // The target alternates 0, 1, 0, so the first fade is outwards. It isn't awaited; each round
    // takes four seconds, and the fade fills the first 0.8 of the next.
    for (float alpha = 0;; alpha = 1 - alpha) {
        co_await seconds(4);
        fadeTo(*goddessRewardSprtie, alpha, 0.8f);
    }
}

void GoddessWish::onGoddessClick() {
    LobbySceneController::GetInstance().open("GoddessMissionLayer");
}
