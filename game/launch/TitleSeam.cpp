#include "game/launch/TitleSeam.h"

#include "game/model/MissionRequests.h"
#include "game/model/ProfileRequests.h"
#include "game/model/Tuto_Data.h"
#include "game/model/User.h"
#include "game/net/ServerConnection.h"

Routine skipTutorial(bool& done) {
    done = User::current()->tutor_complete;
    if (done) co_return;
    auto& connection = ServerConnection::GetInstance();
    if (co_await connection.ask(ActionCompleteTutorial({.name = "Player"})))
        done = bool(co_await connection.ask(ActionUpdateTutorialStep(Tuto_Step::mandatory)));
}
