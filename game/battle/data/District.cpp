/*
 * Reads districts, their links and dice limits from a mission's data. A district takes its plain
 * entries first, then its limits, and last creates its enemies from the mission's definitions and
 * skills.
 */
#include "game/battle/data/District.h"

#include "game/model/Entries.h"

namespace {
// Both kinds of picture have the same three entries.
template <class Pictured> void readGround(const Dict& entry, Pictured& target) {
    readEntries(objectAt(entry, "ground"), "asset_key", target.ground_image, "centerX", target.ground_imageCenterX,
                "centerY", target.ground_imageCenterY);
}
} // namespace

// With the prefix "boss_" this looks up "boss_total_dice_max" and "boss_color_dice_max"; the inner
// keys "2" and "3" carry no prefix.
DiceLimits DiceLimits::read(const Dict& entry, std::string_view prefix) {
    DiceLimits limits;
    auto key = [=](const char* name) { return std::string(prefix) + name; };
    readOptional(entry, key("total_dice_max"), limits.maxDicePercentage);
    readOptional(objectAt(entry, key("color_dice_max")), "2", limits.two_ElementDice_limit, "3",
                 limits.three_ElementDice_limit);
    return limits;
}

// Needs a fresh district, since enemies are appended. districtId isn't read here and must be set
// by the caller.
void District::parsingJsonData(const Dict& districtData, const EnemyDataList& allEnemyData,
                               const Dict& allSkillDataDict) {
    neighbourDistrictId = convertedList<int>(districtData.at("neighbour").as_array());
    readEntries(districtData, "type", type);
    readGround(districtData, *this);
    readOptional(districtData, "zone_id", zone_id, "coin", coinChanged, "hp", hpChangedPercentage,
                 "active_skill_countdown", activeSkillCDMinus, "display_enemy_id", display_enemy_id, "display_item_id",
                 display_item_id, "reward", districtReward, "chest_reward", chestReward);
    diceLimits = DiceLimits::read(districtData, "");
    for (auto& [position, enemy] : objectAt(districtData, "enemy")) {
        // The key is the enemy's place as text, so "2" becomes the position with the value 2.
        auto pos = static_cast<InGame_Enemy::Enemy_Pos>(ObjectExtensions::ToInt(Value(position)));
        inGameEnemyList.push_back(InGame_Enemy::createFrom(allEnemyData, enemy.as_object(), pos, allSkillDataDict));
    }
}

void Link::parsingJsonData(const Dict& linkData) {
    readGround(linkData, *this);
}
