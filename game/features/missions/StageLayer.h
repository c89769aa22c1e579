#pragma once
#include "engine/ui/ScrollView.h"
#include "game/features/missions/UI_StageNode.h"
#include "game/hub/LobbyScreen.h"
#include "game/model/MissionRequests.h"
#include "game/ui/widgets/UIBetterGrid.h"

// The stages of a land
class StageLayer : public LobbyScreen {
public:
    struct StageLayerInfo : LayerInfo {
        int theme_id = 0;
        int preSelectedMapId = -1; // whose details open by themselves
        FIELDS(StageLayerInfo, NoFields, theme_id, preSelectedMapId)
    };
    void init(const LayerInfo& info) override;
    void Show() override;
    UI_StageNode* rowOf(int map_id) const;

    Ref<Label> stageNameLabel, descLabel;
    Ref<Button> infoBg; // tells what a tower is while it is pressed
    Ref<Sprite> bannerTexture;
    Ref<Object> infoContainer, bubbleContainer, feedBtn;
    Ref<CountDown> timeContainer;
    Ref<ScrollView> scrollView;
    Ref<UIBetterGrid> bGrid;
    FIELDS(StageLayer, LobbyScreen, stageNameLabel, descLabel, infoBg, bannerTexture, infoContainer, bubbleContainer,
           feedBtn, timeContainer, scrollView, bGrid)

protected:
    void onCreated() override;

private:
    Routine fill();
    Routine fetchTowerProgress();
    Routine closeInTime();
    void showHead();
    void addRow(const MapDataPtr& map);
    void enter(const MapData& map);
    void showMissionDetailPopup(const MapData& map);

    ThemePtr _theme;
    int _preSelectedMapId = -1;
    int _next = 0;                      // the stage to play now
    std::vector<MapProgress> _progress; // of a tower
    std::int64_t _weekEnd = 0;          // of a tower, 0 for none
    RoutineHandle _closing;
};
