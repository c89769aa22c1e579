/*
 * Completes the tutorial on the server with two requests, the second sent only if the first went
 * through; a player who is past it gets true without any request.
 */
#include "game/launch/TitleSeam.h"

#include "game/model/MissionRequests.h"
#include "game/model/ProfileRequests.h"
#include "game/model/Tuto_Data.h"
#include "game/model/User.h"
#include "game/net/ServerConnection.h"

Returning<bool> skipTutorial() {
    if (User::current()->tutor_complete) co_return true;
    auto& connection = ServerConnection::GetInstance();
    if (!co_await connection.ask(ActionCompleteTutorial({.name = "Player"}))) co_return false;
    co_return bool(co_await connection.ask(ActionUpdateTutorialStep(Tuto_Step::mandatory)));
}
