/*
 * Plays the scene between a summon and the hero's presentation. init hands the hero to the stage,
 * and the animation starts only when the layer has finished showing. It then closes the layer
 * itself.
 */
#include "game/rewards/ChipSummonLayer.h"

#include "game/hub/LobbySceneController.h"
#include "game/rewards/NewHero.h"
#include "game/ui/SoundZManager.h"

COMPONENT(ChipSummonLayer)
LOBBY_SCREEN(ChipSummonLayer,
             {.backKey = BackKey::Nothing, .background = BGTag::SummonHero, .backButton = false, .bars = false})

void ChipSummonLayer::init(const LayerInfo& info) {
    // Without a hero the list stays empty; the animation still runs, but no popup follows.
    if (auto hero = valuesOf<ChipSummonLayerInfo>(info).summonedHero) _heroes = {hero->heroData};
    stage->prepare(_heroes);
    stage->clear();
}

void ChipSummonLayer::OnShowDone() {
    LobbyScreen::OnShowDone();
    start(PlaySummonAnimation());
}

Routine ChipSummonLayer::PlaySummonAnimation() {
    co_await stage->fade(0);
    stage->join();
    for (float pause : {0.2f, 0.3f, 0.3f}) { // a piece arrives with each
        co_await seconds(pause);
        SoundZManager::Play("#sfx_0020");
    }
    co_await seconds(0.4f);
    co_await stage->burst({{"#sfx_0015", 0.4f}, {"", 2}, {"#sfx_0017", 1.3f}});
    co_await stage->fade(1, {1, 1, 1});
    stage->clear();
    // The popup is opened here and awaited below, so the stage can turn black in between.
    auto met = _heroes.empty() ? PopupAnswer::none() : ShowNewHeroes(_heroes);
    stage->screenSprite->setColour({0, 0, 0}); // the popup goes on with its own white, and leaves the dark
    co_await met;
    // Calls the base class by name, because this class's own back() does nothing.
    LobbyScreen::back();
}
