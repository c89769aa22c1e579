#pragma once
#include "game/model/Reward.h"

// A row of tbl_goddess_mission
struct GoddessMissionData : DataModelBase {
    int goddess_mission_id = 0;
    std::string name, description, reward;
    Reward rewardGained;
    FIELDS(GoddessMissionData, DataModelBase, goddess_mission_id, name, description, reward)

protected:
    void parse() override;
};

// How far the player has come in the chain
struct UserGoddessMissionInfo : DataModelBase {
    int currentMissionId = 0;
    std::vector<int> claimedMissionIdList, notClaimedMissionIdList; // completed ones
    FIELDS(UserGoddessMissionInfo, DataModelBase, currentMissionId, claimedMissionIdList, notClaimedMissionIdList)

    UserGoddessMissionInfo() = default;
    explicit UserGoddessMissionInfo(const Dict& source);
};
