/*
 * Fills one row of a stage list from its land, its stage and the player's own record. show writes
 * the name, cost, stars and marks first, then lets close cover them if StageState says the stage
 * can't be played. An open row of a daily land gets a count-down to the next reset, and close is
 * called when that runs out.
 */
#include "game/features/missions/UI_StageNode.h"

#include "engine/text/TextStore.h"
#include "game/core/DateTimeHelper.h"
#include "game/core/Texts.h"
#include "game/features/missions/StageBonuses.h"
#include "game/features/missions/StageEntrance.h"
#include "game/model/LocalSettingData.h"

COMPONENT(UI_StageNode)

namespace {
// Shifts the clock so that the reset falls on midnight, goes to the next midnight and shifts back.
// With an offset of 3600 the day turns at 23:00: at 23:30 the shifted clock says 0:30, and the
// result is 23:00 of the following day.
std::int64_t nextDailyReset() {
    auto offset = LocalSettingData::current()->timestampOffsetDailyReset;
    auto now = DateTimeHelper::getCurrentTimeStamp() + offset;
    return now - DateTimeHelper::timeOfDay(now) + DateTimeHelper::day - offset;
}
} // namespace

void UI_StageNode::show(const Theme& theme, MapDataPtr map, const UserTheme* own, int finishCount) {
    _map = std::move(map);
    StageState state(theme, *_map, own);
    nameLabel->setText(localised(_map->name));
    // The -1 for an unknown count is shown as 0.
    clearCountLabel->setText(
        filled(localised("[[common_clear_finish_count]]"), {std::to_string(std::max(finishCount, 0))}));
    clearProgressContainer->setActive(theme.missionThemeType == MissionThemeType::Tower);
    showStars();

    auto cost = StageCost::of(*_map);
    requirementTitleLabel->setText(cost.title());
    requirementLabel->setText(std::to_string(cost.amount));
    cost.showSign(*costSign);
    requiremmentContainer->setActive(theme.missionThemeType != MissionThemeType::WorldBoss);
    newSprite->setActive(state.mark == StageMark::New);
    clearSprite->setActive(state.mark == StageMark::Clear);

    auto waitsFor = state.finishFirst
                        ? filled(localised("[[common_unlock_tips]]"), {localised(state.finishFirst->name)})
                        : std::string();
    // This must come after the marks and the cost are set, because close hides them again. If
    // several reasons hold, a closed land goes before a used-up day, and that before an unfinished
    // stage.
    if (!state.isOpen())
        close(state.closed ? localised("[[theme_closed]]") : state.usedUp ? localised("[[theme_tomorrow]]") : waitsFor);
    // Without an own record of the land there is no clock, whatever its type.
    bool daily = own && (theme.missionThemeType == MissionThemeType::Newbie ||
                         theme.missionThemeType == MissionThemeType::Junior);
    daily = daily && state.isOpen(); // else the clock would cover the reason
    timeContainer->object().setActive(daily);
    if (!daily) return;
    timeContainer->over.set([this] { close(localised("[[theme_tomorrow]]")); });
    timeContainer->until(nextDailyReset());
}

void UI_StageNode::showNext() {
    costPlate->setSprite("button_gold");
}

// Needs the stage that show has stored. With 3 star sprites and 2 goals the third star is hidden;
// goals beyond the number of sprites are not drawn.
void UI_StageNode::showStars() {
    auto bonuses = StageBonuses::of(_map->map_id);
    for (std::size_t i = 0; i < starSpriteList.size(); ++i) {
        starSpriteList[i]->object().setActive(i < bonuses.size());
        if (i < bonuses.size()) starSpriteList[i]->setSprite(bonuses[i]->unlocked ? "icon_star" : "icon_star_off");
    }
}

// Locks the row and leaves the name and the reason readable on a darkened ground. It is used both
// by show and, later, by the count-down when it ends.
void UI_StageNode::close(std::string_view reason) {
    button().setTouchable(false);
    lockSprite->setActive(true); // a dark ground
    nameLabel->setColour({1, 1, 1});
    reasonLabel->setText(std::string(reason));
    for (auto& part : {stars, clearProgressContainer, requiremmentContainer, newSprite, clearSprite})
        part->setActive(false);
    missionDetailButton->object().setActive(false);
    bgSprite->setColour({0.5f, 0.5f, 0.5f});
}
