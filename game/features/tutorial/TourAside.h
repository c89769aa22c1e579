#pragma once
#include "game/features/tutorial/LobbyTour.h"

// What the tour can show beside its road, on screens to which no rule leads yet. On any other screen these do nothing.
namespace TourAside {
// On the islands
Routine chooseFirstStage(LobbyTour& tour, int theme_id); // once this land is seen from near
Routine chooseOwnLand(LobbyTour& tour);                  // of the player's star sign, among those that keys open
Routine hintAtStage();                                   // until anything is tapped

// Ways back
Routine backToConstellations();
Routine backToMissions();
} // namespace TourAside
