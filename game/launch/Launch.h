#pragma once
#include "engine/base/Signal.h"
#include "engine/scene/Routine.h"

#include <functional>

class World;

// Takes the player from a cold start to the title: the server, the account, the content. `title` is played each time a
// launch is through, since the game also starts anew after a logout, a change of language or maintenance; it ends with
// the scene that it belongs to.
//
// The app has provided Device, Secrets, KeyValueFiles and the address and trust of the ServerConnection before.
void startLaunch(World& world, std::function<Routine()> title);

void restartGame();       // from any scene, behind the loading overlay
void logOutAndRestart();  // the player is forgotten with the last scene that shows him
Signal<>& gameRestarts(); // what is pending is of no interest any more: the account is read anew
