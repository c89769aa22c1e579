#pragma once
#include <algorithm>
#include <cmath>

struct HeroData;

// How likely it is that a hero's next place for a talent opens. The screen shows it and the server draws by it.
struct AwakeChance {
    float start = 0;   // a fraction, by the hero's rarity and the place
    float failure = 0; // what failed attempts have added, in percentage points
    int bought = 0;    // what the player has bought, in whole ones

    AwakeChance() = default;
    // The bonuses are fractions, as the server keeps them.
    AwakeChance(float start, double failureBonus, double boughtBonus)
        : start(start),
          failure(static_cast<float>(failureBonus) * 100),
          bought(static_cast<int>(std::nearbyint(static_cast<float>(boughtBonus) * 100))) {}
    static float startOf(const HeroData& hero, int place); // from 1; 0 if there is none for it

    // Halves go to the even neighbour: 0.0125 is 1.2 %.
    float startPercent() const { return std::nearbyint(start * 1000) / 10; }
    float percent() const { return failure + (static_cast<float>(bought) + startPercent()); } // may exceed 100
    int missingPoints() const { // to 100 %; what single precision adds at the end isn't sold as a whole one
        constexpr float noise = 0.001f;
        return std::max(0, static_cast<int>(std::ceil(100 - percent() - noise)));
    }
};
