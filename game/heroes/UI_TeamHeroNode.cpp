/*
 * Shows a hero as an animated figure on a stand chosen by his element, with level, stars and two
 * ways to his details. The three init variants all reach stand, which sets the stand's sprite and
 * loads the figure. The touch area for a long press is fitted to that figure, so showDetail comes
 * after it.
 */
#include "game/heroes/UI_TeamHeroNode.h"

#include "engine/text/TextStore.h"
#include "game/core/Texts.h"
#include "game/heroes/UI_HeroIconNode.h"

#include <fmt/format.h>

COMPONENT(UI_TeamHeroNode)

void UI_TeamHeroNode::init(UserHeroPtr userHero, bool loadSpine) {
    _userHero = std::move(userHero);
    detailBox->userHero = _userHero;
    // No hero, or one without data, hides the whole node. The detail box has already been given
    // the new value, so it doesn't keep the former hero.
    object().setActive(_userHero && _userHero->heroData);
    if (!object().activeSelf()) return;
    auto& data = *_userHero->heroData;
    levelLabel->setText(_userHero->reachedMaxLevel() ? localised("[[common_lv_max]]") : levelText(_userHero->level));
    SetStars(*starContainer, data.grade);
    stand(data, loadSpine);
    showDetail(false);
}

void UI_TeamHeroNode::initByHeroData(const HeroData& heroData) {
    stand(heroData, true);
    for (auto show : {&UI_TeamHeroNode::showStage, &UI_TeamHeroNode::showStar, &UI_TeamHeroNode::showLv,
                      &UI_TeamHeroNode::showInfoBtn, &UI_TeamHeroNode::showDetail})
        (this->*show)(false);
}

void UI_TeamHeroNode::initHelper(int heroId, int level) {
    init(UserHero::CreateDummyHero(heroId, level, 0));
    // init has just set the stars by grade; for a helper they are replaced by his rarity, so this
    // must come second.
    if (_userHero->heroData) SetStars(*starContainer, _userHero->heroData->rarity);
}

void UI_TeamHeroNode::stand(const HeroData& heroData, bool loadSpine) {
    // Indexed by the element's value, and not in numeric order: value 1 takes ModelStand003.
    // Elements beyond Thunder leave the sprite as it was.
    constexpr std::string_view stands[] = {"ModelStand001", "ModelStand003", "ModelStand002", "ModelStand004"};
    if (heroData.real_element.type <= Element::Thunder)
        stageSprite->setSprite(stands[static_cast<std::size_t>(heroData.real_element.type)]);
    if (!loadSpine) return;
    auto* figure = spineLoader->Load("#" + heroData.asset_key + "-spine");
    if (!figure) return;
    // His feet stand on the node.
    float ground = figure->hasBone("Ground") ? figure->bonePosition("Ground", figure->object()).y : 0;
    // The bone's height is in the figure's own units and has to be scaled: a bone at -20 with
    // scale 0.5 lifts the figure by 10, which brings the bone to the node's origin.
    figure->object().setPosition({0, -ground * figure->object().scale().y, 0});
}

void UI_TeamHeroNode::showDetail(bool show) {
    // Without a loaded figure the touch area keeps its former size.
    if (auto* figure = GetSkeletonAnimation()) fitToFigure(*detailBox->object().component<TouchArea>(), *figure);
    detailBox->object().setActive(show);
}
