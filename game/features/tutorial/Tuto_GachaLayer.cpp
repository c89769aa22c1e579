/*
 * Plays the first summon: init() gathers the heroes and prepares the stage, OnShowDone() starts
 * the show, and over() turns true at its end, which Tuto_MapScene waits for before its story goes
 * on.
 */
#include "game/features/tutorial/Tuto_GachaLayer.h"

#include "engine/anim/Tween.h"
#include "game/heroes/UI_TeamHeroNode.h"
#include "game/model/LocalSettingData.h"
#include "game/model/ProfileRequests.h"
#include "game/ui/BackGroundZManager.h"
#include "game/ui/PoolHelper.h"

COMPONENT(Tuto_GachaLayer)

void Tuto_GachaLayer::init(const LayerInfo&) {
    // Places count from 1 until firstHero() gives 0. A hero without data is left out, and those
    // after him move up.
    for (int place = 1; int id = firstHero(place); ++place)
        if (auto hero = LocalSettingData::current()->heroDataList.find(id)) _heroes.push_back(hero);
    stage->prepare(_heroes);
    stage->showDie(); // the player has tapped it already
    heroes->setActive(false);
}

void Tuto_GachaLayer::OnShowDone() {
    Layer::OnShowDone();
    BackGroundZManager::GetInstance().heroDetailBg(BGTag::SummonHero);
    start(summon());
}

Routine Tuto_GachaLayer::summon() {
    // One spot for each hero, so _heroes must hold no more than four.
    constexpr float spots[] = {-380, -128, 128, 380};
    co_await stage->fade(0);
    co_await stage->burst({{"#sfx_015", 0.5f}, {"#sfx_016", 1.5f}, {"#sfx_017", 1.3f}});
    auto reveal = [this] {
        stage->clear();
        heroes->setActive(true);
        for (std::size_t i = 0; i < _heroes.size(); ++i) introduce(*_heroes[i], spots[i]);
    };
    co_await stage->blink(reveal, {1, 1, 1});
    co_await seconds(2.5f);
    _over = true;
}

void Tuto_GachaLayer::introduce(const HeroData& hero, float place) {
    auto& node = PoolHelper::Spawn<UI_TeamHeroNode>(PoolType::UI, "UI_TeamHeroNode", heroes);
    node.initByHeroData(hero);
    auto& figure = node.object();
    figure.setPosition({place, 0, 0});
    figure.setScale(1.5f);
    // Down 30 and up 30 again, so the figure doesn't drift as this repeats.
    sequence()
        .append(moveBy(figure, {0, -30, 0}, 0.5f))
        .append(moveBy(figure, {0, 30, 0}, 0.5f))
        .loops(-1)
        .id(&figure)
        .target(figure);
}
