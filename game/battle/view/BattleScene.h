#pragma once
#include "engine/scene/World.h"
#include "game/battle/data/InGameData.h"

#include <functional>
#include <memory>

class GameServices;

// What the player sets out for. It is saved before the server is asked, so that the same can be asked after a restart.
struct MissionStart {
    int map_id = 0, team_id = 1, friendAccountId = 0;
    MissionThemeType missionThemeType = MissionThemeType::Normal;
    std::vector<MissionAchievement> bonuses;
    int world_boss_id = -1;
    std::int64_t askedAt = 0;
    FIELDS(MissionStart, NoFields, map_id, team_id, friendAccountId, missionThemeType, bonuses, world_boss_id, askedAt)
};

// The scene "GameScene" holds one battle of the mission that runs. The mission's state stays here between its battles.
class BattleScene {
public:
    static BattleScene& GetInstance() { return World::current().service<BattleScene>(); }
    BattleScene(); // defines the scene
    ~BattleScene();

    void begin(std::shared_ptr<InGameData> mission); // one that the server has just opened; it is saved at once
    Routine startMission(MissionStart wanted);       // asks the server for it and enters its first battle
    // The one that the player was torn out of, for him to resume or to give up. One that was won already is reported;
    // if he gives that up, it comes with its `reportPending`, and the next launch tries again.
    Returning<std::shared_ptr<InGameData>> findMission();
    void resultsShown(int userGameId); // else the next launch brings them
    void resume(std::shared_ptr<InGameData> mission);
    void nextBattle();
    void leave(); // the mission is over

    std::shared_ptr<InGameData> run;
    std::function<void()> missionOver; // where the player goes from here

private:
    Returning<std::shared_ptr<InGameData>> findStart();
    void keep(InGameData& mission);
    bool canGoOn(const InGameData& mission);
    Routine reportVictory(InGameData& mission);
    static bool isShown(const InGameData& mission);
    GameServices& services();
    std::unique_ptr<GameServices> _services;
};
