#include "game/features/lobby/Tutorial.h"

#include "game/core/InfoController.h"
#include "game/launch/TitleSeam.h"
#include "game/model/MissionRequests.h"
#include "game/model/Tuto_Data.h"
#include "game/net/ServerConnection.h"

Routine Tutorial::begin(bool& done) {
    return skipTutorial(done);
}

Routine Tutorial::joinLobby() {
    auto known = InfoController::GetInstance().getInstanceInfo<Tuto_Data>();
    if (known && known->IsFinishedAllTutor()) co_return;
    if (co_await ServerConnection::GetInstance().ask(ActionUpdateTutorialStep(Tuto_Step::mandatory)))
        onTutorialCompleted();
}
