#pragma once
#include "game/model/UserHero.h"

#include <span>

// Which hero definitions the player has ever owned, kept on the device: what is new to the collection is marked in
// lists and reveals.
namespace HeroCollectionHelper {
std::vector<int> GetCollectionList();
bool IsNewHero(int heroId);
bool ContainNewHero(std::span<const int> heroIds);
void SaveHeroes(std::span<const int> heroIds); // adds those that are new
inline void SaveHero(int heroId) {
    SaveHeroes({&heroId, 1});
}
} // namespace HeroCollectionHelper
