/*
 * Picks up the tutorial at the saved phase. onStart() sets up camera, scenery, layers and music,
 * then play() chooses between the layer that creates the user, the first heroes and the opening
 * story. The last two end by loading another scene.
 */
#include "game/features/tutorial/Tuto_MapScene.h"

#include "engine/draw/Camera.h"
#include "engine/scene/World.h"
#include "game/core/InfoController.h"
#include "game/core/UserDefaultZManager.h"
#include "game/features/tutorial/Tuto_GachaLayer.h"
#include "game/features/tutorial/TutorialStory.h"
#include "game/model/TrackingHelper.h"
#include "game/model/Tuto_Data.h"
#include "game/ui/BackGroundZManager.h"
#include "game/ui/LayerController.h"
#include "game/ui/Loading.h"
#include "game/ui/SoundZManager.h"
#include "game/ui/guide/Tuto_DialogHelper.h"

namespace {
constexpr const char* tutorialMap = "35"; // counts as explored and won, whatever was seen of it
}

void Tuto_MapScene::onStart() {
    auto& camera = object().addChild("Main Camera").add<Camera>();
    camera.depth = -10;
    camera.layers = 1;
    auto& scenery = BackGroundZManager::GetInstance();
    scenery.SetCamera(camera);
    scenery.heroDetailBg(BGTag::StageMap);
    LayerController::GetInstance().init();
    SoundZManager::PlayBGM("#bgm_4");
    auto tutorial = InfoController::GetInstance().getInstanceInfo<Tuto_Data>();
    // Without tutorial data this is "1.1", which play() treats like every phase but 4.1 and 4.2:
    // it starts the opening.
    start(play(tutorial ? tutorial->current_phase : "1.1"));
}

Routine Tuto_MapScene::play(std::string phase) {
    co_await nextFrame();
    Loading::Hide();
    // The story waits until the loading screen is gone, so that it doesn't begin behind it.
    co_await until([] { return !Loading::IsActive(); });
    // Here the routine ends once the layer is added, and the layer takes over.
    if (phase == "4.1")
        LayerController::GetInstance().addLayer("CreateUserLayer", Layer::LayerInfo());
    else if (phase == "4.2")
        co_await firstHeroes();
    else
        co_await opening();
}

Routine Tuto_MapScene::opening() {
    TrackingHelper::checkUserPlayProgress(UserStep::GodBattle_Story_Begin);
    co_await Tuto_DialogHelper::WaitForDialogDone("1.2");
    TrackingHelper::checkUserPlayProgress(UserStep::Enter_GodBattle);
    TutorialStory::setPhase("1.3");
    Loading::LoadScene("Tuto_GameScene", {.opaqueBG = true});
}

Routine Tuto_MapScene::firstHeroes() {
    TrackingHelper::checkUserPlayProgress(UserStep::Gacha_Stroy_Begin);
    co_await Tuto_DialogHelper::WaitForDialogDone("5.9");
    auto* summon =
        static_cast<Tuto_GachaLayer*>(LayerController::GetInstance().addLayer("Tuto_GachaLayer", Layer::LayerInfo()));
    // The Ref turns null if the layer goes away, which ends the wait as well; otherwise over()
    // ends it after the show.
    if (summon) co_await until([summon = Ref<Tuto_GachaLayer>(summon)] { return !summon || summon->over(); });
    co_await Tuto_DialogHelper::WaitForDialogDone("5.10");
    auto& files = UserDefaultZManager::GetInstance();
    files.Save(100, tutorialMap, FileType::MapExploration);
    files.Save(true, tutorialMap, FileType::MapCompletion);
    Loading::LoadScene("LobbyScene");
}
