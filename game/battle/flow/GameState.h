#pragma once
#include "game/battle/flow/GameController.h"

// One page of a battle. Its routine tells what happens and ends by naming the page that follows.
class GameState {
public:
    explicit GameState(GameController& game) : game(game), run(game.inGameData), display(game.battleDisplay) {}
    virtual ~GameState() = default;
    virtual Routine play() = 0;

    // --- What the pause asks of the page
    virtual bool canPause() const { return false; }
    virtual void setPaused(bool) {}
    virtual void quit() {} // the player gives the mission up

protected:
    template <class State, class... Arguments> void goTo(Arguments&&... arguments) {
        game.setNextState<State>(std::forward<Arguments>(arguments)...);
    }

    GameController& game;
    InGameData& run;
    BattleDisplay& display;
};
