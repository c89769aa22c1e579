#pragma once
#include "engine/base/AtEnd.h"
#include "engine/ui/Label.h"
#include "engine/ui/ProgressBar.h"
#include "game/features/missions/LevelClimb.h"
#include "game/model/Reward.h"

#include <memory>

// A mission's coins and experience, as the results count them, in the top bar too. As long as this lives, that bar
// shows what the player had before, and what has been counted since. So does the screen's own bar, if it has one, and
// beside it what the next level takes.
class ResultGains {
public:
    explicit ResultGains(const Reward& gained, Ref<ProgressBar> bar = {}, Ref<Label> toNextLevel = {});
    Routine countCoins(Ref<Label> label);
    Routine countExp(Ref<Label> label);
    bool levelUp() const { return _steps.size() > 1; }

private:
    void showExp(const LevelStep& level, float share);
    int _coins = 0, _exp = 0, _coinsBefore = 0;
    std::vector<LevelStep> _steps;
    std::unique_ptr<AtEnd> _counters;
    Ref<ProgressBar> _bar;
    Ref<Label> _toNextLevel;
};
