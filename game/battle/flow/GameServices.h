#pragma once
#include "game/battle/flow/BattleServices.h"
#include "game/net/RequestSender.h"

#include <map>

class SerializationZManager;

// What battles need from outside, as the game has it: the static tables, the player's files and the server.
class GameServices final : public BattleServices {
public:
    GameServices(RequestSender& server, SerializationZManager& files) : _server(server), _files(files) {}

    std::shared_ptr<const BattleField> field(int zone_id) override;
    BattleSettings settings() override;
    void saveSnapshot(const InGameData& inGameData, bool backup) override;
    double savedPlayTime() override;
    void savePlayTime(double seconds) override;
    Returning<RequestOutcome> endMission(MissionReport report, EndGameTempData& record) override;
    Returning<ContinueOutcome> buyContinue(const InGameData& inGameData, bool lostBefore,
                                           std::function<void()> refused) override;
    int credit() override;
    void missionStarted(const InGameData& inGameData) override;
    void track(Event event, const InGameData& inGameData) override;

private:
    RequestSender& _server;
    SerializationZManager& _files;
    std::map<int, std::shared_ptr<const BattleField>> _fields; // a mission comes back to its zones
};
