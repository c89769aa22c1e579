#pragma once
#include "engine/ui/Sprite.h"
#include "engine/ui/Toggle.h"
#include "game/features/missions/WorldBossPage.h"
#include "game/hub/LobbyScreen.h"
#include "game/model/Theme.h"
#include "game/ui/widgets/CountDown.h"

// The giant whom all players fight: who hit it hardest, what that brings, and the way to it
class WorldBossMissionLayer : public LobbyScreen {
public:
    struct WorldBossMissionLayerInfo : LayerInfo {
        int map_id = 0;
        int world_boss_id = 0; // 0 if only the stage is known
        FIELDS(WorldBossMissionLayerInfo, NoFields, map_id, world_boss_id)
    };
    void init(const LayerInfo& info) override;
    void Show() override;

    Ref<Label> missionNameLabel;
    Ref<Sprite> bannerTexture;
    Ref<CountDown> timeContainer;
    Ref<WorldBossPage> worldBossRankingController, worldBossFrdRankingController, worldBossRewardController;
    FIELDS(WorldBossMissionLayer, LobbyScreen, missionNameLabel, bannerTexture, timeContainer,
           worldBossRankingController, worldBossFrdRankingController, worldBossRewardController)

protected:
    void onStart() override;

private:
    std::array<WorldBossPage*, 3> pages() const {
        return {worldBossRankingController, worldBossFrdRankingController, worldBossRewardController};
    }
    Routine reloadWorldBossInfoList();
    void showPages(const WorldBossInfo* info);

    MapDataPtr _map;
    ThemePtr _theme;
    int _world_boss_id = 0;
    std::string _name; // of the player
};
