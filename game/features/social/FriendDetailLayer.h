#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "game/features/social/UI_FriendNode.h"
#include "game/hub/LobbyScreen.h"
#include "game/model/MissionThemeType.h"
#include "game/ui/widgets/UIBetterGrid.h"

// Chooses the helper for a stage, and hands him on to the team's confirmation:
//
//     hub.push("FriendDetailLayer", {{"map_id", 12}, {"missionThemeType", "Normal"}});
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

    Ref<ScrollView> scrollView;
    Ref<UIBetterGrid> friendGrid;
    FIELDS(FriendDetailLayer, LobbyScreen, scrollView, friendGrid)

protected:
    Routine showing() override;

private:
    void show(const UserFriendList& players);
    void slideIn();
    void choose(const UserFriend& player);

    FriendDetailLayerInfo _wanted;
    bool _filled = false; // coming back, the player finds the list as he left it
};
