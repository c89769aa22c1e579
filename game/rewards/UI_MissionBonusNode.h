#pragma once
#include "engine/ui/Button.h"
#include "game/model/MissionAchievement.h"
#include "game/rewards/UI_MessageIconNode.h"

// A bonus of a stage: its star, what it gives and what is to be done for it
class UI_MissionBonusNode : public Component {
public:
    void init(const MissionAchievement& achievement,
              bool claims = false); // claims: with a button while there is a gift
    void Claimed();
    const MissionAchievement& achievementData() const { return _achievement; }
    Signal<UI_MissionBonusNode&> OnReceiveItem;

    Ref<Sprite> starSprite;
    Ref<UI_MessageIconNode> iconNode;
    Ref<Label> titleLabel, msgLabel, statusLabel, receiveButtonLabel;
    Ref<Button> receiveButton;
    Ref<Object> receivedStamp;
    FIELDS(UI_MissionBonusNode, NoFields, starSprite, iconNode, titleLabel, msgLabel, statusLabel, receiveButtonLabel,
           receiveButton, receivedStamp)

protected:
    void onCreated() override;

private:
    void showState();
    MissionAchievement _achievement;
    bool _claims = false;
};
