#pragma once
#include "engine/ui/Grid.h"
#include "engine/ui/Toggle.h"
#include "game/hub/LobbyScreen.h"

// Daily tasks, achievements, weekly tasks, and those of newcomers
class MissionLayer : public LobbyScreen {
public:
    void init(const LayerInfo&) override;
    void Show() override;

    std::vector<Ref<Toggle>> tabs;
    Ref<Grid> tabGrid;
    FIELDS(MissionLayer, LobbyScreen, tabs, tabGrid)

private:
    Routine askForNewcomer();
};

// The daily tasks alone. No screen leads here.
class DailyMissionLayer : public LobbyScreen {
public:
};
