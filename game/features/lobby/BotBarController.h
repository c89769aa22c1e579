#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "game/ui/TweenHelper.h"
#include "game/ui/widgets/UI_DropUpButton.h"

// The bar at the foot of the lobby. Its buttons are links of the template; three of them unfold menus.
class BotBarController : public Component {
public:
    void closeAllBtnPanel();
    void showCurrent(std::string_view screen); // lights the button that leads there
    void addTargets(RewardTargets& targets) const;

    Ref<Object> bodyContainer, constellationLock, heroMergerLock, lockedIslandsLock, referralMark;
    Ref<Button> constellationBtn, heroMergeBtn, lockedIslandsBtn;
    Ref<Label> constellationLockLabel, heroMergerLockLabel, lockedIslandsLockLabel;
    Ref<Object> heroBtn, friendBtn, backpackBtn; // where rewards arrive
    FIELDS(BotBarController, NoFields, bodyContainer, constellationLock, heroMergerLock, lockedIslandsLock,
           lockedIslandsLockLabel, lockedIslandsBtn, referralMark, constellationBtn, heroMergeBtn,
           constellationLockLabel, heroMergerLockLabel, heroBtn, friendBtn, backpackBtn)

protected:
    void onCreated() override;

private:
    void showLock(std::string_view feature, Object& lock, Label& label, Button& button);
    Routine unlock(std::string feature, Ref<Object> lock, Ref<Button> button);
    std::vector<UI_DropUpButton*> menus() const { return object().componentsBelow<UI_DropUpButton>(); }
};
