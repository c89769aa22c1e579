#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/model/MissionThemeType.h"

// Changes a screen between two groups of lands. It names the one that a tap brings.
class UI_MissionThemeButton : public Component {
public:
    void SwitchMission(MissionThemeType type);
    MissionThemeType MissionType() const { return missionType; }
    void OnMissionThemeClick();
    void setUserLevelLock(bool isUnLocked, std::string_view stage); // and the stage that opens it
    bool isLocked() const { return levelLockedIcon->activeSelf(); }
    Button& button() const { return *object().component<Button>(); }

    Ref<Sprite> sign;
    Ref<Label> nameLabel, lvLabel;
    Ref<Object> specialEventIcon, levelLockedIcon;
    FIELDS(UI_MissionThemeButton, NoFields, sign, nameLabel, lvLabel, specialEventIcon, levelLockedIcon)

private:
    MissionThemeType missionType = MissionThemeType::None;
};
