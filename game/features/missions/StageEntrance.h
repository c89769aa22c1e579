#pragma once
#include "engine/scene/Routine.h"
#include "engine/ui/Sprite.h"
#include "game/model/MapData.h"
#include "game/model/MissionThemeType.h"

// What a stage's entry costs, as its signs show it. Of several kinds the last one counts.
struct StageCost {
    enum class Kind { None, Credit, Coin, Energy, Power, Item };
    Kind kind = Kind::None;
    int amount = 0; // energy with the theme's bonus
    ItemPtr item;

    static StageCost of(const MapData& map);
    static StageCost firstOf(const MapData& map); // a world boss shows the first kind, and no items
    std::string title() const;                    // "Energy", or the item's name
    void showSign(Sprite& sprite) const;
};

std::string turnsText(int turns); // "18 turns"

// The one gate to a stage. It goes on to the helpers (a world boss: without a helper's list of its own), or tells what
// the player lacks and offers energy.
namespace StageEntrance {
enum class Refill { InShop, Here }; // where new energy is offered
bool pays(const MapData& map,
          Refill refill = Refill::InShop); // whether the player has what it costs; if not, he is told
void enter(const MapData& map, int world_boss_id = 0);
// Nobody sets out without a place for another hero. Whether the player stays on the screen.
Returning<bool> makeRoomForHeroes(bool backKeyLeaves = true);
} // namespace StageEntrance
