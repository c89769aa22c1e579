/*
 * Turns the JSON texts in a stage's columns into the typed fields beside them. A
 * continue_requirement without "credit" leaves the price at -1, which stands for no continue.
 */
#include "game/model/MapData.h"

#include "game/core/JsonText.h"
#include "game/model/Entries.h"

void MapData::parse() {
    pathList = convertedList<int>(parseJsonArray(path));
    displayEnemyIdList = convertedList<int>(parseJsonArray(display_enemy_id_list));
    mapRequirement.requirementDict = parseJsonObject(requirement);
    displayReward = Reward(parseJsonObject(display_reward));
    challengeRewardList = convertedList<Reward>(parseJsonArray(turn_limit_reward));
    readOptional(parseJsonObject(continue_requirement), "credit", continueReuireCredits);
    readOptional(parseJsonObject(extra), "game_over_asset_key", gameOverAssetKey);
}
