/*
 * Draws a lent hero into his slot, or an empty frame without one, and hands a row's hero to its
 * detail view.
 */
#include "game/features/social/LentHero.h"

#include "game/heroes/UI_HeroIconNode.h"
#include "game/heroes/UI_ShowDetail.h"
#include "game/net/UIAtlasManager.h"

#include <fmt/format.h>

COMPONENT(LentHero)

void LentHero::show(const UserHeroPtr& hero, std::string_view level) {
    auto* data = hero ? hero->heroData.get() : nullptr;
    // Without hero data, or if SetSprite reports false, icon, frame and element sprite are hidden
    // together.
    bool known = data && UIAtlasManager::SetSprite("#" + data->asset_key + "-icon", *iconTexture);
    for (auto* part : {&iconTexture, &frameSprite, &heroTypeSprite}) (*part)->object().setActive(known);
    infoBack->setActive(hero != nullptr);
    heroLevelLabel->setText(std::string(hero ? level : ""));
    SetStars(*starContainer, data ? data->grade : 0);
    constexpr std::string_view elements[] = {"fire", "water", "wood", "thunder"};
    auto element = static_cast<std::size_t>(data ? data->real_element.type : Element::Other);
    // The table follows the element values 0 to 3. Others get the plain slot, and so does a
    // missing hero, who counts as Other; below this line data is used unchecked.
    if (element >= std::size(elements)) return back->setSprite("slot"), void();
    back->setSprite(fmt::format("card_{}", elements[element]));
    heroTypeSprite->setSprite(fmt::format("element_{}", elements[element]));
    // Out of range rarities take the nearest frame: 0 gives rarity_1, 7 gives rarity_5.
    frameSprite->setSprite(fmt::format("rarity_{}", std::clamp(data->rarity, 1, 5)));
}

void showDetail(Object& row, const UserHeroPtr& hero) {
    auto* detail = row.component<UI_ShowDetail>();
    detail->userHero = hero;
    detail->enableLock = false; // he belongs to somebody else
}
