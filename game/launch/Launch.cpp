#include "game/launch/Launch.h"

#include "engine/scene/Scenes.h"
#include "engine/scene/World.h"
#include "game/core/DebugHelper.h"
#include "game/launch/AppDelegateZManager.h"
#include "game/launch/ConnectionPopups.h"
#include "game/launch/TitleSeam.h"
#include "game/model/NotificationZManager.h"
#include "game/model/User.h"
#include "game/net/AnswerOrder.h"
#include "game/net/ServerConnection.h"
#include "game/ui/DialogPopup.h"
#include "game/ui/Loading.h"
#include "game/ui/PopupZManager.h"

namespace {
struct Restart {
    bool underWay = false, forgetsPlayer = false;
    Signal<> begins;
};
} // namespace

void startLaunch(World& world, std::function<Routine()> title) {
    // What belongs to no scene ends with the game that it was for, just as the scenes do.
    world.service<Scenes>().unloading.add([&world](auto&) {
        if (!std::exchange(world.service<Restart>().underWay, false)) return;
        world.stopRoutines();
        AnswerOrder::GetInstance().forget();
        world.service<Restart>().begins();
        if (std::exchange(world.service<Restart>().forgetsPlayer, false)) User::ClearAllUserData();
    });
    world.service<TitleSeam>().enter = std::move(title);
    ServerConnection::GetInstance().screen = std::make_unique<ConnectionPopups>();
    world.service<DebugHelper>();
    world.service<AppDelegateZManager>();
    NotificationZManager::GetInstance().initNotificationGM();
    world.service<Scenes>().load("StartupScene");
}

Signal<>& gameRestarts() {
    return World::current().service<Restart>().begins;
}

void restartGame() {
    World::current().service<Restart>().underWay = true;
    Loading::LoadScene("StartupScene");
    // Whatever the old scene still wants to say is of no interest; the new one allows popups again.
    PopupZManager::GetInstance().ENABLE_POPUP = PopupQueueController::GetInstance().ENABLE_POPUP = false;
}

void logOutAndRestart() {
    World::current().service<Restart>().forgetsPlayer = true;
    restartGame();
}
