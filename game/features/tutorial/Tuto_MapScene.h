#pragma once
#include "engine/scene/Component.h"

#include <string>

// The scene between the parts of the story: what happens before the battle, the profile, the first heroes, and the way
// to the lobby. The phase says which comes.
class Tuto_MapScene : public Component {
protected:
    void onStart() override;

private:
    Routine play(std::string phase);
    Routine opening();
    Routine firstHeroes();
};
