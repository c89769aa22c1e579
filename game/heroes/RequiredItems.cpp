#include "game/heroes/RequiredItems.h"

#include "game/core/NumberText.h"
#include "game/model/LocalSettingData.h"
#include "game/model/User.h"
#include "game/ui/PoolHelper.h"

#include <algorithm>

COMPONENT(RequiredItems)

void RequiredItems::show(const Price& price) {
    for (auto& icon : _icons)
        if (icon) PoolHelper::QuickDespawn(PoolType::UI, &icon->object());
    _icons.clear();
    auto settings = LocalSettingData::current();
    for (auto [id, quantity] : price.items) {
        auto item = settings->itemList.find(id);
        auto* icon =
            item ? PoolHelper::Spawn<UI_StoneRequireIconNode>(PoolType::UI, "UI_StoneRequireIconNode", &items->object())
                 : nullptr;
        if (!icon) continue;
        icon->init(item, quantity);
        _icons.emplace_back(icon);
    }
    if (!coinValueLabel) return;
    coinValueLabel->setText(grouped(price.coin));
    coinValueLabel->setColour(User::current()->coin < price.coin ? Colour{1, 0.35f, 0.3f} : Colour{});
}

UI_StoneRequireIconNode* RequiredItems::iconOf(int itemId) const {
    auto icon = std::ranges::find_if(_icons, [&](auto& icon) { return icon && icon->item()->item_id == itemId; });
    return icon == _icons.end() ? nullptr : icon->get();
}
