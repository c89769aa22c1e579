#include "game/features/tutorial/Tuto_GachaLayer.h"

#include "engine/anim/Tween.h"
#include "game/core/ObjectExtensions.h"
#include "game/heroes/UI_TeamHeroNode.h"
#include "game/model/LocalSettingData.h"
#include "game/ui/BackGroundZManager.h"
#include "game/ui/FXLManager.h"
#include "game/ui/SoundZManager.h"

COMPONENT(Tuto_GachaLayer)

void Tuto_GachaLayer::OnShowDone() {
    Layer::OnShowDone();
    BackGroundZManager::GetInstance().heroDetailBg(BGTag::SummonHero);
    start(summon());
}

Routine Tuto_GachaLayer::summon() {
    constexpr float spots[] = {-380, -128, 128, 380};
    SoundZManager::Play("#sfx_051");
    co_await scaleTo(*die, 1.35f, 0.5f);
    FXLManager::playGFX("GFX0165", &object());
    SoundZManager::Play("#sfx_022");
    co_await scaleTo(*die, 0, 0.2f);
    die->setActive(false);
    light->setActive(true);

    auto settings = LocalSettingData::current();
    for (int i = 0; i < std::ssize(spots); ++i) {
        auto* wanted = settings->newbieHeroDict.if_contains("newbie_hero_" + std::to_string(i + 1));
        auto hero = wanted ? settings->heroDataList.find(ObjectExtensions::ToInt(*wanted)) : nullptr;
        auto* node = hero ? PoolHelper::Spawn<UI_TeamHeroNode>(PoolType::UI, "UI_TeamHeroNode", heroes) : nullptr;
        if (!node) continue;
        node->initByHeroData(*hero);
        auto& figure = node->object();
        figure.setPosition({spots[i], 0, 0});
        figure.setScale(0);
        scaleTo(figure, 1.5f, 0.3f).target(figure);
        sequence()
            .append(moveBy(figure, {0, -30, 0}, 0.5f))
            .append(moveBy(figure, {0, 30, 0}, 0.5f))
            .loops(-1)
            .id(&figure)
            .target(figure);
        SoundZManager::Play("#sfx_026");
        co_await seconds(0.35f);
    }
    co_await seconds(2.5f);
    _over = true;
}
