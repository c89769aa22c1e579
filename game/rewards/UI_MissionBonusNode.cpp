/*
 * Fills one bonus row from an achievement and redraws it from its own copy. Both init and Claimed
 * change that copy and then call showState, which derives the star, text, button and stamp anew. A
 * click on the button just plays a sound and raises OnReceiveItem; the row still shows the gift as
 * waiting until Claimed is called.
 */
#include "game/rewards/UI_MissionBonusNode.h"

#include "engine/text/TextStore.h"
#include "game/rewards/UI_ClaimNode.h"
#include "game/ui/SoundZManager.h"

COMPONENT(UI_MissionBonusNode)

void UI_MissionBonusNode::onCreated() {
    receiveButton->clicks.add([this] {
        SoundZManager::Play("#sfx_1005");
        OnReceiveItem(*this);
    });
}

void UI_MissionBonusNode::init(const MissionAchievement& achievement, bool claims) {
    _achievement = achievement;
    _claims = claims;
    iconNode->init(achievement.reward);
    titleLabel->setText(localised(achievement.name));
    msgLabel->setText(fittedInTwoLines(*msgLabel, localised(achievement.description)));
    showState();
}

void UI_MissionBonusNode::Claimed() {
    _achievement.claimed = true;
    showState();
}

void UI_MissionBonusNode::showState() {
    // A claimed achievement counts as reached even when unlocked is false, so its star stays lit.
    bool reached = _achievement.unlocked || _achievement.claimed, waits = reached && !_achievement.claimed;
    starSprite->setSprite(reached ? "icon_star" : "icon_star_off");
    statusLabel->setText(localised(!reached ? "[[common_not_finish]]"
                                   : waits  ? "[[common_not_claimed]]"
                                            : "[[common_finish]]"));
    receiveButton->object().setActive(_claims && waits);
    receivedStamp->setActive(_claims && _achievement.claimed);
    // Exactly one of button, stamp and text shows: waits and claimed exclude each other, and
    // without _claims it is the text.
    statusLabel->object().setActive(!receiveButton->object().activeSelf() && !receivedStamp->activeSelf());
}
