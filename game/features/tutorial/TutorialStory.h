#pragma once
#include "game/battle/flow/GameServices.h"
#include "game/features/lobby/Tutorial.h"

#include <string>

// A new player's first minutes: a battle that teaches, his name, his first heroes. The app plays it; tests and whoever
// wants to a certain stage go past it.
class TutorialStory : public Tutorial {
public:
    TutorialStory(); // defines its scenes
    Returning<bool> begin() override;
    Routine joinLobby() override;

    // From this phase on, also parts to which nothing else leads. Some phases have a part on the map and a lesson.
    static void tell(std::string phase, bool lesson);

private:
    void openBattle(Object& scene);
    std::shared_ptr<InGameData> _run;
    std::unique_ptr<BattleServices> _services;
};
