/*
 * Plays the scene after an evolution or a merge: what was spent hangs on the bones of an
 * animation, melts in an effect, the screen turns white, and the new hero is presented. The
 * arguments of the navigation are read in init, which also sets up the picture, and the routine
 * starts once the screen is fully shown. Nothing is asked of the server here, so the new hero must
 * already be in the player's list.
 */
#include "game/features/growth/HeroCombineLayer.h"

#include "game/hub/LobbySceneController.h"
#include "game/model/HeroCollection.h"
#include "game/model/LocalSettingData.h"
#include "game/model/UserHeroList.h"
#include "game/rewards/NewHero.h"
#include "game/ui/FXLManager.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/SoundZManager.h"
#include "game/ui/UIRoot.h"

COMPONENT(HeroCombineLayer)
LOBBY_SCREEN(HeroCombineLayer,
             {.backKey = BackKey::Nothing, .background = BGTag::SummonHero, .backButton = false, .bars = false})

void HeroCombineLayer::init(const LayerInfo& info) {
    // Has to come first, as place() reads the kind of scene from _info.
    _info = valuesOf<HeroCombineLayerInfo>(info);
    auto hero = UserHeroList::current()->find(_info.displayHero);
    if (hero) HeroCollectionHelper::SaveHero(hero->heroId);
    bool evolves = _info.combineType == CombineType::Evolve;
    // A merge has no single hero to start from, so the node stays empty and hidden.
    mergeNode->init(evolves ? UserHero::CreateDummyHero(_info.fromHeroID, 1, 0) : nullptr);
    mergeNode->object().setActive(evolves);
    mergeNode->object().component<TouchArea>()->setEnabled(false);
    mergeNode->notOwnSprite->setActive(false);
    mergeNode->criticalChanceContainer->setActive(false);
    if (mergeNode->figure()) mergeNode->figure()->showLv(false);
    place(_info.combineList);
    // Black at first, so that the routine can fade it away.
    screenSprite->setColour({0, 0, 0, 1});
}

void HeroCombineLayer::place(const std::vector<int>& materials) {
    auto settings = LocalSettingData::current();
    // What exceeds the attachment points is not shown: seven things on five points leave two out.
    for (std::size_t i = 0; i < std::min(materials.size(), boneAttachmentList.size()); ++i) {
        auto& point = *boneAttachmentList[i];
        auto* follower = point.component<BoneFollower>();
        follower->skeleton = comebineSkeleton;
        // The same list holds hero ids for a merge and item ids for an evolution. An id missing
        // from its table leaves the point bare.
        if (_info.combineType == CombineType::Fusion) {
            if (auto hero = settings->heroDataList.find(materials[i]))
                PoolHelper::Spawn<UI_TeamHeroNode>(PoolType::UI, "UI_TeamHeroNode", &point).initByHeroData(*hero);
        } else if (auto item = settings->itemList.find(materials[i])) {
            auto& picture = point.addChild("item").add<Sprite>();
            picture.setSprite("icons", item->asset_key + "-icon");
            picture.setSize({150, 150});
        }
    }
}

void HeroCombineLayer::OnShowDone() {
    LobbyScreen::OnShowDone();
    start(PlayCombineAnimation());
}

Routine HeroCombineLayer::PlayCombineAnimation() {
    bool evolves = _info.combineType == CombineType::Evolve;
    co_await fadeTo(*screenSprite, 0, 0.5f);
    SoundZManager::Play("#sfx_006");
    // Everything melts at the animation's word, or at its end.
    if (auto track = comebineSkeleton->setAnimation(evolves ? "evolve00" : "fusion00", false)) {
        // The handler holds its own share of the flag, so an event that comes after the wait still
        // finds it.
        auto melts = std::make_shared<bool>();
        track->events.add([melts](const std::string& event) { *melts |= event == "play_fx00"; });
        co_await until([track, melts] { return *melts || track->ended || track->loopCount > 0; });
    }
    // If there is no track, this is reached without a wait.
    for (auto& point : boneAttachmentList) point->setActive(false);
    SoundZManager::Play("#sfx_007");
    FXLManager::playGFX(evolves ? "GFX0078" : "GFX0079", fxContainer, static_cast<int>(RenderLayer::FX_Beyond));
    co_await seconds(3);
    // White but transparent, so the fade covers the scene in white before the hero is presented.
    screenSprite->setColour({1, 1, 1, 0});
    co_await fadeTo(*screenSprite, 1, 0.5f);
    if (auto hero = UserHeroList::current()->find(_info.displayHero)) co_await ShowNewHeroes({hero->heroData});
    // Reached even if the hero wasn't found. With back() doing nothing, this is the way out of the
    // screen.
    LobbySceneController::GetInstance().open("HeroInventoryLayer", {{"userHeroId", _info.displayHero}});
}
