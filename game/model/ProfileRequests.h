#pragma once
#include "game/model/Reward.h"
#include "game/net/Request.h"

#include <string>

int firstHero(int place = 1); // one of the four with whom everybody begins; 0 past the last

// Who a new player is. With it, the account counts as having played the story, and gets its first heroes.
struct Profile {
    std::string name;
    int gender = 1; // nobody is asked
    int zodiac = 1; // from Aries on
    int heroId = firstHero();
    std::string referralCode = {};
};
Request<Reward> ActionCompleteTutorial(const Profile& profile);

// Ends a step of the tutorial's sky: the player's own star, or one gathered with a friend. Gives the step's reward.
Request<Reward> ActionCompleteConstellationTutorial(bool group);
