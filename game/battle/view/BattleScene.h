#pragma once
#include "engine/scene/World.h"
#include "game/battle/data/InGameData.h"

#include <functional>
#include <memory>

class GameServices;

// The scene "GameScene" holds one battle of the mission that runs. The mission's state stays here between its battles.
class BattleScene {
public:
    static BattleScene& GetInstance() { return World::current().service<BattleScene>(); }
    BattleScene(); // defines the scene
    ~BattleScene();

    void begin(std::shared_ptr<InGameData> mission); // one that the server has just opened; it is saved at once
    // Asks the server for the mission and enters its first battle; `started` stays false if it refuses.
    Routine startMission(int map_id, int team, int helperAccount, bool& started);
    // The one that the player was torn out of, for him to resume or to give up. One that was won already is reported.
    Routine findMission(std::shared_ptr<InGameData>& mission);
    void resume(std::shared_ptr<InGameData> mission);
    void nextBattle();
    void leave(); // the mission is over

    std::shared_ptr<InGameData> run;
    std::function<void()> missionOver; // where the player goes from here; the lobby, once there is one

private:
    bool canGoOn(const InGameData& mission);
    Routine reportVictory(const InGameData& mission);
    GameServices& services();
    std::unique_ptr<GameServices> _services;
};
