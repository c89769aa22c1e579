/*
 * Switches a mission screen between two groups of lands, with a fixed table giving the look for
 * the current group. A tap finds the row of the current type, picks a type from the other group
 * and hands it to SwitchMission, which stores it and redraws the signs. Until the first
 * SwitchMission the type is None, which has no row, so a tap does nothing.
 */
#include "game/features/missions/UI_MissionThemeButton.h"

#include "engine/text/TextStore.h"
#include "game/model/LocalSettingData.h"
#include "game/model/ThemeHelper.h"

COMPONENT(UI_MissionThemeButton)

namespace {
using enum MissionThemeType;
struct Look {
    std::vector<MissionThemeType> shown, next; // kinds of lands
    const char *name, *sign;                   // of the next ones
};
const Look looks[] = {{{Normal}, {Weekly, Special, TimeLimit}, "[[common_special_mission]]", "nav_event"},
                      {{Weekly, Special, TimeLimit}, {Normal}, "[[common_main_mission]]", "nav_islands"},
                      {{Special_Locked}, {TimeLimit_Locked}, "[[common_timelimit_locked_mission]]", "icon_key_silver"},
                      {{TimeLimit_Locked}, {Special_Locked}, "[[common_special_locked_mission]]", "icon_key"}};
const Look* lookOf(MissionThemeType type) {
    auto found = std::ranges::find_if(looks, [type](auto& look) { return std::ranges::count(look.shown, type) > 0; });
    return found == std::end(looks) ? nullptr : found;
}
} // namespace

void UI_MissionThemeButton::SwitchMission(MissionThemeType type) {
    auto* look = lookOf(type);
    if (type == missionType || !look) return;
    missionType = type;
    nameLabel->setText(localised(look->name));
    sign->setSprite(look->sign);
    // The icon speaks for the lands a tap would bring, not for those on the screen.
    specialEventIcon->setActive(std::ranges::any_of(LocalSettingData::current()->themeList, [&](auto& theme) {
        return std::ranges::count(look->next, theme->missionThemeType) > 0 && ThemeHelper::checkThemeBonus(*theme);
    }));
}

void UI_MissionThemeButton::OnMissionThemeClick() {
    auto* look = lookOf(missionType);
    if (!look) return;
    auto& next = look->next;
    // From Normal the row offers Weekly, Special and TimeLimit, and Special wins though Weekly
    // stands first. From Special it offers Normal alone, so front() gives Normal.
    SwitchMission(std::ranges::count(next, Special) > 0 ? Special : next.front());
}

void UI_MissionThemeButton::setUserLevelLock(bool isUnLocked, std::string_view stage) {
    levelLockedIcon->setActive(!isUnLocked);
    lvLabel->setText(isUnLocked ? "" : std::string(stage));
}
