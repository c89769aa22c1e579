/*
 * Composes short texts about heroes and items and shows them in a bubble near the touched area. An
 * area is given a callback once; at each touch the callback supplies the text, a bubble is spawned
 * from the pool and placed, and a routine on the bubble hands it back when the touch ends. Chips
 * have a text of their own, drawn from the summon offers and the hero they belong to.
 */
#include "game/heroes/UI_ItemDescBubble.h"

#include "engine/input/Input.h"
#include "engine/text/TextStore.h"
#include "game/core/DatabaseZManager.h"
#include "game/core/Texts.h"
#include "game/model/LocalSettingData.h"
#include "game/model/SummonData.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/UIRoot.h"

#include <fmt/format.h>

COMPONENT(UI_ItemDescBubble)

BubbleText describe(const HeroData& heroData) {
    return {fmt::format("No. {} {}", heroData.display_id, localised(heroData.name)),
            localised("[[common_default_hero_description]]")};
}

namespace {
// A chip says whose it is, and how many it takes to call him.
BubbleText describeChip(const Item& item) {
    auto offers = DatabaseZManager::getDataFromDB<SummonChipData>(QueryEnum::GetSummonChipList);
    // There may be no offer that asks for this chip, so the result is compared with the end before
    // it is read below.
    auto offer = std::ranges::find(offers, item.item_id, [](auto& offer) { return offer->requirementItemId; });
    constexpr int chipOfHero = 200000;
    // A chip's id is its hero's id plus 200000, so chip 200123 belongs to hero 123. Where no such
    // hero exists, the chip keeps its plain name and description.
    auto hero = LocalSettingData::current()->heroDataList.find(item.item_id - chipOfHero);
    BubbleText text{localised(item.name), localised(item.description)};
    if (!hero) return text;
    std::string labels;
    for (auto& label : hero->mergeLabels) labels += localised(label);
    // The brackets and the trailing space are added only around existing labels, so a hero without
    // any leaves no empty pair in the name.
    if (!labels.empty()) labels = "(" + labels + ") ";
    text.name =
        filled(localised("[[common_default_chip_name]]"), {std::to_string(hero->display_id), labels, text.name});
    if (item.description.empty()) text.description = localised("[[common_default_chip_description]]");
    // The count and the hero's name go into either description, the chip's own or the default, so
    // this must follow the choice above.
    if (offer != offers.end())
        text.description =
            filled(text.description, {std::to_string((*offer)->requirementItemCount), localised(hero->name)});
    return text;
}
} // namespace

BubbleText describe(const Item& item) {
    using enum Item::ItemType;
    if (item.itemType() == Chip) return describeChip(item);
    std::string_view otherwise = item.itemType() == Stone      ? "[[common_default_stone_description]]"
                                 : item.itemType() == ThemeKey ? "[[common_default_theme_key_description]]"
                                 : item.itemType() == Material ? "[[common_default_material_description]]"
                                                               : "";
    return {localised(item.name), localised(item.description.empty() ? otherwise : item.description)};
}

void UI_ItemDescBubble::showWhilePressed(TouchArea& area, std::function<BubbleText()> text) {
    // The callback is stored in the area's own signal, so the reference to the area doesn't
    // outlive it. Releases are ignored here because the bubble's routine watches for them itself.
    area.presses.add([&area, text = std::move(text)](bool pressed) {
        if (pressed) show(area, text());
    });
}

void UI_ItemDescBubble::showWhileHeld(TouchArea& area, std::function<BubbleText()> text) {
    area.longPresses.add([&area, text = std::move(text)] { show(area, text()); });
}

void UI_ItemDescBubble::show(TouchArea& area, const BubbleText& text) {
    if (text.name.empty() && text.description.empty()) return;
    auto& bubble =
        PoolHelper::Spawn<UI_ItemDescBubble>(PoolType::UI, "UI_ItemDescBubble", &UIRoot::GetInstance().scene());
    bubble.init(area.object().worldPosition() + glm::vec3(area.box().centre(), 0), text);
    bubble.start(bubble.untilReleased(&area));
}

Routine UI_ItemDescBubble::untilReleased(Ref<TouchArea> area) {
    // Waits one frame before the first check. The Ref is tested first on each pass, since the area
    // may vanish while the bubble is up; a deactivated area ends the wait as well.
    do co_await nextFrame();
    while (area && area->active() && world().service<Input>().isPressed(area->object()));
    PoolHelper::QuickDespawn(PoolType::UI, &object());
}

void UI_ItemDescBubble::init(glm::vec3 worldPosition, const BubbleText& text) {
    // With no description the name stands alone in bossName, and the other two labels are emptied
    // because a pooled bubble may still hold old text.
    bool sentence = text.description.empty();
    itemName->setText(sentence ? "" : text.name);
    itemDesc->setText(text.description);
    bossName->setText(sentence ? text.name : "");
    // Measured after the text is set. A text 300 wide gives 340 and is raised to 400, 500 gives
    // 540, and 700 gives 740 and is cut to 600.
    float width = std::clamp(bossName->textSize().x + 40, 400.f, 600.f);
    bg->setSize(sentence ? glm::vec2(width, 100) : glm::vec2(600, 150));
    glm::vec3 canvas = UIRoot::GetInstance().canvas();
    glm::vec2 at = worldPosition - canvas;
    // Works relative to the canvas, to keep the bubble within 180 of its middle sideways: a touch
    // at x 100 would give 250 and ends at 180. The height is only shifted by 150, not limited.
    object().setWorldPosition(canvas + glm::vec3(std::clamp(at.x + 150, -180.f, 180.f), at.y + 150, 0));
}
