#pragma once
#include "game/model/MapData.h"
#include "game/model/Theme.h"

#include <span>

// Whether the player may enter a land, and until when
struct ThemeAccess {
    enum class State {
        Open,
        Locked,     // a key opens it for some time
        NotReached, // stages before it aren't finished
        Closed      // it isn't its time
    };
    State state = State::Closed;
    std::int64_t until = 0; // on the server's clock; 0 without a count-down

    explicit ThemeAccess(const Theme& theme);
    bool isOpen() const { return state == State::Open; }
    bool isOutOfTime() const { return state == State::Locked || state == State::Closed; }
};

// What opens a locked land
struct ThemeKey {
    static constexpr int silver = 500001, gold = 500002; // items
    int item_id = 0, needed = 0;
    static ThemeKey of(const Theme& theme); // none needed: 0
    static int owned(int item_id);
};

namespace Themes {
ThemePtr find(int theme_id); // a special one with today's times; null if there is none
std::vector<ThemePtr> ofKinds(std::span<const MissionThemeType> kinds); // in their order
std::vector<MapDataPtr> stages(int theme_id, int difficulty = 1);       // in their order
} // namespace Themes
