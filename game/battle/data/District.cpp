#include "game/battle/data/District.h"

#include "game/battle/data/EnemyData.h"
#include "game/core/ObjectExtensions.h"

using namespace ObjectExtensions;

namespace {
// Both kinds of picture have the same three entries.
template <class Pictured> void readGround(const Dict& entry, Pictured& target) {
    auto& ground = entry.at("ground").as_object();
    target.ground_image = ToText(ground.at("asset_key"));
    target.ground_imageCenterX = ToInt(ground.at("centerX"));
    target.ground_imageCenterY = ToInt(ground.at("centerY"));
}
} // namespace

DiceLimits DiceLimits::read(const Dict& entry, std::string_view prefix) {
    DiceLimits limits;
    if (auto* share = entry.if_contains(std::string(prefix) + "total_dice_max"))
        limits.maxDicePercentage = ToFloat(*share);
    if (auto* colours = entry.if_contains(std::string(prefix) + "color_dice_max")) {
        if (auto* two = colours->as_object().if_contains("2")) limits.two_ElementDice_limit = ToInt(*two);
        if (auto* three = colours->as_object().if_contains("3")) limits.three_ElementDice_limit = ToInt(*three);
    }
    return limits;
}

void District::parsingJsonData(const Dict& districtData, const EnemyDataList& allEnemyData,
                               const Dict& allSkillDataDict) {
    for (auto& id : districtData.at("neighbour").as_array()) neighbourDistrictId.push_back(ToInt(id));
    type = static_cast<DistrictType>(ToInt(districtData.at("type")));
    readGround(districtData, *this);

    auto read = [&](std::string_view key, int& target) {
        if (auto* value = districtData.if_contains(key)) target = ToInt(*value);
    };
    read("zone_id", zone_id);
    read("coin", coinChanged);
    read("active_skill_countdown", activeSkillCDMinus);
    read("display_enemy_id", display_enemy_id);
    read("display_item_id", display_item_id);
    if (auto* value = districtData.if_contains("hp")) hpChangedPercentage = ToFloat(*value);
    diceLimits = DiceLimits::read(districtData, "");
    if (auto* reward = districtData.if_contains("reward")) districtReward.emplace(*reward);
    if (auto* reward = districtData.if_contains("chest_reward")) chestReward.emplace(*reward);
    if (auto* enemies = districtData.if_contains("enemy"))
        for (auto& [position, enemy] : enemies->as_object())
            inGameEnemyList.push_back(InGame_Enemy::createFrom(
                allEnemyData, enemy.as_object(), static_cast<InGame_Enemy::Enemy_Pos>(ToInt(Value(position))),
                allSkillDataDict));
}

void Link::parsingJsonData(const Dict& linkData) {
    readGround(linkData, *this);
}
