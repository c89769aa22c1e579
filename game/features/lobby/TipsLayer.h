#pragma once
#include "game/hub/LobbyScreen.h"
#include "game/ui/UI_GameHints.h"

// All the game's hints, to leaf through
class TipsLayer : public LobbyScreen {
public:
    void init(const LayerInfo&) override;

    Ref<UI_GameHints> gameHints;
    FIELDS(TipsLayer, LobbyScreen, gameHints)
};
