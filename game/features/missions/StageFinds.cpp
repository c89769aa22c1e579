/*
 * Fills rows of small pictures for a stage's bosses and rewards. showBosses and showDrops pick the
 * ids or finds from MapData, make a cell for each and return whether there is something to show,
 * so that a caller can tell an empty row. A cell sets its picture by asset key and hangs a bubble
 * on its touch area.
 */
#include "game/features/missions/StageFinds.h"

#include "engine/text/TextStore.h"
#include "game/battle/data/EnemyData.h"
#include "game/core/DatabaseZManager.h"
#include "game/heroes/UI_ItemDescBubble.h"
#include "game/net/UIAtlasManager.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/widgets/GridRows.h"

COMPONENT(UI_DropItemCell)
COMPONENT(UI_BossCell)

bool UI_DropItemCell::show(const ItemPtr& item) {
    // Tested first, so a missing picture leaves the rest of the cell untouched and showDrops hands
    // it back to the pool.
    if (!UIAtlasManager::SetSprite("#" + item->asset_key + "-icon", *texture)) return false;
    bool chip = item->itemType() == Item::ItemType::Chip, stone = item->itemType() == Item::ItemType::Stone;
    frameSprite->object().setActive(!chip);
    if (!chip) frameSprite->setSprite(Item::getFrameName(*item));
    if (stone) bgSprite->setSprite(Item::getStoneBackgroundName(*item));
    UI_ItemDescBubble::showWhilePressed(*object().component<TouchArea>(), [item] { return describe(*item); });
    return true;
}

bool UI_DropItemCell::show(const HeroDataPtr& hero) {
    if (!UIAtlasManager::SetSprite("#" + hero->asset_key + "-icon", *texture)) return false;
    frameSprite->setSprite(HeroData::getFrameName(hero->rarity));
    heroTypeSprite->object().setActive(true);
    heroTypeSprite->setSprite(HeroData::getHeroTypeIconName(hero->element));
    UI_ItemDescBubble::showWhilePressed(*object().component<TouchArea>(), [hero] { return describe(*hero); });
    return true;
}

void UI_BossCell::show(int enemy_id) {
    auto enemies = DatabaseZManager::getDataFromDB<EnemyData>(QueryEnum::GetEnemyByEnemyId, {enemy_id});
    // The order matters: front() may only be read once the list is known not to be empty.
    bool known =
        !enemies.empty() && UIAtlasManager::SetSprite("#" + enemies.front()->asset_key + "-icon", *bossTexture);
    bossTexture->object().setActive(known);
    bossIcon->object().setActive(!known);
    if (!known) return;
    auto name = localised(enemies.front()->name); // stronger variants have a number
    // Only digits go: "Golem 2" becomes "Golem " with its space kept.
    std::erase_if(name, [](char letter) { return letter >= '0' && letter <= '9'; });
    UI_ItemDescBubble::showWhilePressed(*object().component<TouchArea>(), [name] { return BubbleText{name, {}}; });
}

bool showBosses(UIBetterGrid& grid, const MapData& map, bool butTheFirst) {
    auto ids = map.displayEnemyIdList;
    if (ids.empty()) ids.push_back(map.display_enemy_id);
    if (butTheFirst) std::erase(ids, map.display_enemy_id);
    // Runs after the fallback above, which may itself have added 0. With ids 5, 0 and 7 and 5 as
    // display_enemy_id, butTheFirst leaves just 7.
    std::erase(ids, 0);
    fillRows<UI_BossCell>(grid, "UI_BossCell", ids, [](auto& cell, int id) { cell.show(id); });
    return !ids.empty();
}

bool showDrops(UIBetterGrid& grid, const MapData& map) {
    PoolHelper::DespawnChildren(PoolType::UI, grid.object());
    bool any = false;
    auto add = [&](auto& find) {
        auto& cell = PoolHelper::Spawn<UI_DropItemCell>(PoolType::UI, "UI_DropItemCell", &grid.object());
        cell.object().setScale(2);
        if (cell.show(find))
            any = true;
        else
            PoolHelper::QuickDespawn(PoolType::UI, &cell.object());
    };
    for (auto& [item, count] : map.displayReward.TryGetItem()) add(item);
    for (auto& hero : map.displayReward.TryGetHero()) add(hero);
    // Comes last, when cells without a picture are already handed back, so that they take no place
    // in the row.
    grid.Reposition();
    return any;
}
