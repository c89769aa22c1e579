#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/heroes/UI_TeamEditNode.h"

// A whole team with its helper, as it would start a mission: a page of the choice before it.
//
//     auto& page = PoolHelper::Spawn<UI_TeamDialogNode>(PoolType::UI, "UI_TeamDialogNode", &pages->object());
//     page.init(1, 5, team);
class UI_TeamDialogNode : public Component {
public:
    void init(int teamNum, int allTeamCount, UserHeroTeamPtr team); // counted from 1
    UserHeroTeamPtr team;

    Ref<Label> teamNumLabel, leaderSkillNameLabel, leaderSkillDescLabel, friendSkillNameLabel, friendSkillDescLabel,
        hpValueLabel;
    Ref<ElementAttacks> attacks;
    Ref<Object> teamPagingContainer;
    std::vector<Ref<Object>> userHeroContainerList; // leader, members, helper
    FIELDS(UI_TeamDialogNode, NoFields, teamNumLabel, leaderSkillNameLabel, leaderSkillDescLabel, friendSkillNameLabel,
           friendSkillDescLabel, hpValueLabel, attacks, teamPagingContainer, userHeroContainerList)

private:
    void showDots(int teamNum, int allTeamCount);
};
