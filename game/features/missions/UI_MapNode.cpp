/*
 * Shows one stage as a node on its island. init() sets up the whole node: a stage that isn't
 * available is dimmed and locked with its details hidden, an available one gets its cost,
 * exploration, stars and gift box. setDisable() has to run before the details, since they depend
 * on _disabled. While a gift can be claimed, doShakeGiftBox() keeps the box moving.
 */
#include "game/features/missions/UI_MapNode.h"

#include "engine/anim/Tween.h"
#include "engine/assets/Atlases.h"
#include "engine/scene/World.h"
#include "engine/text/TextStore.h"
#include "game/core/Texts.h"
#include "game/core/UserDefaultZManager.h"
#include "game/model/LocalSettingData.h"
#include "game/model/ThemeHelper.h"

#include <fmt/format.h>

COMPONENT(UI_MapNode)

void UI_MapNode::init(MapDataPtr map, const MissionAchievementList& bonuses) {
    _map = std::move(map);
    nameLabel->setText(localised(_map->name));
    auto things = world().service<Atlases>().find("stages");
    auto name = fmt::format("stage_{}", _map->map_id);
    thing->object().setActive(things && things->find(name) && thing->setSprite("stages", name));
    // The stars go out first, because a locked stage returns before the loop that sets them.
    for (auto& star : starSpriteList) star->setActive(false);
    auto theme = LocalSettingData::current()->themeList.find(_map->theme_id);
    setDisable(!ThemeHelper::checkMapAvailable(*_map));
    eventIcon->setActive(!_disabled && theme && ThemeHelper::checkThemeBonus(*theme));
    if (_disabled) return;
    int energy = ThemeHelper::energyCost(_map->energy, _map->theme_id);
    requirementLabel->setText(filled(localised("[[common_map_energy]]"), {std::to_string(energy)}));
    int explored = UserDefaultZManager::GetInstance().Load<int>(std::to_string(_map->map_id), FileType::MapExploration);
    explorationLabel->setText(fmt::format("{}%", explored));

    auto reached = std::ranges::count_if(bonuses, [](auto& bonus) { return bonus->unlocked; });
    // With 2 goals reached and 3 stars the count is 2, 1, then 0: on, on, off. It is signed, so it
    // may fall below 0 when there are more stars.
    for (auto& star : starSpriteList) star->setActive(reached-- > 0);
    _giftWaits = !StageBonuses::claimable(bonuses).empty();
    // all_of is true for an empty list, so without the first test a stage with no goals would show
    // an opened box.
    bool allClaimed = !bonuses.empty() && std::ranges::all_of(bonuses, [](auto& bonus) { return bonus->claimed; });
    setGiftBox(allClaimed ? giftBoxStatus::all_claimed : giftBoxStatus::unlocked);
    if (_giftWaits) start(doShakeGiftBox(), "shake");
}

void UI_MapNode::setDisable(bool disable) {
    _disabled = disable;
    detailContainer->setActive(!disable);
    lockSprite->setActive(disable);
    button().setTouchable(!disable);
    missionBonusButton->setTouchable(!disable);
    spot->setColour(disable ? Colour{0.6f, 0.58f, 0.7f} : Colour());
    if (disable) setGiftBox(giftBoxStatus::locked);
}

void UI_MapNode::setGiftBox(giftBoxStatus status) {
    presentBoxContainer->setActive(status != giftBoxStatus::locked);
    giftBox->component<Sprite>()->setSprite(status == giftBoxStatus::all_claimed ? "gift_open" : "gift");
}

void UI_MapNode::setHere(bool here) {
    glow->setActive(here);
    flag->setActive(here);
}

Routine UI_MapNode::doShakeGiftBox() {
    while (_giftWaits) {
        co_await punchScale(*giftBox, {0.3f, 0.3f, 0}, 1);
        co_await seconds(2);
    }
}
