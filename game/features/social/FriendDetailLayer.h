#pragma once
#include "game/features/social/UI_FriendNode.h"
#include "game/hub/LobbyScreen.h"
#include "game/model/MissionThemeType.h"
#include "game/ui/widgets/RecordList.h"

// Chooses the helper for a stage, and hands him on to the team's confirmation:
//
//     hub.open("FriendDetailLayer", {{"map_id", 12}, {"missionThemeType", "Normal"}});
//
// "MissionDetailLayer" gets the same values, and the player as "userFriend".
class FriendDetailLayer : public LobbyScreen {
public:
    struct FriendDetailLayerInfo : LayerInfo {
        int map_id = 0;
        MissionThemeType missionThemeType{};
        int world_boss_id = 0; // of the event that the stage belongs to, 0 for none
        FIELDS(FriendDetailLayerInfo, NoFields, map_id, missionThemeType, world_boss_id)
    };
    void init(const LayerInfo& info) override;
    int getSelectedMap() const { return _wanted.map_id; }
    std::function<void(UI_FriendNode*)> tuto_onNodeShow; // once, with the first card; null without any

    void openFilter();

    Ref<RecordList> players;
    Ref<Label> orderLabel;
    FIELDS(FriendDetailLayer, LobbyScreen, players, orderLabel)
    OPERATIONS(FriendDetailLayer, LobbyScreen, openFilter)

protected:
    Routine showing() override;

private:
    void fill();
    void choose(const UserFriend& player);

    FriendDetailLayerInfo _wanted;
    UserFriendList _userFriendList; // whom the server offers
    bool _asked = false;            // coming back, the player finds the list as he left it
};
