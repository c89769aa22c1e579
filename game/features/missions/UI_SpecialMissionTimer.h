#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "game/model/Theme.h"

// On the home: a special land is open right now, and for how long. A tap leads there.
class UI_SpecialMissionTimer : public Component {
public:
    const ThemePtr& theme() const { return _theme; }
    bool isActive() const { return button->object().activeSelf(); }
    std::function<void()> OnShow, OnHide;
    void onClick();

    Ref<Button> button;
    Ref<Label> nameLabel, timerLabel;
    FIELDS(UI_SpecialMissionTimer, NoFields, button, nameLabel, timerLabel)
    OPERATIONS(UI_SpecialMissionTimer, NoOperations, onClick)

protected:
    void onEnabled() override;

private:
    Routine checkMission();
    void show(bool open);
    ThemePtr _theme;
};
