/*
 * Edits hero teams by their places in the list. The two change routines copy a team, put the
 * picked heroes into the copy and hand it to HeroChanges, where it stays pending until saveTeams()
 * settles it. The layer shows the team at _tabIdx, and draws it again when another tab goes on or
 * the watched roster reports a change.
 */
#include "game/features/roster/TeamEditLayer.h"

#include "engine/text/TextStore.h"
#include "game/heroes/HeroChanges.h"
#include "game/heroes/HeroPickers.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/User.h"
#include "game/ui/LayerController.h"

#include <fmt/format.h>

COMPONENT(TeamEditLayer)
LOBBY_SCREEN(TeamEditLayer,
             {.whenBelow = WhenBelow::Refill, .background = BGTag::StageMap, .backButton = false, .music = "#bgm_2"})

namespace {
UserHeroTeamPtr teamAt(int teamNum) { // null if there is none
    auto teams = UserHeroTeam::list();
    // A negative number turns into a huge index here, so the range check below catches it too.
    auto index = static_cast<std::size_t>(teamNum);
    return index < teams.size() ? teams[index] : nullptr;
}
} // namespace

Routine changeTeamMember(int teamNum, UserHeroTeam::JobRoll jobRoll) {
    auto before = teamAt(teamNum);
    if (!before) co_return;
    auto hero = co_await PickTeamMember(*before, jobRoll);
    // There are two kinds of nothing: no answer leaves the team as it was, while an answer that
    // holds a null hero empties the place.
    if (!hero) co_return;
    UserHeroTeam edited = *before;
    edited.teamHeroDict.erase(jobRoll);
    if (*hero) edited.teamHeroDict[jobRoll] = *hero;
    HeroChanges::GetInstance().editTeam(teamNum, std::move(edited));
}

Routine changeTeam(int teamNum) {
    auto before = teamAt(teamNum);
    if (!before) co_return;
    auto heroes = co_await PickTeam(*before);
    if (!heroes) co_return;
    UserHeroTeam edited = *before;
    edited.teamHeroDict.clear();
    // The answer is read in the order of ownRolls, so the second hero gets ownRolls[1]. A null
    // leaves that roll out of the team.
    for (std::size_t i = 0; i < heroes->size(); ++i)
        if (auto& hero = (*heroes)[i]) edited.teamHeroDict[UserHeroTeam::ownRolls[i]] = hero;
    HeroChanges::GetInstance().editTeam(teamNum, std::move(edited));
}

Returning<bool> saveTeams() {
    // With nothing pending it is false at once and settle() is not called.
    co_return HeroChanges::GetInstance().pending() && !co_await HeroChanges::GetInstance().settle();
}

void TeamEditLayer::init(const LayerInfo&) {
    auto teams = UserHeroTeam::list();
    auto usual = std::ranges::find(teams, User::current()->defaultHeroTeamId, [](auto& team) { return team->team_id; });
    // If the default team is not in the list, the first tab opens.
    _tabIdx = usual == teams.end() ? 0 : static_cast<int>(usual - teams.begin());
    for (std::size_t i = 0; i < tabs.size(); ++i) {
        tabLabels[i]->setText(fmt::format("{} {}", localised("[[common_team]]"), i + 1));
        tabs[i]->object().setActive(i < teams.size());
        tabs[i]->set(static_cast<int>(i) == _tabIdx, false);
        tabs[i]->changed.set([this, i] {
            // A tab that goes off is ignored, so only the one that goes on moves _tabIdx.
            if (!tabs[i]->value()) return;
            _tabIdx = static_cast<int>(i);
            refresh();
        });
    }
    teamEditNode->placeTapped.set([this](UserHeroTeam::JobRoll jobRoll) { start(changeTeamMember(_tabIdx, jobRoll)); });
    refresh();
}

void TeamEditLayer::onStart() {
    HeroRoster::watch(this, [this] { refresh(); });
}

void TeamEditLayer::refresh() {
    auto shown = teamAt(_tabIdx);
    teamEditNode->init(shown ? *shown : UserHeroTeam());
}

void TeamEditLayer::onBackBtnClick() {
    auto& hub = LobbySceneController::GetInstance();
    // Searches from the newest layer down, and the first known name decides: a StageLayer above
    // the LobbyLayer leads back, one below it leads home.
    for (auto& layer : LayerController::GetInstance().layers | std::views::reverse) {
        if (!layer) continue;
        auto& screen = layer->object().name;
        if (screen == "StageLayer" || screen == "MissionCompleteLayerV2") return hub.back();
        if (screen == "LobbyLayer") break; // what lies below it is over
    }
    hub.home();
}
