/*
 * Fills one page of the team choice: team number, paging dots, hero figures, the skills of leader
 * and helper, and the team's totals. The places are cleared before new figures are spawned, so
 * init can run again on the same page. The helper is found in the team's dictionary under the
 * Friend role, like the others under theirs.
 */
#include "game/heroes/UI_TeamDialogNode.h"

#include "engine/text/TextStore.h"
#include "game/ui/PoolHelper.h"

#include <fmt/format.h>

#include <cmath>

COMPONENT(UI_TeamDialogNode)

void UI_TeamDialogNode::init(int teamNum, int allTeamCount, UserHeroTeamPtr shownTeam) {
    team = std::move(shownTeam);
    teamNumLabel->setText(fmt::format("{} {}", localised("[[common_team]]"), teamNum));
    showDots(teamNum, allTeamCount);

    using enum UserHeroTeam::JobRoll;
    for (auto& place : userHeroContainerList) PoolHelper::DespawnChildren(PoolType::UI, *place);
    for (auto& [roll, hero] : team->teamHeroDict) {
        // Roles are counted from 1 and places from 0, so the role with value 1 stands in the first
        // container. The index isn't checked: the list needs a container for each role a team can
        // hold.
        auto& place = *userHeroContainerList[static_cast<std::size_t>(roll) - 1];
        auto& node = PoolHelper::Spawn<UI_TeamHeroNode>(PoolType::UI, "UI_TeamHeroNode", &place);
        node.init(hero);
        // Must come after init, which switches the detail area off at its end.
        node.showDetail(true);
        node.showInfoBtn(true);
        node.object().setPosition({0, -50, 0});
    }

    // A role that nobody fills gives null, which is passed on to SkillText::ofLeader.
    auto heroAt = [&](UserHeroTeam::JobRoll roll) {
        auto found = team->teamHeroDict.find(roll);
        return found == team->teamHeroDict.end() ? nullptr : found->second.get();
    };
    SkillText leader = SkillText::ofLeader(heroAt(Leader)), helper = SkillText::ofLeader(heroAt(Friend));
    leaderSkillNameLabel->setText(leader.name);
    leaderSkillDescLabel->setText(
        fmt::format("[FF9900FF]{}:[-] {}", localised("[[common_leader_skill]]"), leader.description));
    friendSkillNameLabel->setText(helper.name);
    friendSkillDescLabel->setText(
        fmt::format("[13ACFFFF]{}:[-] {}", localised("[[common_friend_skill]]"), helper.description));

    TeamTotals totals(*team);
    hpValueLabel->setText(fmt::to_string(totals.hp));
    attacks->show(totals);
}

void UI_TeamDialogNode::showDots(int teamNum, int allTeamCount) {
    if (allTeamCount < 2) return;
    int page = 0;
    for (auto& dot : teamPagingContainer->children()) {
        ++page;
        // Dots beyond the number of teams are hidden, so the container must hold at least as many
        // dots as there are teams.
        dot->setActive(page <= allTeamCount);
        dot->component<Sprite>()->setSprite(page == teamNum ? "Page001" : "Page002");
        // The last visible dot sits at 0 and the others lie to its left: with five teams the first
        // is at 51 * (1 - 5) = -204.
        dot->setPosition({51.f * static_cast<float>(page - allTeamCount), 0, 0});
    }
}
