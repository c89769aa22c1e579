#pragma once
#include <string>

// Pages around the game, as the server's settings name them. Empty: there is none, and its button hides.
std::string bulletinAddress();                // news, for this player
std::string withAccount(std::string address); // the player's id in its query
