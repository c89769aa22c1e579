/*
 * Puts a pooled hero figure on a stand, or offers the selection button when there is none. init
 * may be called repeatedly on one node, as it hands the old figure back before it spawns the next.
 */
#include "game/features/growth/UI_HeroMergeNode.h"

#include "game/heroes/HeroDetail.h"
#include "game/heroes/UI_HeroIconNode.h"
#include "game/ui/PoolHelper.h"

COMPONENT(UI_HeroMergeNode)

void UI_HeroMergeNode::onCreated() {
    auto& area = *object().component<TouchArea>();
    area.longPresses.add([this] { ShowHeroDetail(_userHero, false); });
    area.holdable = [this] { return _userHero != nullptr; };
}

void UI_HeroMergeNode::init(UserHeroPtr userHero) {
    // A hero without heroData counts as none, since the bar and the stars below read from it.
    _userHero = userHero && userHero->heroData ? std::move(userHero) : nullptr;
    if (_figure) PoolHelper::QuickDespawn(PoolType::UI, &_figure->object());
    // Forgotten at once, so that SetDim can't colour a figure that is back in the pool.
    _figure = nullptr;
    selectionButton->setActive(!_userHero);
    notOwnSprite->setActive(_userHero && _userHero->isDummyUserHero);
    criticalChanceContainer->setActive(_userHero != nullptr);
    if (!_userHero) return;
    criticalChanceLabel->setText(_userHero->CriticalChancePercentage());
    criticalChanceBar->setValue(_userHero->criticalChance / _userHero->heroData->max_critical_chance);
    _figure = &PoolHelper::Spawn<UI_TeamHeroNode>(PoolType::UI, "UI_TeamHeroNode", spineNode);
    _figure->init(_userHero);
    _figure->showInfoBtn(false);
    SetStars(*_figure->starContainer, _userHero->heroData->rarity);
}

void UI_HeroMergeNode::SetDim(bool dim) {
    criticalChanceContainer->setActive(_userHero && !dim);
    constexpr float dark = 90 / 255.f;
    if (auto* figure = _figure ? _figure->GetSkeletonAnimation() : nullptr)
        figure->setColour(dim ? Colour{dark, dark, dark} : Colour{});
}
