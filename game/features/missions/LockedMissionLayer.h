/*
 * Turns the main mission screen into one for locked themes by overriding the points where it
 * chooses islands, handles taps and changes between near and far.
 */
#pragma once
#include "game/features/missions/MainMissionLayer.h"

// The islands that keys open for some time
class LockedMissionLayer : public MainMissionLayer {
public:
    struct LockedMissionLayerInfo : MainMissionLayerInfo {
        // The base init hands this type to the theme button, and reload reads it from there to
        // choose the islands.
        LockedMissionLayerInfo() { displayThemeType = MissionThemeType::Special_Locked; }
        FIELDS(LockedMissionLayerInfo, MainMissionLayerInfo)
    };
    Ref<Object> keyPanel;
    Ref<Label> goldKeyValueLabel, silverKeyValueLabel;
    FIELDS(LockedMissionLayer, MainMissionLayer, keyPanel, goldKeyValueLabel, silverKeyValueLabel)

protected:
    std::vector<ThemePtr> themesOf(MissionThemeType type) const override;
    void onThemeNodeBtnClick(UI_ThemeNode& island) override;
    void onNearChanged(bool near) override;
    std::string_view otherGroupsFeature() const override { return {}; } // golden and silver keys alike
    bool leavesWhenFull() const override { return false; }

private:
    Routine unlock(ThemePtr theme);
};
