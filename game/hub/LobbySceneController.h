#pragma once
#include "engine/scene/World.h"
#include "game/hub/LobbyScreen.h"

// The hub of all screens outside a battle. Bars, banners, links, tasks and results name a screen as data, and so does
// everybody else:
//
//     auto& hub = LobbySceneController::GetInstance();
//     hub.open("HeroMergeLayer", {{"preSelectedUserHeroId", 12}});
class LobbySceneController {
public:
    static LobbySceneController& GetInstance() { return World::current().service<LobbySceneController>(); }

    // A locked feature is told to the player. An unknown screen or value is a logged error. A screen that lies below
    // comes up, and those above it go.
    void open(std::string_view screen, const Dict& values = {});
    // The same from within another screen, to which Back leads
    void push(std::string_view screen, const Dict& values = {});

    bool isFeatureUnlocked(std::string_view feature);
    void showFeatureLockedPopup(std::string_view feature);
};
