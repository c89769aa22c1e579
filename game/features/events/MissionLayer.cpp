#include "game/features/events/MissionLayer.h"

COMPONENT(MissionLayer)
LOBBY_SCREEN(MissionLayer, {.background = BGTag::StageMap})
COMPONENT(DailyMissionLayer)
LOBBY_SCREEN(DailyMissionLayer, {.background = BGTag::StageMap})

void MissionLayer::Show() {
    tabs.front()->set(true);
    LobbyScreen::Show();
}
