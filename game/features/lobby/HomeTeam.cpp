/*
 * Stands the default team's heroes in a row of pooled nodes and lets the player choose another
 * leader. show() clears and rebuilds the row, both on enabling and after a change. A change goes
 * through the picker, then the server, then the local list of teams, so stopping at either of the
 * first two leaves the team as it was.
 */
#include "game/features/lobby/HomeTeam.h"

#include "engine/ui/Panel.h"
#include "game/core/InfoController.h"
#include "game/heroes/HeroPickers.h"
#include "game/heroes/UI_TeamHeroNode.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/HeroRequests.h"
#include "game/model/User.h"
#include "game/net/ServerConnection.h"
#include "game/ui/SoundZManager.h"

COMPONENT(HomeTeam)

namespace {
constexpr std::pair<UserHeroTeam::JobRoll, float> places[] = { // those in front come last
    {UserHeroTeam::JobRoll::Member_3, 300},
    {UserHeroTeam::JobRoll::Member_2, 100},
    {UserHeroTeam::JobRoll::Member_1, -100},
    {UserHeroTeam::JobRoll::Leader, -300}};
}

void HomeTeam::onEnabled() {
    show();
}

void HomeTeam::show() {
    // Cleared before the team is looked up, so a player without one sees an empty row and no
    // leftovers.
    PoolHelper::DespawnChildren(PoolType::UI, *heroes);
    auto team = User::current()->getDefaultUserHeroTeam();
    if (!team) return;
    for (auto [roll, x] : places) {
        auto hero = team->teamHeroDict.find(roll);
        // An empty place leaves a gap; the others keep their own x.
        if (hero == team->teamHeroDict.end()) continue;
        auto& node = PoolHelper::Spawn<UI_TeamHeroNode>(PoolType::UI, "UI_TeamHeroNode", heroes);
        node.init(hero->second);
        node.showStage(false);
        node.showStar(false);
        node.showLv(false);
        node.object().setPosition({x, -724, 0});
        node.object().setScale(1.6f);
        // The touch area belongs to the figure, so a node that has none can't be tapped.
        if (auto* figure = node.GetSkeletonAnimation()) {
            auto& area = figure->object().add<TouchArea>();
            fitToFigure(area, *figure);
            area.clicks.add([] { LobbySceneController::GetInstance().open("TeamEditLayer"); });
        }
    }
}

void HomeTeam::onClickLobbyHero() {
    // The routine's name serves as the guard: a second tap while the picker is open does nothing.
    if (runsRoutine("leader") || !User::current()->getDefaultUserHeroTeam()) return;
    SoundZManager::Play("#sfx_001");
    start(changeLeader(), "leader");
}

Routine HomeTeam::changeLeader() {
    auto team = User::current()->getDefaultUserHeroTeam();
    if (!team) co_return;
    auto leader = co_await PickTeamMember(*team, UserHeroTeam::JobRoll::Leader);
    if (!leader || !*leader) co_return;
    // Edited as a copy, because the shared team must not change before the server agrees.
    UserHeroTeam edited = *team;
    edited.teamHeroDict[UserHeroTeam::JobRoll::Leader] = *leader;
    if (!co_await ServerConnection::GetInstance().ask(ActionManageTeam({{edited.team_id, edited}}, -1))) co_return;
    auto teams = UserHeroTeam::list();
    // The entry is replaced by a new object, so whoever still holds the old team keeps it
    // unchanged. The list is stored before show() reads the team again.
    for (auto& known : teams)
        if (known->team_id == edited.team_id) known = std::make_shared<UserHeroTeam>(edited);
    InfoController::GetInstance().setInstanceInfo(std::move(teams));
    show();
}
