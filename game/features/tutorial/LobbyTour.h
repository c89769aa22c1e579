#pragma once
#include "game/ui/guide/Guide.h"

#include <functional>
#include <string>

// Leads a new player once through everything that the lobby offers, a step at each visit of the home. What comes next
// follows from what he has finished, so the tour goes on wherever he left it. A step is a routine that says, points and
// waits; the next screen ends it.
class LobbyTour : public Component {
public:
    static void join(); // as the lobby opens; does nothing for somebody who has finished it
    FIELDS(LobbyTour, NoFields)

    // The finger, until he has tapped what it shows. Or until that has come of it: a request may fail. Whoever can't do
    // it is free, and a finger without a cover shows him the way home.
    Routine point(std::string tag);
    Routine point(std::string tag, std::function<bool()> done, int taps = 3);
    Routine point(GuideMark mark);
    Routine setFree(std::function<bool()> done);
    Routine goHome(); // by itself

    // To the first two stars, after everything else. Nobody has to follow: home asks once a day, and the finger covers
    // nothing on the way there.
    Routine leadToStars(std::string screen);

    // Two things that only this lobby knows, as steps beside those of the account
    static constexpr int heroSeen = 1 << 30, onTheWayHome = 1 << 29;
    int ownSteps = 0;

protected:
    void onCreated() override;
    void onDestroyed() override;

private:
    Routine lead(std::string screen);
    Routine showWayToSky();
    Routine findStar(); // on its sky
    Routine leaveSky();
    int _asked = 0;  // the steps for which the latest screen is there
    int _putOff = 0; // those for which he lacks something; the next lobby asks again
    int _taps = 0;
};
