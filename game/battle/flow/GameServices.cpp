/*
 * Answers a battle's requests from the static tables, the player's files and the server. Ending a
 * mission and buying a continue both wait first until pending writes to the disk are done, then
 * send, then turn the answer into an outcome that the caller can show and retry. The lobby's
 * record is filled only after a successful reply. Fields are put together once for a zone and then
 * kept as long as this object lives.
 */
#include "game/battle/flow/GameServices.h"

#include "engine/device/Reporting.h"
#include "game/battle/flow/BattleRequests.h"
#include "game/core/DatabaseZManager.h"
#include "game/core/SerializationZManager.h"
#include "game/model/Entries.h"
#include "game/model/LocalSettingData.h"
#include "game/model/TrackingHelper.h"
#include "game/model/Tuto_Data.h"
#include "game/model/User.h"

#include <fmt/format.h>

using DatabaseZManager::getDataFromDB;

namespace {
constexpr std::string_view playTimeTag = "PlayTime";

// The server may do what is asked for even if the program ends now. So the run that asks lies on the disk before.
Until saved(const SerializationZManager& files) {
    // The condition is asked again until it holds and refers to the files, which must outlive the
    // wait.
    return until([&files] { return !files.saving(); });
}

template <class Result> RequestOutcome outcomeOf(const Answer<Result>& answer) {
    using enum RequestFailure::Kind;
    // The network flag is set only for a lost request; any other failure brings just its message.
    return {bool(answer), !answer && answer.failure.kind == Lost, answer.failure.message};
}
} // namespace

std::shared_ptr<const BattleField> GameServices::field(int zone_id) {
    // An unknown zone gets an empty entry here. That doesn't count as known, so a zone missing
    // from the tables is looked up again the next time.
    auto& known = _fields[zone_id];
    if (known) return known;
    auto zones = getDataFromDB<Zone>(QueryEnum::GetZoneByZoneId, {zone_id});
    if (zones.empty()) return nullptr;
    auto field = std::make_shared<BattleField>();
    field->zone = *zones.front();
    field->layout = field->zone.getParsedZoneData();
    for (auto& tile : getDataFromDB<TileData>(QueryEnum::GetTileList)) field->tiles.push_back(*tile);
    for (auto& trap : getDataFromDB<ZoneTrap>(QueryEnum::GetZoneTrapList)) field->zoneTrapList.push_back(*trap);
    for (auto& decoration : getDataFromDB<DecorationData>(QueryEnum::GetDecorationList))
        field->decorations.push_back(*decoration);
    // Stored only when complete: if reading a table throws, the entry stays empty and no
    // half-filled field is handed out later.
    return known = field;
}

BattleSettings GameServices::settings() {
    auto server = LocalSettingData::current();
    BattleSettings settings;
    // A server value of 0 keeps the default of 7 seconds.
    if (server->inputTime != 0) settings.inputTime = server->inputTime;
    // The two values are taken only if both are there. A division of 2 or less is still passed
    // over: a radio of 0.1 with a division of 2 gives 0.1 and the default 6.
    if (server->healingRadio && server->healingDivision) {
        settings.healingRadio = *server->healingRadio;
        if (*server->healingDivision > 2) settings.healingDivision = *server->healingDivision;
    }
    settings.elementDiceCDList = server->elementDiceCDList;
    settings.freeContinue = !Tuto_Data::current()->IsFinishedTutor(Tuto_Step::Finished_STAGE_BATTLE);
    return settings;
}

void GameServices::saveSnapshot(const InGameData& inGameData, bool backup) {
    _files.SerializeInGameData(inGameData.packed(), backup);
}

double GameServices::savedPlayTime() {
    return UserDefaultZManager::GetInstance().Load<double>(playTimeTag, FileType::UserDefault);
}
void GameServices::savePlayTime(double seconds) {
    UserDefaultZManager::GetInstance().Save(seconds, playTimeTag, FileType::UserDefault);
}

Returning<RequestOutcome> GameServices::endMission(MissionReport mission, EndGameTempData& record) {
    co_await saved(_files);
    auto end = co_await _server.send(ActionGameEnd(mission));
    // Leaves before the record is touched, so the same one can be handed in again with the next
    // try.
    if (!end) co_return outcomeOf(end);
    record.gainedReward = std::move(end->gainedReward);
    record.usedTeam = std::move(end->lastGameTeam);
    record.lastGameFriend = std::move(end->lastGameFriend);
    record.challengeSuccess = end->challengeSuccess;
    record.completedAchievementCount = end->completedAchievementCount;
    record.world_boss_progress = end->world_boss_progress;
    record.worldBossInfo = std::move(end->worldBossInfo);
    // Parts of the reply have been moved away by now, but outcomeOf reads only success and
    // failure.
    co_return outcomeOf(end);
}

Returning<ContinueOutcome> GameServices::buyContinue(const InGameData& inGameData, bool lostBefore,
                                                     std::function<void()> refused) {
    co_await saved(_files);
    auto request = ActionGameContinue(inGameData.userGameId, inGameData.map->map_id, {}, inGameData.continueAskedAt);
    if (!lostBefore) request.refused = refused; // maintenance doesn't tell whether a lost try was paid
    auto price = co_await _server.send(std::move(request));
    // After a lost try, only an explicit refusal of this one tells that nothing was paid. If this
    // one is lost too, the question stays open and the callback isn't called.
    if (lostBefore && !price && price.failure.kind == RequestFailure::Kind::Refused) refused();
    // Without a result the price is -1, which stands for no further continue.
    co_return {outcomeOf(price), price.result.value_or(-1)};
}

int GameServices::credit() {
    return User::current()->credit;
}

// Tells how far new players get.
void GameServices::missionStarted(const InGameData& inGameData) {
    constexpr std::pair<const char*, UserStep> steps[] = {
        {"stage_2", UserStep::Enter_Stage_2},  {"stage_4", UserStep::Start_Stage_4},
        {"stage_5", UserStep::Start_Stage_5},  {"stage_6", UserStep::Start_Stage_6},
        {"stage_7", UserStep::Start_Stage_7},  {"stage_10", UserStep::Start_Stage_10},
        {"stage_13", UserStep::Start_Stage_13}};
    int map_id = inGameData.map->map_id;
    // A map already marked in the completion file says nothing new about progress.
    if (UserDefaultZManager::GetInstance().Load<bool>(std::to_string(map_id), FileType::MapCompletion)) return;
    for (auto& [stage, step] : steps) {
        // Starts anew for each stage, so that the id of one can't carry over to the next.
        int id = 0;
        readOptional(LocalSettingData::current()->tutorialIDInfoDict, stage, id);
        if (id == map_id) return TrackingHelper::checkUserPlayProgress(step);
    }
}

void GameServices::track(Event event, const InGameData& inGameData) {
    // Indexed by the event's number, so the order must follow the enum: StageContinueWithPayment
    // is 3 and picks the fourth text.
    constexpr const char* actions[] = {"Stage Complete", "Stage Fail", "Stage Continue", "Stage Continue With Payment",
                                       "Stage Exist"};
    auto label = fmt::format("(Map Id: {})", inGameData.map->map_id);
    // A completed stage is labelled "(Map Id: 12)", the other events "(Map Id: 12) | (Dis Id: 3)",
    // which tells where on the route they happened.
    if (event != Event::StageComplete) label += fmt::format(" | (Dis Id: {})", inGameData.currentDistrictId);
    Reporting::GetInstance().event("Stage", actions[static_cast<int>(event)], label, 0);
}
