#pragma once
#include "engine/base/Referable.h"
#include "game/battle/flow/BattleServices.h"

class World;

// The seconds played in a mission, across its battles and restarts of the app. It counts only while it runs, and
// changes of the device's clock don't move it.
class PlayClock : public Referable {
public:
    PlayClock(World& world, GamePlayStatistics& statistics, BattleServices& services);

    void start(); // a new mission
    void resume();
    void pause();
    void stop(); // the mission is over
    double playTime() const;
    bool running() const { return _running; }

private:
    void setFocused(bool focused);

    World& _world;
    GamePlayStatistics& _statistics;
    BattleServices& _services;
    double _mark = 0;
    bool _running = false, _lostFocus = false;
};
