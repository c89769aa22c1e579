#pragma once
#include "engine/base/AtEnd.h"
#include "engine/ui/Label.h"
#include "engine/ui/ProgressBar.h"
#include "game/features/missions/LevelClimb.h"
#include "game/model/Reward.h"

#include <memory>

// A mission's coins and experience, as the results count them, in the top bar too. As long as this lives, that bar
// shows what the player had before, and what has been counted since.
class ResultGains {
public:
    explicit ResultGains(const Reward& gained);
    Routine countCoins(Ref<Label> label);
    Routine countExp(Ref<Label> label, Ref<ProgressBar> bar = {});
    bool levelUp() const { return _steps.size() > 1; }

private:
    int _coins = 0, _exp = 0, _coinsBefore = 0;
    std::vector<LevelStep> _steps;
    std::unique_ptr<AtEnd> _counters;
};
