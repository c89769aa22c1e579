/*
 * Presents the first starting hero, shows him close up when he is tapped, and on confirmation
 * notes his id in the tutorial data before it opens the layer for the player's name. The hero is
 * looked up once in init and kept in _hero for the tap.
 */
#include "game/features/tutorial/ChooseStartHeroLayer.h"

#include "engine/text/TextStore.h"
#include "game/core/InfoController.h"
#include "game/model/LocalSettingData.h"
#include "game/model/ProfileRequests.h"
#include "game/model/Tuto_Data.h"
#include "game/ui/BackGroundZManager.h"
#include "game/ui/LayerController.h"

COMPONENT(ChooseStartHeroLayer)

void ChooseStartHeroLayer::init(const LayerInfo&) {
    _hero = LocalSettingData::current()->heroDataList.find(firstHero());
    // Without a record the stage and name stay untouched, and a later tap shows nothing either.
    if (!_hero) return;
    hero->initByHeroData(*_hero);
    hero->showStage(true);
    nameLabel->setText(localised(_hero->name));
}

void ChooseStartHeroLayer::Show() {
    Layer::Show();
    BackGroundZManager::GetInstance().heroDetailBg(BGTag::SummonHero);
}

void ChooseStartHeroLayer::onHeroClick() {
    // The first tap ends the guide, before anything can return early.
    _arrow.reset();
    if (!_hero) return;
    heroLoader->object().setActive(true);
    heroLoader->show(*_hero);
    elementIcon->object().setActive(true);
    elementIcon->setSprite(HeroData::getHeroTypeIconName(_hero->element));
    zoneCursor->object().setActive(true);
    zoneCursor->setAnimation("ani01", false);
}

void ChooseStartHeroLayer::showArrow() {
    GuideMark mark{.tag = "start hero", .finger = {}, .cover = false};
    // Gathers each hero node below this layer, so the finger follows what the layout holds.
    for (auto* node : object().componentsBelow<UI_TeamHeroNode>())
        mark.finger.push_back(GuideMark::placeOf(node->object()));
    _arrow.emplace(mark);
}

void ChooseStartHeroLayer::onConfirmBtnClick() {
    // A copy is changed and stored as a whole. This comes before the next layer is added, so the
    // choice is already there when that layer starts.
    Tuto_Data tutorial = *Tuto_Data::current();
    tutorial.selectedNewbieHeroId = firstHero();
    InfoController::GetInstance().setInstanceInfo(std::move(tutorial));
    LayerController::GetInstance().addLayer("CreateUserLayer", LayerInfo());
}
