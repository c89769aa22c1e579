/*
 * Shows a price as a row of item icons and a number of coins. Each show() fills the icons it has
 * from the front, spawns those it lacks and gives the surplus back to the pool, so _icons matches
 * the price shown last.
 */
#include "game/heroes/RequiredItems.h"

#include "game/core/NumberText.h"
#include "game/model/LocalSettingData.h"
#include "game/model/User.h"
#include "game/ui/PoolHelper.h"

#include <algorithm>

COMPONENT(RequiredItems)

void RequiredItems::show(const Price& price) {
    std::size_t shown = 0; // icons stay where they are: a held button changes their numbers in each frame
    for (auto [id, quantity] : price.items) {
        auto item = LocalSettingData::current()->itemList.find(id);
        // An unknown id takes no icon and leaves no gap.
        if (!item) continue;
        if (shown == _icons.size())
            _icons.emplace_back(
                &PoolHelper::Spawn<UI_StoneRequireIconNode>(PoolType::UI, "UI_StoneRequireIconNode", &items->object()));
        auto& icon = *_icons[shown++];
        icon.object().setActive(true);
        icon.init(item, quantity);
    }
    // After 4 items, a price with 2 returns the last two icons. Each is handed back before
    // pop_back() drops the Ref to it.
    for (; _icons.size() > shown; _icons.pop_back()) PoolHelper::QuickDespawn(PoolType::UI, &_icons.back()->object());
    if (!coinValueLabel) return;
    coinValueLabel->setText(grouped(price.coin));
    showShort(*coinValueLabel, User::current()->coin < price.coin);
}

UI_StoneRequireIconNode* RequiredItems::iconOf(int itemId) const {
    auto icon = std::ranges::find_if(_icons, [&](auto& icon) { return icon->item()->item_id == itemId; });
    return icon == _icons.end() ? nullptr : icon->get();
}
