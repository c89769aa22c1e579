#pragma once
#include "engine/ui/Toggle.h"
#include "game/hub/LobbyScreen.h"

// Daily tasks, achievements and weekly tasks
class MissionLayer : public LobbyScreen {
public:
    struct MissionLayerInfo : LayerInfo {};
    void init(const LayerInfo&) override {}
    void Show() override;

    std::vector<Ref<Toggle>> tabs;
    FIELDS(MissionLayer, LobbyScreen, tabs)
};

// The daily tasks alone. No screen leads here.
class DailyMissionLayer : public LobbyScreen {
public:
    struct DailyMissionLayerInfo : LayerInfo {};
    void init(const LayerInfo&) override {}
};
