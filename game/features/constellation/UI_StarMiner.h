#pragma once
#include "game/ui/SpineLoader.h"

// Somebody who digs for a star: the hero who leads his team, with a pick.
class UI_StarMiner : public Component {
public:
    void show(int accountId); // the player, a friend, or 0 for the guide
    void play(std::string_view animation, float delay = 0);
    Routine dropIn();                // whoever comes later
    static Routine soundOfDigging(); // until its owner stops it

    Ref<SpineLoader> spineLoader;
    FIELDS(UI_StarMiner, NoFields, spineLoader)
};
