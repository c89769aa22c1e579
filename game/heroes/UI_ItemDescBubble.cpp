#include "game/heroes/UI_ItemDescBubble.h"

#include "engine/text/TextStore.h"
#include "game/core/Texts.h"
#include "game/model/LocalSettingData.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/UIRoot.h"

#include <fmt/format.h>

COMPONENT(UI_ItemDescBubble)

BubbleText describe(const HeroData& heroData) {
    return {fmt::format("No. {} {}", heroData.display_id, localised(heroData.name)),
            localised("[[common_default_hero_description]]")};
}

BubbleText describe(const Item& item) {
    return {localised(item.name), localised(item.description)};
}

void UI_ItemDescBubble::showWhilePressed(TouchArea& area, std::function<BubbleText()> text) {
    area.presses.add([&area, text = std::move(text), shown = Ref<UI_ItemDescBubble>()](bool pressed) mutable {
        if (shown) PoolHelper::QuickDespawn(PoolType::UI, &shown->object());
        if (!pressed) return;
        auto content = text();
        if (content.name.empty() && content.description.empty()) return;
        shown = PoolHelper::Spawn<UI_ItemDescBubble>(PoolType::UI, "UI_ItemDescBubble", &UIRoot::GetInstance().scene());
        if (shown) shown->init(area.object().worldPosition(), content);
    });
}

void UI_ItemDescBubble::init(glm::vec3 worldPosition, const BubbleText& text) {
    bool sentence = text.description.empty();
    itemName->setText(sentence ? "" : text.name);
    itemDesc->setText(text.description);
    bossName->setText(sentence ? text.name : "");
    bg->setSize(sentence ? glm::vec2(400, 100) : glm::vec2(600, 150));
    object().setWorldPosition({std::clamp(worldPosition.x + 150, -180.f, 180.f), worldPosition.y + 150, 0});
}
