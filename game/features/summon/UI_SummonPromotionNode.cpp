#include "game/features/summon/UI_SummonPromotionNode.h"

#include "engine/text/TextStore.h"
#include "game/core/Texts.h"
#include "game/heroes/HeroDetail.h"
#include "game/ui/PoolHelper.h"

#include <fmt/format.h>

COMPONENT(UI_SummonPromotionNode)

void UI_SummonPromotionNode::onCreated() {
    // The hero is read at the moment of the press, so one registration serves whomever show() puts
    // there later.
    animateBox->object().component<TouchArea>()->longPresses.add([this] { ShowHeroDetail(animateBox->userHero); });
}

void UI_SummonPromotionNode::init(const HeroData& heroData) {
    auto hero = UserHero::CreateDummyHero(heroData.hero_id, heroData.max_level, 0);
    show(hero);
    // Must come after show(), which sets up the same skill node with init().
    heroSkillNode->initMax(*hero);
}

void UI_SummonPromotionNode::show(const UserHeroPtr& hero) {
    auto& data = *hero->heroData;
    nameLabel->setText(localised(data.name));
    levelLabel->setText(hero->level >= data.max_level ? localised("[[common_lv_max]]") : levelText(hero->level));
    raceLabel->setText(localised(fmt::format("[[hero_race_{}_name]]", data.race)));
    hpLabel->setText(fmt::to_string(hero->hp));
    atkLabel->setText(fmt::to_string(hero->attack));
    criChanceLabel->setText(hero->CriticalChancePercentage());
    elementIcon->setSprite("ui", HeroData::getHeroTypeIconName(data.element));
    heroSkillNode->init(*hero);

    // The former figure goes back to the pool first, otherwise two heroes would stand in the
    // container.
    PoolHelper::DespawnChildren(PoolType::UI, *heroNodeContainer);
    _teamHeroNode = &PoolHelper::Spawn<UI_TeamHeroNode>(PoolType::UI, "UI_TeamHeroNode", heroNodeContainer);
    _teamHeroNode->init(hero);
    _teamHeroNode->showLv(false);
    animateBox->userHero = hero;
    animateBox->init(_teamHeroNode->GetSkeletonAnimation(), true);
}

void UI_SummonPromotionNode::Dim() {
    if (!_teamHeroNode) return;
    _teamHeroNode->spineLoader->Dim();
    // The figure can be null, and then there is no animation to halt.
    if (auto* figure = _teamHeroNode->GetSkeletonAnimation()) figure->timeScale = 0;
}
