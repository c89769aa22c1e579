/*
 * Sends the title's step straight to skipTutorial(), and reports the mandatory step to the server
 * from the lobby, signalling completion only on success.
 */
#include "game/features/lobby/Tutorial.h"

#include "game/launch/TitleSeam.h"
#include "game/model/MissionRequests.h"
#include "game/model/Tuto_Data.h"
#include "game/net/ServerConnection.h"

Returning<bool> Tutorial::begin() {
    return skipTutorial();
}

Routine Tutorial::joinLobby() {
    if (Tuto_Data::current()->IsFinishedAllTutor()) co_return;
    if (co_await ServerConnection::GetInstance().ask(ActionUpdateTutorialStep(Tuto_Step::mandatory)))
        onTutorialCompleted();
}
