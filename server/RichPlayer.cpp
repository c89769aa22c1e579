/*
 * Fills an account with high balances, all items, all maps won and all heroes of the static
 * tables. Heroes are added to those already there, so a second call adds a second set.
 */
#include "server/RichPlayer.h"

#include "game/model/LocalSettingData.h"

void makeRich(Account& account) {
    auto tables = LocalSettingData::current();
    account.credit = 50'000;
    account.coin = 5'000'000;
    account.level = 30;
    account.energy = 200;
    account.hero_limit = 500;
    account.tutor_complete = true;
    // Sets every bit, so each test for a finished step of the tutorial succeeds.
    account.tutor_step = ~0;
    for (auto& item : tables->itemList) account.items[item->item_id] = 60;
    for (auto& map : tables->mapList) account.wins.try_emplace(map->map_id, 1);
    for (auto& hero : tables->heroDataList) {
        auto& owned = account.heroes[account.newId()];
        owned.hero_id = hero->hero_id;
        owned.level = std::max(1, hero->max_level / 2);
        account.collected.insert(hero->hero_id);
        owned.slots = 4;
        for (int place : {1, 2}) {
            auto& talents = tables->heroTalentDataList;
            // Spreads the talents over the heroes. With display_id 5 and 10 talents, place 1 gives
            // 17 and so entry 7.
            auto number = static_cast<std::size_t>(hero->display_id * 3 + place * 2);
            owned.talents[place] = {talents[number % talents.size()]->hero_talent_id, place * 3};
        }
    }
}
